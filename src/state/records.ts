/** Server records as selected by the shared GraphQL fragments. Fields that the server may omit are optional. */

/** An error in the app's common format. `statusCode` is 0 if no server responded. */
export interface ExtractedError {
  message: string;
  code: string;
  statusCode: number;
}

export interface BasicResponse {
  message: string;
  statusCode: number;
}

export interface NotificationCounter {
  hasNewNoti: boolean;
  unreadCount: number;
}

export interface NotificationStatus {
  general: NotificationCounter;
  invites: NotificationCounter;
  requests: NotificationCounter;
}

export interface UserNewNotificationsData {
  notificationStatus?: NotificationStatus;
}

export interface MobileFeedbackModalStatus {
  status: string;
  /** Seconds since the epoch. */
  nextModalAppearanceTime?: number | null;
}

export interface UserData extends UserNewNotificationsData {
  _id: string;
  email: string;
  name: string;
  deletedAt?: string | null;
  hasJoinedOrg?: boolean;
  avatarRemoteId?: string | null;
  isNotify?: boolean;
  /** Equal to `createdAt` at the first sign-in. */
  lastLogin?: string;
  lastAccessedOrgUrl?: string | null;
  payment?: { type?: string; customerRemoteId?: string | null } | null;
  metadata?: {
    hasShownMobileFreeToolsBanner?: boolean;
    hasInformedMyDocumentUpload?: boolean;
    rating?: { mobileFeedbackModalStatus?: MobileFeedbackModalStatus | null } | null;
  } | null;
  loginService?: string;
  createdAt?: string;
  isPopularDomain?: boolean;
  migratedOrgUrl?: string | null;
  signatures?: string[];
  isUsingPassword?: boolean;
  setting?: { defaultWorkspace?: string | null } | null;
}

export interface ShareSetting {
  permission: string;
  linkType: string;
}

interface DocumentLocation {
  _id: string;
  name?: string;
  ownedOrgId?: string | null;
  url?: string | null;
}

export interface DocumentData {
  _id: string;
  name: string;
  enableGoogleSync?: boolean;
  isShared?: boolean;
  /** A JSON list of `PageBookmark`. Missing or empty means no bookmarks. */
  bookmarks?: string | null;
  /** Number of page changes so far. A page number is only meaningful together with this revision. */
  pageRevision?: number;
  remoteId?: string;
  signedUrl?: string | null;
  remoteEmail?: string | null;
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
  shareSetting?: ShareSetting | null;
  manipulationStep?: string | null;
  thumbnail?: string | null;
  listUserStar?: string[] | null;
  documentType?: string;
  clientId?: string;
  folderData?: { _id: string; name: string; canOpen?: boolean } | null;
  folderId?: string | null;
  belongsTo?: { type: string; workspaceId?: string | null; location?: DocumentLocation | null } | null;
  /** Signed URLs of stamp images by their remote ID. */
  imageSignedUrls?: Record<string, string> | null;
  /** Set by the app on a newly received document until the user has seen it. */
  newUpload?: boolean;
}

export interface PageBookmark {
  /** From 1. */
  page: number | string;
  bookmark: { email: string; message: string }[];
}

interface FolderSummary {
  _id: string;
  name: string;
  color?: string;
}

export interface FolderData extends FolderSummary {
  ownerId?: string;
  ownerName?: string;
  createdAt?: string;
  listUserStar?: string[] | null;
  totalDocument?: number;
  belongsTo?: { type: string; location?: { _id: string; name?: string } | null } | null;
}

export interface TeamData {
  _id: string;
  name: string;
  avatarRemoteId?: string | null;
  roleOfUser?: string;
  folders?: FolderSummary[] | null;
}

export interface OrganizationData {
  _id: string;
  name: string;
  avatarRemoteId?: string | null;
  payment?: { type?: string; customerRemoteId?: string | null } | null;
  /** Identifies the Zurava in links and when selecting it. */
  url?: string;
  domain?: string | null;
  totalMember?: number;
  isDefault?: boolean;
  userRole?: string;
  folders?: FolderSummary[] | null;
  members?: { _id: string; name: string; avatarRemoteId?: string | null }[];
  teams?: TeamData[] | null;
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
    avatarRemoteId?: string | null;
    actorData?: { type?: string } | null;
  } | null;
  is_read?: boolean;
  entity?: {
    id?: string;
    name?: string;
    type?: string;
    avatarRemoteId?: string | null;
    entityData?: {
      orgId?: string;
      orgUrl?: string;
      orgName?: string;
      avatarRemoteId?: string | null;
      annotationId?: string;
      role?: string;
      totalDocument?: number;
      removedDomain?: string;
    } | null;
  } | null;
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
    } | null;
  } | null;
  notificationType: string;
  /** Numeric code. Its meaning depends on `notificationType`. */
  actionType: number;
  createdAt?: string;
}

/** A user who is invited or requests access. */
export interface Sharee {
  _id: string;
  email: string;
  name?: string;
  avatarRemoteId?: string | null;
  role: string;
  type?: string;
  teamName?: string;
}

/** A member of the Zurava or team that owns a document. */
export interface DocumentMember {
  userId: string;
  name?: string;
  avatarRemoteId?: string | null;
  email: string;
  /** The role on the document. */
  permission: string;
  /** The role in the Zurava or team. */
  role?: string;
}

export interface FoundUser {
  /** The email address if the person has no account. */
  _id: string;
  name?: string;
  email: string;
  avatarRemoteId?: string | null;
  status?: string;
}

/** Credentials that Google Drive passes on when the user opens a document from there. */
export interface CredentialsFromOpenGoogle {
  email: string;
  token: string;
  refreshToken: string;
  googleAccessToken: string;
  userId: string;
}

export interface SignatureSignedUrl {
  remoteId: string;
  presignedUrl: string;
}
