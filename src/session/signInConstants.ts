/*
 * Derives the return addresses of the sign-in page and turns a sign-in flow or service name into
 * the value sent to analytics: 'google' becomes 'Google', 'email_password' becomes
 * 'UsernamePassword', and an empty name stays empty.
 */
import { BLOCKED_MAIL_DOMAINS, PublicKey } from '@/platform/settings/configuration';
import { authBrowser } from '@/platform/signIn/authBrowser';
import { FlowSource } from '@/services/tracking/trackingConstants';
import { Flow } from '@/state/authentication/authenticationEnums';

/**
 * Computed once when the module loads, so the configuration must be readable by then.
 */
export const REDIRECT_URL = { Ory: authBrowser.returnUrls(PublicKey().URI_PREFIX_APP_AUTH) };

export const USER_SERVICE_TYPE = {
  GOOGLE: 'GOOGLE',
  DROPBOX: 'DROPBOX',
  APPLE: 'APPLE',
  EMAIL_PASSWORD: 'EMAIL_PASSWORD',
} as const;

export const INVITATION_TO_TAVIX_TYPE = { TEAM: 'TEAM', ORGANIZATION: 'ORGANIZATION' } as const;

/** Email domains, in lower case, whose users can only use the web version. */
export const DOMAIN_BLOCKED: readonly string[] = BLOCKED_MAIL_DOMAINS;

const TRACKED_FLOW: Record<string, string> = {
  [Flow.Direct]: FlowSource.DIRECT,
  [Flow.Google]: FlowSource.OPEN_GOOGLE,
  [Flow.ShareExtension]: FlowSource.OPEN_WITH_TAVIX,
  [Flow.TemplateLink]: FlowSource.TEMPLATES_LIBRARY,
};

/**
 * A flow missing from the table counts as direct, so tracking still gets a source.
 */
export const getFlowUserSignIn = (flow: string) => TRACKED_FLOW[flow] ?? FlowSource.DIRECT;

/** Returns the sign-in method's name for analytics. `loginService` is in lower case. */
export const getLoginService = (loginService = '') =>
  loginService === USER_SERVICE_TYPE.EMAIL_PASSWORD.toLowerCase()
    ? 'UsernamePassword'
    : loginService.charAt(0).toUpperCase() + loginService.slice(1);
