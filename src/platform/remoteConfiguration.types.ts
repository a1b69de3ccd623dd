export interface RemoteConfiguration {
  setMinimumFetchInterval(milliseconds: number): Promise<void>;
  /** Rejects when the values can't be fetched; the earlier ones then stay. */
  fetchAndActivate(): Promise<void>;
  /** The empty text for a key without a value. */
  getText(key: string): string;
  /** Runs whenever values change at the service; returns what ends that. */
  onUpdate(listener: () => void): () => void;
}
