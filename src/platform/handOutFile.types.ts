export interface HandOutFile {
  /** Puts a copy where the user finds downloads. */
  saveToDownloads(uri: string, name: string): Promise<void>;
  /** Offers the file to other apps; ends when the user has chosen. */
  shareFile(uri: string, name: string, title: string): Promise<void>;
}
