export type SecretName =
  | 'SENTRY_DSN'
  | 'IOS_GOOGLE_APP_CLIENT_ID'
  | 'IOS_GOOGLE_CLIENT_ID'
  | 'ANDROID_GOOGLE_CLIENT_ID'
  | 'DROPBOX_APP_KEY'
  | 'DROPBOX_APP_CLIENT_SECRET'
  | 'PINPOINT_REGION'
  | 'IDENTITY_POOL_ID'
  | 'PINPOINT_APP_ID'
  | 'BRAZE_ANDROID_KEY'
  | 'BRAZE_IOS_KEY'
  | 'BRAZE_ENDPOINT'
  | 'STORAGE_KEY';

export type ReadSecret = (name: SecretName) => string;

/** Encryption key of the key-value store in builds without a key of their own. The store expects 25 characters. */
export const DEVELOPMENT_STORAGE_KEY = 'tavix-development-storage';
