export interface IncomingLinks {
  /** Resolves to the link that started the app, or null. Every call returns the same link. */
  getLaunchLink(): Promise<string | null>;
  /** Subscribes to links that arrive while the app is running. Returns the unsubscribe function. */
  onLink(listener: (link: string) => void): () => void;
}
