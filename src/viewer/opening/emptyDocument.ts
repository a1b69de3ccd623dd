import {
  DeviceFile,
  DocumentLinkPermission,
  DocumentLinkType,
  DocumentTypes,
  RoleOfDocument,
} from '@/state/document/documentEnums';
import type { DocumentDetail } from '@/state/document/documentState';

const loadedAt = new Date().toISOString();

/** Record of a local file that hasn't been uploaded yet. */
export const emptyDocument: DocumentDetail = {
  _id: '',
  bookmarks: null,
  clientId: '',
  createdAt: loadedAt,
  lastAccess: loadedAt,
  lastModify: loadedAt,
  documentType: DocumentTypes.Personal,
  belongsTo: { type: DocumentTypes.Personal, workspaceId: '' },
  enableGoogleSync: true,
  folderData: null,
  folderId: null,
  imageSignedUrls: {},
  isPersonal: true,
  isShared: false,
  listUserStar: [],
  manipulationStep: null,
  newAnnotations: [],
  ownerId: '',
  ownerName: '',
  remoteEmail: null,
  remoteId: '',
  roleOfDocument: RoleOfDocument.OWNER,
  service: DeviceFile.OPEN,
  shareSetting: { linkType: DocumentLinkType.Invited, permission: DocumentLinkPermission.Spectator },
  thumbnail: null,
};
