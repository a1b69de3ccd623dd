import { DEVELOPMENT_STORAGE_KEY, type ReadSecret } from './secrets.types';

/** A web page can't keep secrets, so these only contain the client IDs of the local stand-ins. */
const standIns: Partial<Record<string, string>> = {
  SENTRY_DSN: process.env.EXPO_PUBLIC_SENTRY_DSN,
  IOS_GOOGLE_CLIENT_ID: 'google-stand-in',
  ANDROID_GOOGLE_CLIENT_ID: 'google-stand-in',
  DROPBOX_APP_KEY: 'dropbox-stand-in',
  DROPBOX_APP_CLIENT_SECRET: 'dropbox-stand-in',
  STORAGE_KEY: DEVELOPMENT_STORAGE_KEY,
};

export const readSecret: ReadSecret = (name) => standIns[name] ?? '';
