/**
 * All settings of a build. Each variable name is written out, because the bundler replaces only literal `process.env`
 * references.
 *
 * Without any of them, the app uses one URL for all services: the page's own origin in the browser,
 * http://localhost:8300 on a phone. EXPO_PUBLIC_SERVICE changes that URL, the others change single services.
 */
export const buildSettings = {
  SERVICE: process.env.EXPO_PUBLIC_SERVICE,
  ENV: process.env.EXPO_PUBLIC_ENV,
  GRAPHQL_URL: process.env.EXPO_PUBLIC_GRAPHQL_URL,
  WS_GRAPHQL_URL: process.env.EXPO_PUBLIC_WS_GRAPHQL_URL,
  API_BASE_URL: process.env.EXPO_PUBLIC_API_BASE_URL,
  TAVIX_AUTH_API_URL: process.env.EXPO_PUBLIC_TAVIX_AUTH_API_URL,
  SOCKET_URL: process.env.EXPO_PUBLIC_SOCKET_URL,
  APP_BASE_URL: process.env.EXPO_PUBLIC_APP_BASE_URL,
  TAVIX_S3_RESOURCES_URL: process.env.EXPO_PUBLIC_TAVIX_S3_RESOURCES_URL,
  TAVIX_S3_ATTACHMENTS_URL: process.env.EXPO_PUBLIC_TAVIX_S3_ATTACHMENTS_URL,
  KRATOS_ISSUER_URL: process.env.EXPO_PUBLIC_KRATOS_ISSUER_URL,
  KRATOS_CLIENT_ID: process.env.EXPO_PUBLIC_KRATOS_CLIENT_ID,
  AUTHORIZATION_END_POINT: process.env.EXPO_PUBLIC_AUTHORIZATION_END_POINT,
  TOKEN_END_POINT: process.env.EXPO_PUBLIC_TOKEN_END_POINT,
  URI_PREFIX_APP_AUTH: process.env.EXPO_PUBLIC_URI_PREFIX_APP_AUTH,
  APP_GROUP: process.env.EXPO_PUBLIC_APP_GROUP,
  /** API hosts of the cloud drives. By default, phones use the real ones and the browser the local stand-ins. */
  GOOGLE_API_HOST: process.env.EXPO_PUBLIC_GOOGLE_API_HOST,
  DROPBOX_API_HOST: process.env.EXPO_PUBLIC_DROPBOX_API_HOST,
  DROPBOX_CONTENT_HOST: process.env.EXPO_PUBLIC_DROPBOX_CONTENT_HOST,
  DROPBOX_WEB_HOST: process.env.EXPO_PUBLIC_DROPBOX_WEB_HOST,
  DROPBOX_REDIRECT_URI: process.env.EXPO_PUBLIC_DROPBOX_REDIRECT_URI,
  /** Receives analytics, crash logs and session replay if no vendor is configured for them. */
  TELEMETRY_URL: process.env.EXPO_PUBLIC_TELEMETRY_URL,
  /** The session replay's application, and the email domains of users who are never recorded (comma-separated). */
  APP_SLUG: process.env.EXPO_PUBLIC_APP_SLUG,
  UNRECORDED_MAIL_DOMAINS: process.env.EXPO_PUBLIC_UNRECORDED_MAIL_DOMAINS,
  /** Hosts of links that the link service delivers (comma-separated). */
  LINK_SERVICE_HOSTS: process.env.EXPO_PUBLIC_LINK_SERVICE_HOSTS,
  /** Part of the `x-mb` value that identifies the kind of client. The service must be configured with the same word. */
  CLIENT_WORD: process.env.EXPO_PUBLIC_CLIENT_WORD,
  /** Email domains whose users may only use the web version (comma-separated). */
  BLOCKED_MAIL_DOMAINS: process.env.EXPO_PUBLIC_BLOCKED_MAIL_DOMAINS,
  /** Pages that the app opens in the browser. */
  APP_STORE: process.env.EXPO_PUBLIC_APP_STORE,
  CH_PLAY: process.env.EXPO_PUBLIC_CH_PLAY,
  CONTACT_SUPPORT: process.env.EXPO_PUBLIC_CONTACT_SUPPORT,
  DELETE_ACCOUNT: process.env.EXPO_PUBLIC_DELETE_ACCOUNT,
  DOMAIN_TAVIX: process.env.EXPO_PUBLIC_DOMAIN_TAVIX,
  GUIDE: process.env.EXPO_PUBLIC_GUIDE,
  HELP_CENTER: process.env.EXPO_PUBLIC_HELP_CENTER,
  TERMS_OF_USE: process.env.EXPO_PUBLIC_TERMS_OF_USE,
};

/** Splits a comma-separated setting. An empty entry, as after a last comma, would match every domain. */
export const splitList = (setting = ''): string[] => setting.split(/[\s,]+/).filter(Boolean);
