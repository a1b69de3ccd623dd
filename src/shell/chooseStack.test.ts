/*
 * Runs `chooseStack` over a table of sessions, each with a label, the session fields and the
 * expected stack. Rows differ from one another in few fields, so a failing label points to the
 * rule that broke.
 */
import { chooseStack } from './chooseStack';

/**
 * The base for the onboarding rows. Its creation time counts as new, while 2022-07-10T23:59Z in a
 * later row does not.
 */
const newUser = { _id: 'u1', createdAt: '2022-07-11T09:00:00.000Z', payment: { type: 'FREE' } };

test.each([
  ['a required update, before anything else', { requiredUpdate: true, accessToken: 'token' }, 'update'],
  ['a guest', { requiredUpdate: undefined, accessToken: '' }, 'signedOut'],
  ['a stored session whose user is still unknown', { accessToken: 'token' }, 'signedIn'],
  ['a member of a Zurava', { accessToken: 'token', currentUser: { ...newUser, hasJoinedOrg: true } }, 'signedIn'],
  ['a new free account without a Zurava', { accessToken: 'token', currentUser: newUser }, 'onboarding'],
  [
    'an account from before the onboarding',
    { accessToken: 'token', currentUser: { ...newUser, createdAt: '2022-07-10T23:59:00.000Z' } },
    'signedIn',
  ],
  [
    'a new paid account',
    { accessToken: 'token', currentUser: { ...newUser, payment: { type: 'PREMIUM' } } },
    'signedIn',
  ],
  [
    'an unreadable creation date',
    { accessToken: 'token', currentUser: { ...newUser, createdAt: 'long ago' } },
    'signedIn',
  ],
  ['no creation date', { accessToken: 'token', currentUser: { ...newUser, createdAt: undefined } }, 'signedIn'],
])('chooses the screens for %s', (_case, session, stack) => {
  // The empty user comes first, so a row's own `currentUser` replaces it and other rows run
  // without an `_id`.
  expect(chooseStack({ currentUser: {}, ...session })).toBe(stack);
});
