import { APP_SLUG, isProduction, UNRECORDED_MAIL_DOMAINS } from '@/platform/configuration';
import { deviceInfo } from '@/platform/deviceInfo';
import { maskSecrets } from '@/platform/maskSecrets';
import { telemetry } from '@/platform/telemetry/telemetry';
import type { ReplaySanitizers } from '@/platform/telemetry/telemetry.types';
import { setNewXmb } from '@/state/authentication/authenticationSlice';
import { LocalStorageService, StorageKey } from '@/state/localStorageService';
import { type Identity, readIdentity } from './reportedIdentity';

/** What a sign-in hands over beside tokens, and would open the session to whoever reads it. */
const CREDENTIALS = ['code', 'credentialId'];

/** For the recorded actions: every credential blanked, also where it is the whole payload. */
export function blankCredentials(action: unknown) {
  const { type, payload } = action as { type: string; payload?: unknown };
  return { type, payload: setNewXmb.type === type ? '' : maskSecrets(payload, CREDENTIALS) };
}

export const isBlockedEmail = (email?: string) =>
  isProduction && Boolean(email) && UNRECORDED_MAIL_DOMAINS.includes((email as string).split('@')[1] ?? '');

/** Records what testers did, so that a fault can be seen again. Production builds record nothing. */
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
