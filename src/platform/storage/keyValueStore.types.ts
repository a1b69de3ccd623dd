/** Encrypted key-value storage with synchronous access, for flags and the persisted parts of the state. */
export interface KeyValueStore {
  set(key: string, value: string | number | boolean): void;
  getString(key: string): string | undefined;
  getNumber(key: string): number | undefined;
  getBoolean(key: string): boolean | undefined;
  delete(key: string): void;
  getAllKeys(): string[];
  /** Subscribes to changes that another browser tab makes to the key. Returns the unsubscribe function. */
  onExternalChange(key: string, listener: () => void): () => void;
}
