/** Waits until the lock with this name is free and acquires it. Resolves to the function that releases it. */
export type AcquireLock = (name: string) => Promise<() => void>;
