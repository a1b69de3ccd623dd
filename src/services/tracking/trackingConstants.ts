/** Names of tracking events. Analytics depends on them, so inconsistent spellings must stay. */
export const TRACKING_EVENT = {
  RATING_PROMPT: 'ratingPrompt',
  ENABLE_RATING_PROMPT_ERROR: 'enableRatingPromptError',
  SEND_RATING_PROMPT_ERROR: 'sendRatingPromptError',
  SEND_HUBSPOT_FEED_BACK_ERROR: 'sendHubspotFeedbackError',
  SIGN_IN: 'sign_in',
  SIGN_IN_SUCCESS: 'sign_in_success',
  UPDATE_PERMISSION: 'update_permission',
  REMOVE_USER_FROM_DOCUMENT: 'remove_user_from_document',
  ADD_USERS_TO_DOCUMENT: 'add_user_to_document',
  BULK_UPDATE: 'bulk_update',
  ACCEPT_PERMISSION: 'accept_permission',
  REJECT_PERMISSION: 'reject_permission',
  CHANGE_SHARE_SETTINGS: 'change_share_settings',
  SEARCH_USER: 'search_user',
  OPEN_DOCUMENT: 'open_document',
  LOADING_DOCUMENT_ERROR: 'loading_document_error',
  UPLOAD_TO_TAVIX_STORE: 'upload_to_tavix_store',
  IMPORT_ANNOTATION_FIRST_TIME: 'import_annotation_first_time',
  IMPORT_SIGNATURE_FIRST_TIME: 'import_signature_first_time',
  PRESSING_BACK_EXIT_VIEWER: 'pressing_back_exit_viewer',
  RELOAD_DOCUMENT_SILENT: 'reload_document_silent',
  FINISH_ADD_NEW_IMAGE_STAMP_URL: 'finish_add_new_image_stamp_url',
  RELOAD_DOCUMENT_VIEW_EVENT_REDACTION: 'reload_document_view_event_redaction',
  USER_ALLOWED_PUSH_NOTI: 'userAllowedPushNoti',
  USER_CLICKED_ALLOW: 'userClickedAllow',
  USER_SHARED_DOCUMENT: 'userSharedDocument',
  PDF_OPEN: 'pdfOpen',
  INSTANT_SYNC_CLICK: 'instantSyncClick',
  UPLOAD_DOCUMENT: 'UploadDocument',
  TOGGLE_OFF_AUTO_SYNC: 'toggleOffAutoSync',
  SYNC_TO_DRIVE: 'syncToDrive',
  USER_REQUEST_ORGANIZATION_ACCESS: 'userRequestOrganizationAccess',
  USER_ACCEPT_ORGANIZATION_ACCESS: 'userAcceptOrganizationInvitation',
  USER_REJECT_ORGANIZATION_ACCESS: 'userRejectOrganizationInvitation',
  ORGANIZATION_APPROVE_USER_ACCESS_REQUEST: 'organizationApproveUserAccessRequest',
  ORGANIZATION_DECLINE_USER_ACCESS_REQUEST: 'organizationDeclineUserAccessRequest',
  REQUEST_DOCUMENT_PERMISSION: 'requestDocumentPermission',
  ACCEPT_DOCUMENT_PERMISSION: 'acceptDocumentPermission',
  REJECT_DOCUMENT_PERMISSION: 'rejectDocumentPermission',
  USER_SIGN_UP: 'userSignUp',
  USER_DELETE_ACCOUNT: 'userDeleteAccount',
  USER_SIGN_IN: 'userSignIn',
  USER_SIGN_OUT: 'userSignOut',
  DOCUMENT_INFO: 'documentInfo',
  COMMENT_CREATED: 'commentCreated',
  ANNOTATION_CREATED: 'annotationCreated',
  ANNOTATION_MODIFIED: 'annotationModified',
  ANNOTATION_DELETED: 'annotationDeleted',
  HIGHT_LIGHT_CREATED: 'highlightCreated',
  SIGNATURE_CREATED: 'signatureCreated',
  IMAGE_ADDED: 'imageAdded',
  DOCUMENT_ROTATED: 'documentRotated',
  DOCUMENT_MERGED: 'documentMerged',
  DOCUMENT_SPLIT_PAGES: 'documentSplitPages',
  DOCUMENT_PAGE_DELETED: 'documentPageDeleted',
  DOCUMENT_PAGE_MOVED: 'documentPageMoved',
  DOCUMENT_ADD_MERGE_PAGE_ALERT: 'bannerViewed',
  DELETE_DOCUMENT: 'DeleteDocument',
  CLICK: 'click',
  BOOKMARK: 'bookmark',
  DRIVE_STORAGE_CONNECT: 'driveStorageConnect',
  PDF_CORRUPTED: 'pdfCorrupted',
  CORRUPTED_PDF_RESTORED: 'corruptedPdfRestored',
  SCREEN_VIEW: 'screenView',
  APP_OPEN: 'appOpen',
  APP_OPEN_SHARE_EXTENSION: 'appOpenShareExtension',
  OWL_SHOW_TOAST: 'toastViewed',
  CONFIRM_LOW_MEM_WARNING: 'modalConfirmation',
  BANNER_VIEWED: 'bannerViewed',
  BANNER_CONFIRMATION: 'bannerConfirmation',
  BANNER_DISMISS: 'bannerDismiss',
} as const;

export const ELEMENT_NAME_CLICK = {
  COPY_LINK: 'copyLink',
  SHARE: 'share',
  SHARE_BY_LINK: 'shareByLink',
  SHARE_EXTENSION: 'shareExtension',
  SHARE_SETTINGS: 'sharingSettings',
  BULK_UPDATE_PERMISSIONS: 'bulkUpdatePermissions',
  BOOKMARK: 'Bookmark',
  ALLOW_NOTIFICATIONS: 'allowNotifications',
  MAYBE_LATER: 'denyNotifications',
  SIGN_IN: 'signIn',
  DISCARD_CHANGES: 'discardChanges',
  SEND_A_COPY: 'sendACopy',
} as const;

export const ELEMENT_PURPOSE_CLICK = {
  COPY_DOC_LINK_FROM_ACTION_SHEET_DOC_LIST: 'Copy document link from the action sheet on the document list',
  COPY_DOC_LINK_FROM_ACTION_SHEET_VIEWER: 'Copy document link from the action sheet on the Viewer',
  SHARE_DOC_FROM_ACTION_SHEET_VIEWER: 'Share document from the action sheet on the Viewer',
  SHARE_DOC_FROM_ACTION_SHEET_DOC_LIST: 'Share document from the action sheet on the document list',
  COPY_DOC_LINK_FROM_SHARE_BY_LINK_MODAL: 'Copy document link from the Share by link modal',
  COPY_DOC_LINK_FROM_SHARE_SETTINGS_MODAL: 'Copy document link from the Sharing Settings modal',
  CLICK_SHARE_BY_LINK_FROM_SHARE_SCREEN: 'Click Share by link from the Share screen',
  CLICK_OPEN_SHARING_SETTINGS_BOTTOM_SHEET_FROM_SHARE_SCREEN:
    'Click to open the Sharing Settings bottom sheet from the Share screen',
  OPEN_SHARING_SETTINGS_FROM_SHARE_SCREEN: 'Open Sharing Settings from the Share screen',
  SELECT_BULK_UPDATE_PERMISSION_FROM_SHARE_EXTENSION_SHEET: 'Select Bulk Update Permissions from Share Extension sheet',
  BOOKMARK: 'Bookmark a page in Viewer',
  PROMPT_USERS_TO_ENABLE_NOTIFICATIONS_AFTER_ONBOARDING: 'Prompt users to enable notifications after onboarding',
  DISMISS_NOTIFICATIONS_PROMPT_SCREEN_AFTER_THE_AUTHENTICATION_FLOW:
    'Dismiss notifications prompt screen after the authentication flow',
  ENABLE_NOTIFICATIONS_AFTER_REPLYING_A_COMMENT_COMMENTING: 'Enable notifications after replying a comment/commenting',
  DISMISS_NOTIFICATIONS_PROMPT_BOTTOM_SHEET_AFTER_REPLYING_A_COMMENT_COMMENTING:
    'Dismiss notifications prompt bottom sheet after replying a comment/commenting',
  ENABLE_NOTIFICATIONS_WHEN_ENTERING_NOTIFICATION_CENTER: 'Enable notifications when entering Notification Center',
  DISMISS_NOTIFICATIONS_BANNER_WHEN_ENTERING_NOTIFICATION_CENTER:
    'Dismiss notifications banner when entering Notification Center',
  ENABLE_NOTIFICATIONS_AFTER_REQUESTING_DOCUMENT_ACCESS: 'Enable notifications after requesting document access',
  DISMISS_NOTIFICATIONS_PROMPT_PAGE_AFTER_REQUESTING_DOCUMENT_ACCESS:
    'Dismiss notifications prompt page after requesting document access',
  CLICK_SIGN_IN: 'Prompt users to sign in from Viewer banner',
  CHANGE_NOT_SAVED: 'Prompt users to sign in from #ChangesNotSaved modal',
  SEND_A_DOCUMENT_COPY_FROM_VIEWER: 'Send a document copy from Viewer',
} as const;

export const TAG_NAME_CLICK = { BUTTON: 'BUTTON', ICON: 'ICON' } as const;

/** Where an uploaded file came from. */
export const SourceFile = {
  S3: 's3',
  DROPBOX: 'dropbox',
  DRIVE: 'google',
} as const;

/** Where an uploaded file went. */
export const Destination = {
  MY_DOC: 'myDocuments',
  PERSON: 'personal',
  TEAM: 'team',
  ZURAVA: 'zurava',
} as const;

/** Where merged pages came from. */
export const MergeOption = { CAMERA: 'camera', PHOTO: 'photoLibrary', FILE: 'deviceFileStorage' } as const;

export const AppOpenSource = {
  DEEP_LINK: 'deeplink',
  OPEN_WITH_TAVIX: 'open with tavix',
  TEMPLATES_LIBRARY: 'templates library',
  ALL: 'all',
  OPEN_GOOGLE: 'open google',
  EMAIL: 'email',
} as const;

/** How an uploaded file reached the app. */
export const FileSource = {
  FILE_PICKER: 'file picker',
  OPEN_WITH_TAVIX: 'open with tavix',
  OPEN_GOOGLE: 'open google',
  TEMPLATES_LIBRARY: 'templates library',
} as const;

/** How the user reached the app before signing in or opening a document. */
export const FlowSource = {
  OPEN_WITH_TAVIX: 'open with tavix',
  DIRECT: 'direct',
  DEEP_LINK: 'deeplink',
  OPEN_GOOGLE: 'open google',
  TEMPLATES_LIBRARY: 'templates library',
  EMAIL: 'email',
} as const;
