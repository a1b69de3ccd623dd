import type { AcquireLock } from './lock.types';

/** Locks apply to all tabs. Pages served over plain HTTP have no `navigator.locks`, so there they are always free. */
export const acquireLock: AcquireLock = (name) =>
  new Promise((resolve) => {
    if (!navigator.locks) resolve(() => {});
    else navigator.locks.request(name, () => new Promise<void>((release) => resolve(release)));
  });
