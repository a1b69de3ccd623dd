import { deviceInfo } from '@/platform/deviceInfo';
import { APP_SLUG, isProduction, UNRECORDED_MAIL_DOMAINS } from '@/platform/settings/configuration';
import { maskSecrets } from '@/platform/telemetry/maskSecrets';
import { telemetry } from '@/platform/telemetry/telemetry';
import type { ReplaySanitizers } from '@/platform/telemetry/telemetry.types';
import { setNewXmb } from '@/state/authentication/authenticationSlice';
import { LocalStorageService, StorageKey } from '@/state/localStorageService';
import { type Identity, readIdentity } from '../errors/reportedIdentity';

/** Secret fields of sign-in actions, masked in addition to tokens. */
const CREDENTIALS = ['code', 'credentialId'];

/** Masks secrets in a recorded action, even if the whole payload is one. */
export function blankCredentials(action: unknown) {
  const { type, payload } = action as { type: string; payload?: unknown };
  return { type, payload: setNewXmb.type === type ? '' : maskSecrets(payload, CREDENTIALS) };
}

export const isBlockedEmail = (email?: string) =>
  isProduction && Boolean(email) && UNRECORDED_MAIL_DOMAINS.includes((email as string).split('@')[1] ?? '');

/** Session replay, to reproduce bugs that testers find. Off in production. */
const replay = isProduction ? undefined : telemetry.sessionReplay;

export const LogRocketService = {
  init() {
    if (!isBlockedEmail(LocalStorageService.getString(StorageKey.tavixUserEmail))) replay?.init(APP_SLUG);
  },

  async identify(given: Identity) {
    if (!replay) return;
    const identity = readIdentity(given);
    replay.identify(
      identity
        ? { id: identity.userId, name: identity.userName, email: identity.userEmail }
        : { id: await deviceInfo.getUniqueId() },
    );
  },

  tagPage: (screenName: string) => replay?.tagPage(screenName),

  track: ({ eventName, attributes }: { eventName: string; attributes: Record<string, unknown> }) =>
    replay?.track(eventName, attributes),

  getSessionURL: () => replay?.getSessionURL(),

  reduxMiddleware: (sanitizers: ReplaySanitizers) => replay?.createMiddleware(sanitizers),
};
