export interface ExportFile {
  /** Saves a copy to the downloads folder. Resolves to false if the user chose no folder. */
  saveToDownloads(uri: string, name: string): Promise<boolean>;
  /**
   * Opens the share sheet with the file and deletes the original. Calls `onShared` once another app has received it, as
   * far as the system reports that.
   */
  shareFile(uri: string, name: string, title: string, onShared: () => void): Promise<void>;
}
