import type { DocumentFilterTypes } from '@/state/document/documentEnums';

/** A local file as it is sent in a form. */
export interface LocalFileRecord {
  uri: string;
  fileCopyUri?: string;
  name: string;
  type: string;
  size?: number;
}

/** One file on its way into a workspace, with the place that was on screen when it was chosen. */
export interface UploadStackItem extends LocalFileRecord {
  id: string;
  /** Who has chosen it. It never goes up under another person's account. */
  ownerId: string;
  thumbnail?: LocalFileRecord;
  isNotify: boolean;
  folderId?: string;
  teamId?: string;
  orgId?: string;
  currentDocType: (typeof DocumentFilterTypes)[keyof typeof DocumentFilterTypes];
  /** `userId` is the Zurava's id while one is selected. */
  userInfo: { userId: string; isPersonal: boolean };
  sourceFile?: 'google' | 'dropbox';
  errorMessage?: string;
  isShareExtension?: boolean;
}
