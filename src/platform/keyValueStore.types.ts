/** Small encrypted records that are there at once: flags, and the saved parts of the state. */
export interface KeyValueStore {
  set(key: string, value: string | number | boolean): void;
  getString(key: string): string | undefined;
  getNumber(key: string): number | undefined;
  getBoolean(key: string): boolean | undefined;
  delete(key: string): void;
  getAllKeys(): string[];
  /** Runs when another tab has written the record; returns what ends that. */
  onExternalChange(key: string, listener: () => void): () => void;
}
