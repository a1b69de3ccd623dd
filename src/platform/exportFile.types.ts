export interface ExportFile {
  /** Puts a copy where the user finds downloads. False when no place was chosen for it. */
  saveToDownloads(uri: string, name: string): Promise<boolean>;
  /** Takes the file and offers it to other apps. Tells when one has it, as far as the system knows. */
  shareFile(uri: string, name: string, title: string, onShared: () => void): Promise<void>;
}
