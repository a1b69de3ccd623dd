export interface RemoteConfiguration {
  setMinimumFetchInterval(milliseconds: number): Promise<void>;
  /** Rejects if the values can't be fetched; the previous ones then stay active. */
  fetchAndActivate(): Promise<void>;
  /** Returns an empty string if the key has no value. */
  getText(key: string): string;
  /** Subscribes to changes on the server. Returns the unsubscribe function. */
  onUpdate(listener: () => void): () => void;
}
