/**
 * Holds the constants that describe notifications: tabs, ways of merging loaded lists, counter
 * changes and numeric event codes. The string sets pair a constant object with a type of the same
 * name, so one import serves as both value and union type. The numeric enums use separate ranges,
 * from 0 for documents to 300 for folders, so a code belongs to one enum only.
 */
export const NotificationTabFilterTypes = {
  General: 'GENERAL',
  Invites: 'INVITES',
  Request: 'REQUESTS',
} as const;
/**
 * The values also decide which state fields a tab uses: the slice turns 'REQUESTS' into
 * `requestsNotifications`. Changing a value without those fields breaks the lookup.
 */
export type NotificationTabFilterTypes = (typeof NotificationTabFilterTypes)[keyof typeof NotificationTabFilterTypes];

/** How loaded notifications are added to a tab's list. */
export const NotificationFetchType = {
  FetchMore: 'fetchMore',
  ReFetch: 'refetch',
  AddToTop: 'addToTop',
} as const;
export type NotificationFetchType = (typeof NotificationFetchType)[keyof typeof NotificationFetchType];

export const NotificationType = {
  Document: 'DocumentNotification',
  Comment: 'CommentNotification',
  Organization: 'OrganizationNotification',
  Folder: 'FolderNotification',
  Team: 'TeamNotification',
} as const;
export type NotificationType = (typeof NotificationType)[keyof typeof NotificationType];

/** Changes of a tab's unread counter. */
export const IStateNotificationStatus = {
  Increase: 'Increase',
  Decrease: 'Decrease',
  Reset: 'Reset',
} as const;
export type IStateNotificationStatus = (typeof IStateNotificationStatus)[keyof typeof IStateNotificationStatus];

export const RejectInvitedJoinOrgTypes = {
  normal: 'NORMAL',
  forever: 'FOREVER',
} as const;
export type RejectInvitedJoinOrgTypes = (typeof RejectInvitedJoinOrgTypes)[keyof typeof RejectInvitedJoinOrgTypes];

export enum NotiDocument {
  /**
   * Zero is a valid code, so a check for a missing code must compare with undefined or null
   * instead of testing truthiness.
   */
  CREATE = 0,
  DELETE = 1,
  SHARE = 2,
  UPLOADED_IN_TEAM = 3,
  REQUEST_ACCESS = 4,
  ACCEPT_REQUEST_ACCESS = 5,
  UPLOAD_DOCUMENT_ORGANIZATION = 6,
  UPLOAD_DOCUMENT_ORGANIZATION_TEAM = 7,
  UPDATE_USER_PERMISSION = 8,
  UPDATE_ANNOT_OF_ANOTHER = 9,
  REMOVE_SHARED_USER = 10,
}

export enum NotiComment {
  CREATE = 50,
  DELETE = 51,
  MENTION = 52,
  REPLY = 53,
}

export enum NotiOrg {
  REQUEST_JOIN = 200,
  INVITE_JOIN = 201,
  TRANSFER_OWNER = 202,
  UPDATE_USER_ROLE = 203,
  LEAVE_ORG = 204,
  REMOVE_MEMBER = 205,
  ACCEPT_REQUEST_ACCESS_ORG = 206,
  REMOVE_DOCUMENT = 207,
  DELETE_MULTI_DOCUMENT = 208,
  DISABLED_AUTO_APPROVE = 209,
  AUTO_JOIN_ORGANIZATION = 210,
  DELETE_ORGANIZATION = 211,
  STOP_TRANSFER_ADMIN = 212,
  CONVERT_TO_MAIN_ORGANIZATION = 213,
  CONVERT_TO_CUSTOM_ORGANIZATION = 214,
  REMOVE_ASSOCIATE_DOMAIN = 217,
  FIRST_USER_MANUALLY_JOIN_ORG = 218,
  FIRST_MEMBER_INVITE_COLLABORATOR = 219,
  INVITE_JOIN_SAME_UNPOPULAR_DOMAIN = 220,
}

/**
 * Some names also occur in `NotiOrg` with other numbers: REMOVE_MEMBER is 205 there and 254 here.
 */
export enum NotiOrgTeam {
  ADD_MEMBER = 250,
  TRANSFER_OWNER = 251,
  LEAVE_ORG_TEAM = 252,
  REMOVE_MEMBER = 254,
  /**
   * The numbers are explicit, so the order of the lines doesn't matter.
   */
  DELETE_TEAM = 253,
  DELETE_MULTIPLE_DOCUMENTS = 255,
  DELETE_SINGLE_DOCUMENT = 256,
}

export enum NotiFolder {
  DELETE_FOLDER = 300,
  DELETE_TEAM_FOLDER = 301,
  CREATE_FOLDER = 302,
  CREATE_TEAM_FOLDER = 303,
}
