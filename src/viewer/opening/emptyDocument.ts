/*
 * Supplies default field values for a file that has no server record. `DocumentOpening` spreads it
 * for a shared file and then sets the name, MIME type, URL and size on top.
 */
import {
  DeviceFile,
  DocumentLinkPermission,
  DocumentLinkType,
  DocumentTypes,
  RoleOfDocument,
} from '@/state/document/documentEnums';
import type { DocumentDetail } from '@/state/document/documentState';

/**
 * Computed once when the module loads, so the three time fields are equal and don't change between
 * files.
 */
const loadedAt = new Date().toISOString();

/** Record of a local file that hasn't been uploaded yet. */
export const emptyDocument: DocumentDetail = {
  _id: '',
  bookmarks: undefined,
  clientId: '',
  createdAt: loadedAt,
  lastAccess: loadedAt,
  lastModify: loadedAt,
  documentType: DocumentTypes.Personal,
  belongsTo: { type: DocumentTypes.Personal, workspaceId: '' },
  enableGoogleSync: true,
  folderData: undefined,
  folderId: undefined,
  imageSignedUrls: {},
  isPersonal: true,
  isShared: false,
  listUserStar: [],
  manipulationStep: undefined,
  newAnnotations: [],
  ownerId: '',
  ownerName: '',
  remoteEmail: undefined,
  remoteId: '',
  roleOfDocument: RoleOfDocument.OWNER,
  service: DeviceFile.OPEN,
  shareSetting: { linkType: DocumentLinkType.Invited, permission: DocumentLinkPermission.Spectator },
  thumbnail: undefined,
};
