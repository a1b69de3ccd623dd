export interface PickedFile {
  /** Where the app keeps its copy. */
  uri: string;
  fileCopyUri: string;
  name: string;
  type: string;
  size: number;
}

/** Opens the system's picker for several files; nothing when the person cancels. */
export type PickFiles = (mimeTypes: string[]) => Promise<PickedFile[]>;
