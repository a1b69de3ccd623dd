import { Listeners } from '@/platform/listeners';

/** Nobody waits longer to be signed out. */
const MAX_WAIT_MS = 500;

const cleanups = new Listeners<[], Promise<unknown>>();

/** Runs while everything is still the person's own; returns what takes it back. */
export const beforeSignOut = (ending: () => unknown) => cleanups.add(async () => ending());

export async function runSignOutCleanups() {
  const ended = Promise.allSettled(cleanups.emit());
  await Promise.race([ended, new Promise((resolve) => setTimeout(resolve, MAX_WAIT_MS))]);
}
