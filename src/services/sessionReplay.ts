import type { Middleware } from '@reduxjs/toolkit';
import { APP_SLUG, isProduction, UNRECORDED_MAIL_DOMAINS } from '@/platform/configuration';
import { deviceInfo } from '@/platform/deviceInfo';
import { record } from '@/platform/recorder';
import { LocalStorageService, StorageKey } from '@/state/localStorageService';
import { type Identity, readIdentity } from './reportedIdentity';

interface Sanitizers {
  stateSanitizer(state: unknown): unknown;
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
      const { type, payload } = actionSanitizer(action) as { type: string; payload?: unknown };
      this.tell('action', { type, payload: shorten(payload), state: shorten(stateSanitizer(store.getState())) });
      return result;
    };
  }
}

export const LogRocketService = new RNLogRocketService();
