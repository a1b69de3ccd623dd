/*
 * Derives the app's addresses and identifiers from the build settings once, when the module loads.
 * Nearly everything hangs on `serviceUrl`: the cloud hosts and the identity provider fall back to
 * paths below it, and `publicConfig` is then put together from all three. The order of the
 * constants therefore matters. Other modules read the result through `PublicKey` and the exported
 * constants, while secrets are looked up on each call of `SecureKey`.
 */
import { isBrowser } from '../platformInfo';
import { buildSettings, splitList } from './buildSettings';
import { readSecret } from './secrets';
import type { SecretName } from './secrets.types';

export interface PublicConfig {
  ENV: string;
  GRAPHQL_URL: string;
  WS_GRAPHQL_URL: string;
  API_BASE_URL: string;
  TAVIX_AUTH_API_URL: string;
  SOCKET_URL: string;
  APP_BASE_URL: string;
  TAVIX_S3_RESOURCES_URL: string;
  TAVIX_S3_ATTACHMENTS_URL: string;
  GOOGLE_DRIVE_URL: string;
  DROPBOX_URL: string;
  DROPBOX_REDIRECT_URI: string;
  KRATOS_ISSUER_URL: string;
  KRATOS_CLIENT_ID: string;
  AUTHORIZATION_END_POINT: string;
  TOKEN_END_POINT: string;
  URI_PREFIX_APP_AUTH: string;
  APP_GROUP: string;
}

const LOCAL_SERVICE = 'http://localhost:8300';

export const serviceUrl = (buildSettings.SERVICE || (isBrowser ? window.location.origin : LOCAL_SERVICE)).replace(
  /\/+$/,
  '',
);

/**
 * An explicit setting wins on every platform and is used as it is, so it must not end in a slash:
 * '/drive/v3' or '/2' is appended to some of these hosts.
 */
const cloudHost = (setting: string | undefined, real: string, standIn: string) =>
  setting || (isBrowser ? `${serviceUrl}${standIn}` : real);

export const cloudHosts = {
  google: cloudHost(buildSettings.GOOGLE_API_HOST, 'https://www.googleapis.com', '/google'),
  dropboxApi: cloudHost(buildSettings.DROPBOX_API_HOST, 'https://api.dropboxapi.com', '/dropbox'),
  dropboxContent: cloudHost(buildSettings.DROPBOX_CONTENT_HOST, 'https://content.dropboxapi.com', '/dropbox'),
  dropboxWeb: cloudHost(buildSettings.DROPBOX_WEB_HOST, 'https://www.dropbox.com', '/dropbox'),
};

/**
 * Also the base of the default authorization and token endpoints, so setting the issuer alone
 * moves all three.
 */
const identityProvider = buildSettings.KRATOS_ISSUER_URL || `${serviceUrl}/identity`;

const publicConfig: PublicConfig = {
  ENV: buildSettings.ENV || 'development',
  GRAPHQL_URL: buildSettings.GRAPHQL_URL || `${serviceUrl}/graphql`,
  WS_GRAPHQL_URL: buildSettings.WS_GRAPHQL_URL || `${serviceUrl.replace(/^http/, 'ws')}/graphql`,
  API_BASE_URL: buildSettings.API_BASE_URL || serviceUrl,
  TAVIX_AUTH_API_URL: buildSettings.TAVIX_AUTH_API_URL || serviceUrl,
  SOCKET_URL: buildSettings.SOCKET_URL || serviceUrl,
  // Paths are appended directly, as in `${APP_BASE_URL}viewer/…`.
  APP_BASE_URL: (buildSettings.APP_BASE_URL || serviceUrl).replace(/\/*$/, '/'),
  TAVIX_S3_RESOURCES_URL: buildSettings.TAVIX_S3_RESOURCES_URL || `${serviceUrl}/storage/resources`,
  TAVIX_S3_ATTACHMENTS_URL: buildSettings.TAVIX_S3_ATTACHMENTS_URL || `${serviceUrl}/storage/attachments`,
  GOOGLE_DRIVE_URL: `${cloudHosts.google}/drive/v3`,
  DROPBOX_URL: `${cloudHosts.dropboxApi}/2`,
  DROPBOX_REDIRECT_URI: buildSettings.DROPBOX_REDIRECT_URI || 'tavix://dropbox',
  KRATOS_ISSUER_URL: identityProvider,
  KRATOS_CLIENT_ID: buildSettings.KRATOS_CLIENT_ID || 'tavix-mobile',
  AUTHORIZATION_END_POINT: buildSettings.AUTHORIZATION_END_POINT || `${identityProvider}/authorize`,
  TOKEN_END_POINT: buildSettings.TOKEN_END_POINT || `${identityProvider}/token`,
  URI_PREFIX_APP_AUTH: buildSettings.URI_PREFIX_APP_AUTH || 'tavix',
  APP_GROUP: buildSettings.APP_GROUP || 'group.com.tavix.mobile',
};

export const PublicKey = () => publicConfig;

export const SecureKey = (name: SecretName) => readSecret(name);

/**
 * Compared exactly, so 'Production' would count as neither production nor staging.
 */
export const isProduction = publicConfig.ENV === 'production';
export const isStaging = publicConfig.ENV === 'staging';

/**
 * Any environment other than production and staging gets the earliest date.
 */
function newSignUpRuleStart() {
  if (isProduction) return '2022-10-19';
  return isStaging ? '2022-09-20' : '2022-07-10';
}

/** Accounts created after this date follow the new sign-up rule. */
export const ENABLE_NEW_AUTHEN_DATE = newSignUpRuleStart();

/** Name of the error that is thrown for an image whose MIME type has no known extension. */
export const ERROR_MIMETYPE_UNAVAILABLE = 'mimeTypeUnavailable';

export const TELEMETRY_URL = buildSettings.TELEMETRY_URL || `${serviceUrl}/telemetry`;
export const APP_SLUG = buildSettings.APP_SLUG || 'tavix/mobile';
export const UNRECORDED_MAIL_DOMAINS = splitList(buildSettings.UNRECORDED_MAIL_DOMAINS);
export const CLIENT_WORD = buildSettings.CLIENT_WORD || 'tavix-mobile';
/**
 * The default is applied before splitting, so an empty setting still blocks the default domain,
 * whereas an empty `UNRECORDED_MAIL_DOMAINS` gives an empty list.
 */
export const BLOCKED_MAIL_DOMAINS = splitList(buildSettings.BLOCKED_MAIL_DOMAINS || 'brindlemoss.example');
