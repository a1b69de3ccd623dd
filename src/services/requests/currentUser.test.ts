/*
 * Checks that `runAsUser` compares the user before and after a step, using real sign-in and
 * sign-out actions on the store.
 */
import { authenticationSuccess, signOut } from '@/state/authentication/authenticationSlice';
import { startFeature, user } from '../../../jest/featureStore';
import { currentUserId, runAsUser, UserChangedError } from './currentUser';

const colleague = authenticationSuccess({ accessToken: 't', currentUser: { ...user, _id: 'colleague' } });
const again = authenticationSuccess({ accessToken: 't', currentUser: user });

it.each([
  ['the user stays', [], 'done'],
  ['the user signs in again', [signOut(), again], 'done'],
  ['the user signs out', [signOut()], UserChangedError],
  ['another user signs in', [signOut(), colleague], UserChangedError],
])('continues work only for the same user: %s', async (_case, meanwhile, outcome) => {
  const store = await startFeature();
  const ownerId = currentUserId();
  const ended = runAsUser(ownerId, async () => {
    // The session changes inside the step, so the check before it passes and the one after it
    // decides. Signing out and in again goes unnoticed, because the same ID is back by then.
    for (const action of meanwhile) store.dispatch(action);
    return 'done';
  }).catch((error) => error.constructor);
  expect(await ended).toBe(outcome);
  if (outcome === 'done') return;
  // Now the user is wrong from the start, so the step mustn't even begin.
  const step = jest.fn();
  await expect(runAsUser(ownerId, step)).rejects.toThrow(UserChangedError);
  expect(step).not.toHaveBeenCalled();
});
