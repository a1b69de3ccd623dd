import type { AcquireLock } from './lock.types';

/** Holds for all tabs. A page from an address without encryption, this machine apart, has no locks. */
export const acquireLock: AcquireLock = (name) =>
  new Promise((resolve) => {
    if (!navigator.locks) resolve(() => {});
    else navigator.locks.request(name, () => new Promise<void>((release) => resolve(release)));
  });
