import type { PageChange } from '@/xfdf/pageSteps';
import type { DriveWriteLock } from '../rooms/DriveWriteLock';

export type DocumentRole = 'OWNER' | 'SHARER' | 'EDITOR' | 'VIEWER' | 'SPECTATOR' | 'GUEST';
/** What an owner can hand out: to a person, to everybody of a list, or to whoever has the link. */
export type GrantedRole = 'SHARER' | 'EDITOR' | 'VIEWER' | 'SPECTATOR';
export type OrganizationRole = 'organization_admin' | 'billing_moderator' | 'team_admin' | 'member';
export type TeamRole = 'admin' | 'member';
export type OwnerType = 'PERSONAL' | 'ORGANIZATION' | 'ORGANIZATION_TEAM';

export type Person = {
  _id: string;
  email: string;
  name: string;
  password: string;
  /** Shown where one chooses whom to sign in as. */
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
  /** What the person has told of the app, by the names of the contact records. */
  contactProperties: Record<string, string>;
  signatures: string[];
  /** Tabs of the notification centre that hold something not yet looked at. */
  unseenTabs: Set<NotificationTab>;
  /** Zuravas whose invitations this person never wants to see again. */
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
  /** Ids of invitations by the invited address. */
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

/** Where a document or folder lies. A personal place may be the person's own space inside a Zurava. */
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
  /** The connection that the last change came from. */
  changedBy: string;
};

export type StoredDocument = {
  _id: string;
  name: string;
  mimeType: string;
  size: number;
  service: 's3' | 'google' | 'dropbox';
  /** The file's id at a cloud drive, or its key in this service's storage. */
  remoteId: string;
  remoteEmail: string;
  enableGoogleSync: boolean;
  thumbnail: string;
  ownerId: string;
  location: DocumentLocation;
  folderId: string | null;
  /** Invited people, by address: somebody may be invited before having an account. */
  sharees: Map<string, GrantedRole>;
  /** Roles that differ from what membership in the Zurava or team gives. */
  memberRoles: Map<string, GrantedRole>;
  requests: Map<string, AccessRequest>;
  link: { linkType: 'ANYONE' | 'INVITED'; permission: GrantedRole };
  stars: Set<string>;
  lastAccess: Map<string, number>;
  createdAt: number;
  lastModify: number;
  bookmarks: Map<number, Map<string, string>>;
  annotations: Map<string, Annotation>;
  /** Of marks. Apps send a change again when the connection broke before they heard that it had arrived. */
  appliedChangeIds: Set<string>;
  /** Marks that the file on the cloud drive doesn't hold yet. */
  unsynced: Set<string>;
  /** What the app was told to write into that file and hasn't confirmed, by sync. */
  pendingSyncs: Map<string, Annotation[]>;
  driveWriteLock: DriveWriteLock;
  /** Contents of that file that differ only in the marks written there. */
  fileVersions: string[];
  /** Pictures used in stamps, by remote id. */
  images: Set<string>;
  /** All steps and stored files since the beginning: their count says which pages somebody's page numbers mean. */
  pageChanges: PageChange[];
  /** How many of them the stored file holds. */
  fileRevision: number;
  /** The connections that have announced a file for this document, with their sessions. */
  storing: Map<string, string>;
  /** Of the stored file, once somebody has asked. */
  filePageCount?: number;
};

export type NotificationTab = 'GENERAL' | 'INVITES' | 'REQUESTS';

/** Somebody or something that a notification speaks of. */
export type NotificationSubject = { id: string; name: string; type: string; avatarRemoteId?: string; data?: object };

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
