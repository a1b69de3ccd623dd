/*
 * Collects the paths, URLs and OAuth scopes that requests are built from. Entries that start with
 * a slash need the base URL of the client or request, while the Dropbox ones already carry their
 * host from the configuration.
 */
import { cloudHosts } from '@/platform/settings/configuration';

/**
 * Google's scopes are identifiers that look like URLs. They must match Google's spelling exactly,
 * so this host doesn't follow the configured ones.
 */
const GOOGLE_SCOPES = 'https://www.googleapis.com';

/**
 * `as const` makes the entries read-only for the compiler and keeps each fixed path as a literal
 * type.
 */
export const apiEndpoint = {
  authentication: { getRefreshToken: '/auth/get-refresh-token' },
  feedback: { uploadMobileFeedbackFiles: '/user/uploadMobileFeedbackFiles' },
  document: {
    upload: '/document/upload',
    uploadThumbnail: '/document/upload-thumbnail',
    syncFileS3V2: '/document/v2/sync-file-s3',
  },
  dropbox: {
    downloadFile: `${cloudHosts.dropboxContent}/2/files/download`,
    getThumbnail: `${cloudHosts.dropboxContent}/2/files/get_thumbnail`,
    getThumbnailV2: `${cloudHosts.dropboxContent}/2/files/get_thumbnail_v2`,
    uploadFile: `${cloudHosts.dropboxContent}/2/files/upload`,
    getCurrentAccount: `${cloudHosts.dropboxApi}/2/users/get_current_account`,
    authorizationEndpoint: `${cloudHosts.dropboxWeb}/oauth2/authorize?token_access_type=offline`,
    tokenEndpoint: `${cloudHosts.dropboxWeb}/oauth2/token`,
  },
  google: {
    driveScopes: [`${GOOGLE_SCOPES}/auth/drive`],
    contactScopes: [`${GOOGLE_SCOPES}/auth/contacts.other.readonly`],
  },
  /** These belong to the account service: set its URL as the request's base URL. */
  ory: { createTemporaryAccess: '/auth/create-temporary-access-url' },
  user: {
    uploadAvatar: '/user/upload-avatar-mobile',
    changeName: '/user/change-name-mobile',
    removeAvatar: '/user/remove-avatar-mobile',
  },
} as const;
