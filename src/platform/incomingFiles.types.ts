/** A file that another app has handed over, where that app has put it. */
export interface IncomingFile {
  uri: string;
  name: string;
  /** Android's start of the app was for this file. */
  hasStartedApp?: boolean;
}

export interface IncomingFiles {
  /** Files shared into the app or opened with it, also the one that started it. Returns what ends the listening. */
  onFile(listener: (file: IncomingFile) => void, onFailure: () => void): () => void;
}
