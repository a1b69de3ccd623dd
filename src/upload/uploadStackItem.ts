import type { DocumentFilterTypes } from '@/state/document/documentEnums';

/** A local file in a multipart form. */
export interface LocalFileRecord {
  uri: string;
  fileCopyUri?: string;
  name: string;
  type: string;
  size?: number;
}

/** A file to upload, with the workspace, team and folder that were visible when the user chose it. */
export interface UploadStackItem extends LocalFileRecord {
  id: string;
  /** The user who chose the file. It is never uploaded with another user's account. */
  ownerId: string;
  thumbnail?: LocalFileRecord;
  isNotify: boolean;
  folderId?: string;
  teamId?: string;
  orgId?: string;
  currentDocType: (typeof DocumentFilterTypes)[keyof typeof DocumentFilterTypes];
  /** `userId` is the Zurava's ID if one is selected. */
  userInfo: { userId: string; isPersonal: boolean };
  sourceFile?: 'google' | 'dropbox';
  errorMessage?: string;
  isShareExtension?: boolean;
}
