/**
 * Server records as selected by the shared GraphQL fragments. Every field that the schema allows to be null is
 * optional: the clients turn null into undefined.
 */

/** An error in the app's common format. `statusCode` is 0 if no server responded. */
export interface ExtractedError {
  message: string;
  code: string;
  statusCode: number;
}

export interface BasicResponse {
  message?: string;
  statusCode?: number;
}

export interface NotificationCounter {
  hasNewNoti?: boolean;
  unreadCount?: number;
}

export interface NotificationStatus {
  general?: NotificationCounter;
  invites?: NotificationCounter;
  requests?: NotificationCounter;
}

export interface UserNewNotificationsData {
  notificationStatus?: NotificationStatus;
}

export interface MobileFeedbackModalStatus {
  status?: string;
  /** Seconds since the epoch. */
  nextModalAppearanceTime?: number;
}

export interface UserData extends UserNewNotificationsData {
  _id: string;
  email: string;
  name?: string;
  deletedAt?: string;
  hasJoinedOrg?: boolean;
  avatarRemoteId?: string;
  isNotify?: boolean;
  /** Equal to `createdAt` at the first sign-in. */
  lastLogin?: string;
  lastAccessedOrgUrl?: string;
  payment?: { type?: string; customerRemoteId?: string };
  metadata?: {
    hasShownMobileFreeToolsBanner?: boolean;
    hasInformedMyDocumentUpload?: boolean;
    rating?: { mobileFeedbackModalStatus?: MobileFeedbackModalStatus };
  };
  loginService?: string;
  createdAt?: string;
  isPopularDomain?: boolean;
  migratedOrgUrl?: string;
  signatures?: string[];
  isUsingPassword?: boolean;
  setting?: { defaultWorkspace?: string };
}

export interface ShareSetting {
  permission?: string;
  linkType?: string;
}

interface DocumentLocation {
  _id?: string;
  name?: string;
  ownedOrgId?: string;
  url?: string;
}

export interface DocumentData {
  _id: string;
  name: string;
  enableGoogleSync?: boolean;
  isShared?: boolean;
  /** A JSON list of `PageBookmark`. Missing or empty means no bookmarks. */
  bookmarks?: string;
  /** Number of page changes so far. A page number is only meaningful together with this revision. */
  pageRevision?: number;
  remoteId?: string;
  signedUrl?: string;
  remoteEmail?: string;
  size?: number;
  service?: string;
  mimeType?: string;
  ownerId?: string;
  ownerName?: string;
  lastModify?: string;
  /** Milliseconds since the epoch as a string, or a date string. */
  lastAccess?: string;
  createdAt?: string;
  roleOfDocument?: string;
  isPersonal?: boolean;
  shareSetting?: ShareSetting;
  manipulationStep?: string;
  thumbnail?: string;
  listUserStar?: string[];
  documentType?: string;
  clientId?: string;
  folderData?: { _id?: string; name?: string; canOpen?: boolean };
  folderId?: string;
  belongsTo?: { type?: string; workspaceId?: string; location?: DocumentLocation };
  /** Signed URLs of stamp images by their remote ID. */
  imageSignedUrls?: Record<string, string>;
  /** Set by the app on a newly received document until the user has seen it. */
  newUpload?: boolean;
}

export interface PageBookmark {
  /** From 1. */
  page: number | string;
  bookmark: { email?: string; message?: string }[];
}

interface FolderSummary {
  _id?: string;
  name?: string;
  color?: string;
}

export interface FolderData extends FolderSummary {
  _id: string;
  ownerId?: string;
  ownerName?: string;
  createdAt?: string;
  listUserStar?: string[];
  totalDocument?: number;
  belongsTo?: { type?: string; location?: { _id?: string; name?: string } };
}

export interface TeamData {
  _id: string;
  name?: string;
  avatarRemoteId?: string;
  roleOfUser?: string;
  folders?: FolderSummary[];
}

export interface OrganizationData {
  _id: string;
  name?: string;
  avatarRemoteId?: string;
  payment?: { type?: string; customerRemoteId?: string };
  /** Identifies the Zurava in links and when selecting it. */
  url?: string;
  domain?: string;
  totalMember?: number;
  isDefault?: boolean;
  userRole?: string;
  folders?: FolderSummary[];
  members?: { _id?: string; name?: string; avatarRemoteId?: string }[];
  teams?: TeamData[];
  totalTeam?: number;
}

/** A membership: a Zurava and the user's role in it. */
export interface OrgSelect {
  organization?: OrganizationData;
  role?: string;
}

export interface NotificationData {
  _id: string;
  actor?: {
    id?: string;
    name?: string;
    type?: string;
    avatarRemoteId?: string;
    actorData?: { type?: string };
  };
  is_read?: boolean;
  entity?: {
    id?: string;
    name?: string;
    type?: string;
    avatarRemoteId?: string;
    entityData?: {
      orgId?: string;
      orgUrl?: string;
      orgName?: string;
      avatarRemoteId?: string;
      annotationId?: string;
      role?: string;
      totalDocument?: number;
      removedDomain?: string;
    };
  };
  target?: {
    targetId?: string;
    targetName?: string;
    type?: string;
    targetData?: {
      role?: string;
      orgId?: string;
      orgUrl?: string;
      orgName?: string;
      invitationId?: string;
      invitationList?: { _id: string; email: string }[];
    };
  };
  notificationType?: string;
  /** Numeric code. Its meaning depends on `notificationType`. */
  actionType?: number;
  createdAt?: string;
}

/** A user who is invited or requests access. */
export interface Sharee {
  _id: string;
  email: string;
  name?: string;
  avatarRemoteId?: string;
  role?: string;
  type?: string;
  teamName?: string;
}

/** A member of the Zurava or team that owns a document. */
export interface DocumentMember {
  userId: string;
  name?: string;
  avatarRemoteId?: string;
  email: string;
  /** The role on the document. */
  permission?: string;
  /** The role in the Zurava or team. */
  role?: string;
}

export interface FoundUser {
  /** The email address if the person has no account. */
  _id: string;
  name?: string;
  email: string;
  avatarRemoteId?: string;
  status?: string;
}

/** Credentials that Google Drive passes on when the user opens a document from there. */
export interface CredentialsFromOpenGoogle {
  email?: string;
  token?: string;
  refreshToken?: string;
  googleAccessToken?: string;
  userId?: string;
}

export interface SignatureSignedUrl {
  remoteId?: string;
  presignedUrl?: string;
}
