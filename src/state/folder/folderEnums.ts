/**
 * Defines the constants of the folder slice and the permissions that each folder role gives. Each
 * constant object is paired with a type of the same name, the union of its values, so one import
 * serves as both value and type. `FolderType` and `FolderDocType` hold property names of
 * `FolderState`, which lets code read a list as `state[folderType]`.
 */
export const SortStrategy = {
  ASC: 'ASC',
  DESC: 'DESC',
} as const;
export type SortStrategy = (typeof SortStrategy)[keyof typeof SortStrategy];

/** Keys of the folder lists in the folder slice. */
export const FolderType = {
  StarredFolder: 'starredFolders',
  MyFolder: 'myFolders',
  ZuravaFolder: 'zuravaFolders',
  SearchFolder: 'searchFolders',
  SharedFolder: 'sharedFolders',
  TeamFolder: 'teamFolders',
  MoveFolder: 'moveFolders',
} as const;
/**
 * A value here must match a `FoldersData` field of `FolderState`, or indexing the state with it no
 * longer compiles.
 */
export type FolderType = (typeof FolderType)[keyof typeof FolderType];

/** Keys of the open folder's document lists. */
export const FolderDocType = {
  FolderDocs: 'folderDocs',
  FolderSearchDocs: 'folderSearchDocs',
} as const;
/**
 * Used as an index in the same way, for the two `FolderDocs` fields.
 */
export type FolderDocType = (typeof FolderDocType)[keyof typeof FolderDocType];

export const FolderSubscriptionAction = {
  SUB_UPDATE_FOLDER_INFO_EVENT: 'subscription_update_folder_info',
  SUB_UPDATE_STARRED_FOLDER_EVENT: 'subscription_update_starred_folder',
  SUB_DELETE_FOLDER_EVENT: 'subscription_delete_folder',
} as const;
export type FolderSubscriptionAction = (typeof FolderSubscriptionAction)[keyof typeof FolderSubscriptionAction];

/** Owner types of a folder in lower case. The service sends them in upper case. */
export const IFolderType = {
  Organization: 'organization',
  OrganizationTeam: 'organization_team',
  Personal: 'personal',
} as const;
export type IFolderType = (typeof IFolderType)[keyof typeof IFolderType];

export const FolderPermission = {
  EDIT: 'EDIT',
  VIEW_INFO: 'VIEW_INFO',
  CREATE: 'CREATE',
  DELETE: 'DELETE',
  STAR: 'STAR',
  UPLOAD_DOCUMENT: 'UPLOAD_DOCUMENT',
  REMOVE_DOCUMENT: 'REMOVE_DOCUMENT',
} as const;
export type FolderPermission = (typeof FolderPermission)[keyof typeof FolderPermission];

/**
 * A team is `team` here but `organization_team` in `IFolderType`, so the two sets of values can't
 * be swapped.
 */
export const FolderOwnerType = {
  PERSONAL: 'personal',
  ORGANIZATION: 'organization',
  TEAM: 'team',
} as const;
export type FolderOwnerType = (typeof FolderOwnerType)[keyof typeof FolderOwnerType];

export const FolderRole = {
  MANAGER: 'MANAGER',
  MEMBER: 'MEMBER',
  OWNER: 'OWNER',
  SHARED: 'SHARED',
} as const;
export type FolderRole = (typeof FolderRole)[keyof typeof FolderRole];

/**
 * Leaves out `VIEW_INFO` and `STAR`, so looking up either in `FolderRolePermissions` gives false
 * for each role.
 */
const everythingInFolders: readonly FolderPermission[] = [
  FolderPermission.CREATE,
  FolderPermission.EDIT,
  FolderPermission.DELETE,
  FolderPermission.UPLOAD_DOCUMENT,
  FolderPermission.REMOVE_DOCUMENT,
];

/**
 * The `Record` type demands an entry for each role, so a new role won't compile until its
 * permissions are decided. A role without permissions gets an empty set, which lets callers use
 * `has` without a check for undefined.
 */
export const FolderRolePermissions: Record<FolderRole, ReadonlySet<FolderPermission>> = {
  MANAGER: new Set(everythingInFolders),
  OWNER: new Set(everythingInFolders),
  MEMBER: new Set([FolderPermission.UPLOAD_DOCUMENT]),
  SHARED: new Set(),
};
