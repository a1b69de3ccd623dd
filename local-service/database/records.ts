import type { NotificationData } from '@/state/records';
import type { PageChange } from '@/xfdf/pageSteps';
import type { DriveWriteLock } from '../rooms/DriveWriteLock';
import type { FileContent } from '../storage/readPdf';

export type DocumentRole = 'OWNER' | 'SHARER' | 'EDITOR' | 'VIEWER' | 'SPECTATOR' | 'GUEST';
/** Roles that can be granted to a user, to several at once, or to everyone with the link. */
export type GrantedRole = 'SHARER' | 'EDITOR' | 'VIEWER' | 'SPECTATOR';
export type OrganizationRole = 'organization_admin' | 'billing_moderator' | 'team_admin' | 'member';
export type TeamRole = 'admin' | 'member';
export type OwnerType = 'PERSONAL' | 'ORGANIZATION' | 'ORGANIZATION_TEAM';

export type Person = {
  _id: string;
  email: string;
  name: string;
  password: string;
  /** Shown on the sign-in page, where testers choose an account. */
  about?: string;
  avatarRemoteId: string;
  createdAt: number;
  lastLogin: number;
  deletedAt: number | null;
  loginService: 'GOOGLE' | 'DROPBOX' | 'APPLE' | 'EMAIL_PASSWORD';
  paymentType: string;
  defaultWorkspace: string | null;
  lastAccessedOrgUrl: string | null;
  migratedOrgUrl: string | null;
  hasShownMobileFreeToolsBanner: boolean;
  hasInformedMyDocumentUpload: boolean;
  feedbackPrompt: { status: string; nextModalAppearanceTime: number | null };
  /** Contact properties by name. */
  contactProperties: Record<string, string>;
  signatures: string[];
  /** Tabs of the notification center with notifications that the user hasn't seen yet. */
  unseenTabs: Set<NotificationTab>;
  /** Ids of Zuravas from which the user doesn't want any more invitations. */
  rejectedOrganizations: Set<string>;
};

export type Organization = {
  _id: string;
  name: string;
  url: string;
  domain: string;
  avatarRemoteId: string;
  paymentType: string;
  domainVisibility: 'INVITE_ONLY' | 'VISIBLE_AUTO_APPROVE' | 'VISIBLE_NEED_APPROVE';
  members: Map<string, OrganizationRole>;
  /** Invitations by email address. */
  invitations: Map<string, { _id: string; inviterId: string }>;
  joinRequests: Map<string, string>;
  createdAt: number;
};

export type Team = {
  _id: string;
  orgId: string;
  name: string;
  avatarRemoteId: string;
  members: Map<string, TeamRole>;
};

/** Location of a document or folder. A personal location with an `orgId` is the user's own space in that Zurava. */
export type DocumentLocation =
  | { type: 'PERSONAL'; personId: string; orgId?: string }
  | { type: 'ORGANIZATION'; orgId: string }
  | { type: 'ORGANIZATION_TEAM'; orgId: string; teamId: string };

export type Folder = {
  _id: string;
  name: string;
  color: string;
  ownerId: string;
  location: DocumentLocation;
  createdAt: number;
  stars: Set<string>;
};

export type AccessRequest = { role: GrantedRole; message: string };
export type Annotation = {
  annotationId: string;
  xfdf: string;
  author: string;
  /** Id of the user who made the last change. */
  changedBy: string;
  /** Remote id of the image in a stamp. */
  imageRemoteId?: string;
};

export type StoredDocument = {
  _id: string;
  name: string;
  mimeType: string;
  size: number;
  service: 's3' | 'google' | 'dropbox';
  /** File id in the cloud drive, or the key in this service's storage. */
  remoteId: string;
  remoteEmail: string;
  enableGoogleSync: boolean;
  thumbnail: string;
  ownerId: string;
  location: DocumentLocation;
  folderId: string | null;
  /** Roles of invited users by email address, because users can be invited before they have an account. */
  sharees: Map<string, GrantedRole>;
  /** Roles of Zurava or team members that differ from the default. */
  memberRoles: Map<string, GrantedRole>;
  requests: Map<string, AccessRequest>;
  link: { linkType: 'ANYONE' | 'INVITED'; permission: GrantedRole };
  stars: Set<string>;
  lastAccess: Map<string, number>;
  createdAt: number;
  lastModify: number;
  bookmarks: Map<number, Map<string, string>>;
  annotations: Map<string, Annotation>;
  /** Values of form fields. Not among the annotations: the names of fields can be the ids of annotations, too. */
  fieldValues: Map<string, Annotation>;
  /** Ids of annotation changes. Detects changes that an app sends again because the acknowledgement got lost. */
  appliedChangeIds: Set<string>;
  /** Ids of annotations and form fields whose changes the file in the cloud drive doesn't contain yet. */
  unsynced: Set<string>;
  /** Annotations that an app is writing to the cloud drive at the moment, by sync id. */
  pendingSyncs: Map<string, Annotation[]>;
  driveWriteLock: DriveWriteLock;
  /** Versions of the file in the cloud drive that differ only in synced annotations. */
  fileVersions: string[];
  /**
   * Remote ids of all images that stamps in this document have used. Undo can bring deleted stamps back, so users can
   * download only those in `imagesInUse`.
   */
  images: Set<string>;
  /**
   * All page changes and saved files. Page numbers sent by clients refer to a revision, which is an index into this
   * list.
   */
  pageChanges: PageChange[];
  /** Number of `pageChanges` that the stored file contains. */
  fileRevision: number;
  /** Connections that are about to upload a new file, with their session ids. */
  storing: Map<string, string>;
  /** What the stored file contains, read on first use. */
  fileContent?: FileContent;
};

export type NotificationTab = 'GENERAL' | 'INVITES' | 'REQUESTS';

type NotificationActor = NonNullable<NotificationData['actor']>;
type NotificationEntity = NonNullable<NotificationData['entity']>;
type NotificationTarget = NonNullable<NotificationData['target']>;

export type NotificationSubject = {
  id: string;
  name: string;
  type: string;
  avatarRemoteId?: string;
  data?: NotificationActor['actorData'] & NotificationEntity['entityData'] & NotificationTarget['targetData'];
};

export type Notification = {
  _id: string;
  personId: string;
  tab: NotificationTab;
  isRead: boolean;
  createdAt: number;
  notificationType: string;
  actionType: number;
  actor: NotificationSubject;
  entity: NotificationSubject;
  target: NotificationSubject;
};
