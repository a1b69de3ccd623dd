import type { Middleware } from '@reduxjs/toolkit';
import { APP_SLUG, isProduction, UNRECORDED_MAIL_DOMAINS } from '@/platform/configuration';
import { deviceInfo } from '@/platform/deviceInfo';
import { record } from '@/platform/recorder';
import { withoutSecrets } from '@/platform/withoutSecrets';
import { setNewXmb } from '@/state/authentication/authenticationSlice';
import { LocalStorageService, StorageKey } from '@/state/localStorageService';
import type { RootState } from '@/state/rootReducer';
import { type Identity, readIdentity } from './reportedIdentity';

interface Sanitizers {
  stateSanitizer(state: RootState): unknown;
  actionSanitizer(action: unknown): unknown;
}

const LONGEST_LIST = 5;
const DEEPEST = 3;

/** Enough to follow what happened; whole document lists would drown it. */
function shorten(value: unknown, depth = 0): unknown {
  if (typeof value !== 'object' || value === null) {
    return value;
  }
  if (depth === DEEPEST) {
    return Array.isArray(value) ? `${value.length} entries` : '…';
  }
  if (Array.isArray(value)) {
    return value.length > LONGEST_LIST ? `${value.length} entries` : value.map((entry) => shorten(entry, depth + 1));
  }
  return Object.fromEntries(Object.entries(value).map(([name, entry]) => [name, shorten(entry, depth + 1)]));
}

/** What a sign-in hands over beside tokens, and would open the session to whoever reads it. */
const CREDENTIALS = ['code', 'credentialId'];

/** For the recorded actions: every credential blanked, also where it is the whole payload. */
export function blankCredentials(action: unknown) {
  const { type, payload } = action as { type: string; payload?: unknown };
  return { type, payload: setNewXmb.type === type ? '' : withoutSecrets(payload, CREDENTIALS) };
}

export const isBlockedEmail = (email?: string) =>
  isProduction && Boolean(email) && UNRECORDED_MAIL_DOMAINS.includes((email as string).split('@')[1] ?? '');

/** Records what testers did, so that a fault can be seen again. Production builds record nothing. */
class RNLogRocketService {
  private tell(name: string, attributes: unknown) {
    if (!isProduction) {
      record('logrocket', name, attributes);
    }
  }

  init() {
    if (!isBlockedEmail(LocalStorageService.getString(StorageKey.tavixUserEmail))) {
      this.tell('init', { application: APP_SLUG });
    }
  }

  async identify(given: Identity) {
    if (isProduction) {
      return;
    }
    const identity = readIdentity(given);
    if (identity) {
      this.tell('identify', { id: identity.userId, name: identity.userName, email: identity.userEmail });
    } else {
      this.tell('identify', { id: await deviceInfo.getUniqueId() });
    }
  }

  tagPage(screenName: string) {
    this.tell('page', { screenName });
  }

  track({ eventName, attributes }: { eventName: string; attributes: object }) {
    this.tell(eventName, attributes);
  }

  /** The recorder keeps no address that would lead to one session. */
  getSessionURL(): string | undefined {
    return undefined;
  }

  reduxMiddleware({ stateSanitizer, actionSanitizer }: Sanitizers): Middleware | undefined {
    if (isProduction) {
      return undefined;
    }
    return (store) => (next) => (action) => {
      const result = next(action);
      const { type, payload } = action as { type: string; payload?: unknown };
      // Shortened first: long lists needn't be searched for credentials.
      const told = actionSanitizer({ type, payload: shorten(payload) }) as object;
      this.tell('action', { ...told, state: stateSanitizer(store.getState()) });
      return result;
    };
  }
}

export const LogRocketService = new RNLogRocketService();
