/** Keys of the document lists in the document slice. */
export const DocType = {
  StarredDocs: 'starredDocs',
  MyDocs: 'myDocs',
  SearchDocs: 'searchDocs',
  SharedDocs: 'sharedDocs',
  TeamDocs: 'teamDocs',
  ZuravaDocs: 'zuravaDocs',
} as const;
export type DocType = (typeof DocType)[keyof typeof DocType];

export const FetchType = {
  FetchMore: 'fetchMore',
  ReFetch: 'refetch',
  Fetch: 'fetch',
} as const;
export type FetchType = (typeof FetchType)[keyof typeof FetchType];

/** Tabs of the document list, also sent with list requests. */
export const DocumentFilterTypes = {
  MyDocument: 'MY_DOCUMENT',
  Shared: 'SHARED_WITH_ME',
  Zurava: 'ORGANIZATION',
  Starred: 'STARRED',
  Folder: 'FOLDER',
  Team: 'TEAM',
} as const;
export type DocumentFilterTypes = (typeof DocumentFilterTypes)[keyof typeof DocumentFilterTypes];

export enum DocListType {
  List = 0,
  Grid = 1,
}

/** Labels of the folder sort options. */
export const FilterType = {
  DateCreated: 'Date Created',
  Name: 'Name',
} as const;
export type FilterType = (typeof FilterType)[keyof typeof FilterType];

/** Where a document's file is stored. */
export const DocService = {
  GOOGLE: 'google',
  DROPBOX: 'dropbox',
  LOCAL: 's3',
} as const;
export type DocService = (typeof DocService)[keyof typeof DocService];

/** `service` of a file that only exists on this device: not uploaded yet, or rejected by the server. */
export const DeviceFile = { OPEN: 'device', REFUSED: 'device_upload_failed' } as const;

export const isOnDevice = ({ service }: { service?: string }) =>
  service === DeviceFile.OPEN || service === DeviceFile.REFUSED;

export const DeleteDocsType = {
  PersonalDoc: 'personal',
  OrgDoc: 'org',
} as const;
export type DeleteDocsType = (typeof DeleteDocsType)[keyof typeof DeleteDocsType];

/** Types of live updates of a single document. */
export const DocumentInfoAction = {
  STAR: 'subcription_update_favorite_info',
  RENAME: 'subcription_update_name',
  UPLOAD_THUMBNAIL: 'upload_thumbnail',
} as const;
export type DocumentInfoAction = (typeof DocumentInfoAction)[keyof typeof DocumentInfoAction];

/** Types of live updates of the document lists. */
export const DocumentListAction = {
  DOCLIST_STAR: 'subcription_update_favorite_list',
  UPLOAD_PERSONAL_DOCUMENT: 'subcription_upload_document_personal',
  DOCUMENT_LIST_UPLOAD_DOCUMENT_ORGANIZATION: 'subcription_upload_document_organization',
  SHARE_DOCUMENT: 'subcription_share',
  UPLOAD_DOCUMENT_TEAMS: 'subcription_upload_document_teams',
  REMOVE_ORIGIN_DOCUMENT: 'subcription_remove_document_personal',
  REMOVE_ORGANIZATION_DOCUMENT: 'subcription_remove_document_organization',
  REMOVE_SHARE_DOCUMENT: 'subcription_remove_share',
  REMOVE_DOCUMENT_TEAMS: 'subcription_remove_document_teams',
} as const;
export type DocumentListAction = (typeof DocumentListAction)[keyof typeof DocumentListAction];

/** The owner of a document or folder, or the destination of a copy or move. */
export const DocumentTypes = {
  Organization: 'ORGANIZATION',
  Personal: 'PERSONAL',
  OrganizationTeam: 'ORGANIZATION_TEAM',
  Folder: 'FOLDER',
} as const;
export type DocumentTypes = (typeof DocumentTypes)[keyof typeof DocumentTypes];

export const RoleOfDocument = {
  OWNER: 'OWNER',
  EDITOR: 'EDITOR',
  SHARER: 'SHARER',
  VIEWER: 'VIEWER',
  SPECTATOR: 'SPECTATOR',
  GUEST: 'GUEST',
} as const;
export type RoleOfDocument = (typeof RoleOfDocument)[keyof typeof RoleOfDocument];

/** The same roles, as spelled in the list of people with access. */
export const RoleOfUser = {
  owner: 'owner',
  viewer: 'viewer',
  editor: 'editor',
  sharer: 'sharer',
  spectator: 'spectator',
} as const;
export type RoleOfUser = (typeof RoleOfUser)[keyof typeof RoleOfUser];

type TextByRole = Readonly<Record<string, string | undefined>>;

/** Labels by lower-case role. */
export const ShareRole: TextByRole = {
  owner: 'Owner',
  viewer: 'Can Comment',
  editor: 'Can Edit',
  sharer: 'Can Share',
  spectator: 'Can View',
};

/** Labels by upper-case role. */
export const roleText: TextByRole = {
  OWNER: 'Share',
  SHARER: 'Share',
  EDITOR: 'Edit',
  VIEWER: 'Comment',
  SPECTATOR: 'View',
  GUEST: 'View',
};

/** Name of the permission that a feature requires, by upper-case role. */
export const ROLE_DOCUMENT_PERMISSION: TextByRole = {
  SHARER: 'Share',
  EDITOR: 'Edit',
  VIEWER: 'Comment',
};

export const RoleOrgFilter = {
  ORGANIZATION_ADMIN: 'organization_admin',
  BILLING_MODERATOR: 'billing_moderator',
  TEAM_ADMIN: 'team_admin',
  MEMBER: 'member',
  ADMIN: 'admin',
} as const;
export type RoleOrgFilter = (typeof RoleOrgFilter)[keyof typeof RoleOrgFilter];

/** Labels of the roles in a Zurava. */
export const RoleOfOrganization: TextByRole = {
  organization_admin: 'Zurava Owner',
  billing_moderator: 'Admin',
  team_admin: 'Team Admin',
  member: 'Member',
};

export const RoleTeamFilter = {
  ADMIN: 'admin',
  MEMBER: 'member',
} as const;
export type RoleTeamFilter = (typeof RoleTeamFilter)[keyof typeof RoleTeamFilter];

export const RoleOfTeam = {
  ADMIN: 'ADMIN',
  MEMBER: 'MEMBER',
} as const;
export type RoleOfTeam = (typeof RoleOfTeam)[keyof typeof RoleOfTeam];

export const DocumentLinkType = {
  Anyone: 'ANYONE',
  Invited: 'INVITED',
} as const;
export type DocumentLinkType = (typeof DocumentLinkType)[keyof typeof DocumentLinkType];

export const DocumentLinkPermission = {
  Comment: 'VIEWER',
  Edit: 'EDITOR',
  Share: 'SHARER',
  Spectator: 'SPECTATOR',
  /** An option of the role menu that removes the user. Never sent as a role. */
  Remove: 'REMOVE',
} as const;
export type DocumentLinkPermission = (typeof DocumentLinkPermission)[keyof typeof DocumentLinkPermission];

/** By requested role, in upper case. */
export const REQUEST_PERMISSION_DESCRIPTION: TextByRole = {
  SPECTATOR: 'is requesting to access',
  VIEWER: 'Comment',
  EDITOR: 'Edit',
  SHARER: 'Share',
};

export const lastModifiedFilterCondition = {
  MODIFIED_BY_ME: 'MODIFIED_BY_ME',
  MODIFIED_BY_ANYONE: 'MODIFIED_BY_ANYONE',
} as const;
export type LastModifiedFilterCondition =
  (typeof lastModifiedFilterCondition)[keyof typeof lastModifiedFilterCondition];

export const ownedFilterCondition = {
  BY_ANYONE: 'BY_ANYONE',
  BY_ME: 'BY_ME',
  NOT_BY_ME: 'NOT_BY_ME',
} as const;
export type OwnedFilterCondition = (typeof ownedFilterCondition)[keyof typeof ownedFilterCondition];
