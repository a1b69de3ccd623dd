export interface PickedFile {
  /** The app's own copy. */
  uri: string;
  fileCopyUri: string;
  name: string;
  type: string;
  size: number;
}

/** Opens the system's file picker, by default for several files. Resolves to an empty array if the user cancels. */
export type PickFiles = (mimeTypes: string[], options?: { isMultiple: boolean }) => Promise<PickedFile[]>;
