/** A file received from another app, still in that app's location. */
export interface IncomingFile {
  uri: string;
  name: string;
  /** True if Android started the app in order to open this file. */
  hasStartedApp?: boolean;
}

export interface IncomingFiles {
  /**
   * Subscribes to files that are shared with the app or opened with it, including the one that started it. Returns the
   * unsubscribe function.
   */
  onFile(listener: (file: IncomingFile) => void, onFailure: () => void): () => void;
}
