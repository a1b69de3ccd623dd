export interface PickedFile {
  /** Where the app keeps its copy. */
  uri: string;
  fileCopyUri: string;
  name: string;
  type: string;
  size: number;
}

/** Opens the system's picker, for several files unless told otherwise; nothing when the person cancels. */
export type PickFiles = (mimeTypes: string[], options?: { isMultiple: boolean }) => Promise<PickedFile[]>;
