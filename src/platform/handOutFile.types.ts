export interface HandOutFile {
  /** Puts a copy where the user finds downloads. False when no place was chosen for it. */
  saveToDownloads(uri: string, name: string): Promise<boolean>;
  /** Takes the file and offers it to other apps. False when none was chosen, where the system tells. */
  shareFile(uri: string, name: string, title: string): Promise<boolean>;
}
