/** Names of Socket.IO events. Those of a single document are followed by a hyphen and the document ID. */
export const SocketEvent = {
  FORCE_LOGOUT_SOCKET: 'forceLogout',
  USER_LOGOUT: 'userLogout',
  RESET_PASSWORD_SOCKET: 'resetPassword',
  ADD_USER_TO_ROOM: 'addUserToRoom',
  JOIN_ROOM: 'joinRoom',
  USER_LOGIN: 'userLogin',
  ANNOTATION_CHANGED: 'annotationChanged',
  UPDATE_TEXT_CONTENT: 'updatedTextContent',
  UPDATE_DOCUMENT: 'updateDocument',
  UPDATE_FOLDER_DOCS: 'updateFolderDocs',
  CONNECTION: 'connection',
  CHANGE_SHARE_SETTING: 'changeShareSetting',
  UPDATE_PERMISSION: 'updatePermission',
  REMOVE_DOCUMENT: 'removeDocument',
  REMOVE_FROM_SHARE_LIST: 'removeFromShareList',
  REMOVE_ORG_MEMBER: 'removeOrgMember',
  CHANGE_TEAM_ROLE: 'changeTeamRole',
  MERGED_DOCUMENT: 'mergedDocument',
  REMOVE_TEAMMEMBER: 'removeTeamMember',
  DELETE_COMMENT_NOTI: 'deleteCommentNoti',
  SHARE_PERMISSION: 'sharePermission',
  DE_ACTIVE_USER_ACCOUNT: 'deactivateAccount',
  ADD_NEW_SIGNATURE: 'addNewSignature',
  DELETE_TEAM: 'deleteTeam',
  UPDATE_TEAM: 'updateTeam',
  SEND_MANIPULATION_CHANGED: 'sendManipulationChanged',
  MANIPULATION_CHANGE: 'manipulationChanged',
  GET_ANNOTATIONS: 'getAnnotations',
  FINISH_GETTING_ANNOTATIONS: 'finishGettingAnnotations',
  START_MERGING_DOCUMENT: 'startMergingDocument',
  STATUS_SYNC_FILE_TO_S3: 'statusSyncFileToS3',
  SEND_EMAIL_COMMENT_DOC: 'sendEmailCommentDoc',
  SEND_EMAIL_REPLY_COMMENT: 'sendEmailReplyComment',
  SEND_MENTION_EMAIL: 'sendMentionEmail',
  ENABLE_GOOGLE_SIGN_IN_SUCCESS: 'enableGoogleSignInSuccess',
  TOGGLE_AUTO_SYNC: 'toggleAutoSync',
  GOOGLE_AUTO_SYNC_STATUS: 'googleSync',
  JOIN_TO_ORG_ROOM: 'joinToOrgRoom',
  REQUEST_AUTO_SYNC: 'requestAutoSync',
  RESPONSE_AUTO_SYNC: 'responseAutoSync',
} as const;

/** Types of team events. */
export const SOCKET_TYPE = {
  REMOVE_MEMBER: 'REMOVE_MEMBER',
  LEAVE_TEAM: 'LEAVE_TEAM',
  DELETE_TEAM: 'DELETE_TEAM',
} as const;

/** Types of "googleSync" events. */
export const TypeAutoSync = {
  CHECK_SYNC_PERMISSION: 'checkSyncPermission',
  UPDATE_ENABLE_GOOGLE_SYNC: 'updateEnableGoogleSync',
} as const;

/**
 * The value is spelt like its key, unlike the event names in SocketEvent: ANNOTATION_CHANGED there
 * is 'annotationChanged', so comparing one with the other is never true. With `as const` the type
 * stays the literal 'ANNOTATION_CHANGE' instead of widening to string, which lets the compiler
 * reject a comparison with a misspelt literal.
 */
export const AUTO_SYNC_CHANGE_TYPE = { ANNOTATION_CHANGE: 'ANNOTATION_CHANGE' } as const;
