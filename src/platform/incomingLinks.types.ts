export interface IncomingLinks {
  /** The link that started the app, if one did; the same at every call. */
  getLaunchLink(): Promise<string | null>;
  /** Links that arrive while the app runs. Returns what ends the listening. */
  onLink(listener: (link: string) => void): () => void;
}
