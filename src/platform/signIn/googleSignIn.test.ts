/*
 * Checks that addScopes resolves only if the native call answers with success. The library is
 * mocked, and each row gives its answer and the expected outcome.
 */
import { GoogleSignin } from '@react-native-google-signin/google-signin';
import { googleSignIn } from './googleSignIn';

jest.mock('@react-native-google-signin/google-signin', () => ({ GoogleSignin: { addScopes: jest.fn() } }));

const user = { type: 'success', data: {} };
const declined = { type: 'cancelled', data: null };

it.each([
  ['allowed', user, true],
  // On iOS, the call also resolves if the user declines.
  ['declined', declined, false],
  ['requested without a user', null, false],
])('detects whether access to the drive was %s', async (_what, answer, isAllowed) => {
  jest.mocked(GoogleSignin.addScopes).mockResolvedValue(answer as never);
  // Maps resolving to true and rejecting to false, so that one assertion covers both.
  const asked = googleSignIn.addScopes(['drive']).then(
    () => true,
    () => false,
  );
  expect(await asked).toBe(isAllowed);
});
