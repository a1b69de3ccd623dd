import { Listeners } from '@/platform/basics/listeners';

/** Sign-out waits at most this long for cleanups. */
const MAX_WAIT_MS = 500;

const cleanups = new Listeners<[], Promise<unknown>>();

/** Registers a cleanup that runs before sign-out, while the session is valid. Returns the function that removes it. */
export const beforeSignOut = (ending: () => unknown) => cleanups.add(async () => ending());

export async function runSignOutCleanups() {
  const ended = Promise.allSettled(cleanups.emit());
  await Promise.race([ended, new Promise((resolve) => setTimeout(resolve, MAX_WAIT_MS))]);
}
