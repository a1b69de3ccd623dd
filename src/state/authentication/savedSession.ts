import dayjs from 'dayjs';
import { FLUSH, getStoredState } from 'redux-persist';
import { keyValueStore } from '@/platform/storage/keyValueStore';
import { reduxLocalStorage } from '../reduxLocalStorage';
import { AUTHENTICATION_PREFIX } from './authenticationSlice';
import type { AuthenticationState } from './authenticationState';

export type SavedSession = Partial<AuthenticationState>;

/**
 * Makes redux-persist save changes immediately. It normally batches them, which can take many seconds in a background
 * tab, while other tabs rely on the saved session.
 */
export const saveNow = () => ({ type: FLUSH, result: () => {} });

/** Reads the saved session, which another browser tab may have changed. */
export const readSavedSession = async (): Promise<SavedSession> =>
  (await getStoredState({ key: AUTHENTICATION_PREFIX, storage: reduxLocalStorage })) ?? {};

export const onSavedSessionChange = (listener: () => void) =>
  keyValueStore.onExternalChange(`persist:${AUTHENTICATION_PREFIX}`, listener);

const renewalTime = ({ lastTimeGetNewRefreshToken }: SavedSession) => dayjs(lastTimeGetNewRefreshToken ?? 0);

/** Decides whether this tab's session or the saved one is newer and applies to both tabs. */
export function compareSessions(own: SavedSession, saved: SavedSession): 'same' | 'own' | 'saved' {
  if ((own.refreshToken ?? '') === (saved.refreshToken ?? '')) return 'same';
  return renewalTime(saved).isAfter(renewalTime(own)) ? 'saved' : 'own';
}
