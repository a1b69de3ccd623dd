/** Resolves, once nobody else holds the name, to what gives it free again. */
export type AcquireLock = (name: string) => Promise<() => void>;
