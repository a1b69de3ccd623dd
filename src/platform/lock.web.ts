import type { AcquireLock } from './lock.types';

/**
 * Locks apply to all tabs. Pages served over plain HTTP (except localhost) have no `navigator.locks`, so there the lock
 * is always free.
 */
export const acquireLock: AcquireLock = (name) =>
  new Promise((resolve) => {
    if (!navigator.locks) resolve(() => {});
    else navigator.locks.request(name, () => new Promise<void>((release) => resolve(release)));
  });
