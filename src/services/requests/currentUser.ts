import { getState, isSignedIn } from '@/services/storeAccess';

// Long-running work, such as an upload or an import, can outlast the session in which it started. It therefore
// remembers its user's ID, and continues only while that user is signed in.

/** The current user's ID, or an empty string if nobody is signed in. */
export const currentUserId = () => getState().authentication.currentUser._id ?? '';

export const isCurrentUser = (ownerId: string) => Boolean(ownerId) && isSignedIn() && currentUserId() === ownerId;

/**
 * Thrown if the user who started the work is no longer signed in. The work is resumed when that user signs in again,
 * and other users see no error.
 */
export class UserChangedError extends Error {}

/** Call this right before sending a request, because requests use the session of the current user. */
export function assertCurrentUser(ownerId: string) {
  if (!isCurrentUser(ownerId)) throw new UserChangedError();
}

/** Runs one step of a user's work. Throws `UserChangedError` if the user has changed before or during the step. */
export async function runAsUser<Value>(ownerId: string, step: () => Value | Promise<Value>): Promise<Value> {
  assertCurrentUser(ownerId);
  try {
    return await step();
  } finally {
    assertCurrentUser(ownerId);
  }
}
