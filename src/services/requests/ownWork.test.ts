/*
 * Checks that work done through `inNameOf` yields its result only if its owner is signed in when
 * it ends, and doesn't start for anybody else.
 */
import { authenticationSuccess, signOut } from '@/state/authentication/authenticationSlice';
import { startFeature, user } from '../../../jest/featureStore';
import { currentOwner, inNameOf, OwnerAway } from './ownWork';

const colleague = authenticationSuccess({ accessToken: 't', currentUser: { ...user, _id: 'colleague' } });
const again = authenticationSuccess({ accessToken: 't', currentUser: user });

it.each([
  ['while its owner stays', [], 'done'],
  ['when its owner is back in time', [signOut(), again], 'done'],
  ['not when its owner has left', [signOut()], OwnerAway],
  ['not for the next person', [signOut(), colleague], OwnerAway],
])('work goes on %s', async (_case, meanwhile, outcome) => {
  const store = await startFeature();
  const ownerId = currentOwner();
  // The step itself changes the session, so it begins under its owner. A rejection is turned into
  // the error's class, to compare it with the table.
  const ended = inNameOf(ownerId, async () => {
    for (const action of meanwhile) store.dispatch(action);
    return 'done';
  }).catch((error) => error.constructor);
  expect(await ended).toBe(outcome);
  if (outcome === 'done') return;
  // With the owner gone beforehand, the step must be refused without being called.
  const step = jest.fn();
  await expect(inNameOf(ownerId, step)).rejects.toThrow(OwnerAway);
  expect(step).not.toHaveBeenCalled();
});
