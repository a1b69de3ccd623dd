/** A file that another app has handed over: the app's own copy of it. */
export interface IncomingFile {
  uri: string;
  name: string;
  size: number;
}

export interface IncomingFiles {
  /** Files shared into the app or opened with it, also the one that started it. Returns what ends the listening. */
  onFile(listener: (file: IncomingFile) => void, onFailure: () => void): () => void;
}
