/*
 * Grants named locks in the order of the calls by chaining promises in memory.
 */
import type { AcquireLock } from './lock.types';

const holders = new Map<string, Promise<void>>();

export const acquireLock: AcquireLock = async (name) => {
  const earlier = holders.get(name);
  let release = () => {};
  // Registered before the wait, so that a third caller queues behind the second.
  holders.set(
    name,
    new Promise((resolve) => {
      release = resolve;
    }),
  );
  await earlier;
  return release;
};
