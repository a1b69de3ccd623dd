import { getState, isSignedIn } from '@/services/storeAccess';

// What takes longer than a tap outlives the session in which it began: an upload, an import, a write to a drive, the
// question or notice at its end. So it carries the id of its owner, and goes on only while that person is signed in.

/** Whose it is, whatever begins now. Empty while nobody is signed in. */
export const currentUserId = () => getState().authentication.currentUser._id ?? '';

export const isCurrentUser = (ownerId: string) => Boolean(ownerId) && isSignedIn() && currentUserId() === ownerId;

/** Neither done nor refused: it waits until its owner is back, and nobody else hears of it. */
export class UserChangedError extends Error {}

/** Right before anything is sent, since that goes out in the name of whoever is signed in. */
export function assertCurrentUser(ownerId: string) {
  if (!isCurrentUser(ownerId)) throw new UserChangedError();
}

/** Takes one step of such work. Whatever comes of it, it fails with OwnerAway when its owner has left meanwhile. */
export async function runAsUser<Value>(ownerId: string, step: () => Value | Promise<Value>): Promise<Value> {
  assertCurrentUser(ownerId);
  try {
    return await step();
  } finally {
    assertCurrentUser(ownerId);
  }
}
