import dayjs from 'dayjs';
import { FLUSH, getStoredState } from 'redux-persist';
import { keyValueStore } from '@/platform/keyValueStore';
import { reduxLocalStorage } from '../reduxLocalStorage';
import { AUTHENTICATION_PREFIX } from './authenticationSlice';
import type { AuthenticationState } from './authenticationState';

export type SavedSession = Partial<AuthenticationState>;

/**
 * Has what changed written at once. By itself that takes a moment, and many seconds in a tab that isn't looked at, while
 * other tabs go by what is saved.
 */
export const saveNow = () => ({ type: FLUSH, result: () => {} });

/** The session as it is saved now, which another tab may have changed. */
export const readSavedSession = async (): Promise<SavedSession> =>
  (await getStoredState({ key: AUTHENTICATION_PREFIX, storage: reduxLocalStorage })) ?? {};

export const onSavedSessionChange = (listener: () => void) =>
  keyValueStore.onExternalChange(`persist:${AUTHENTICATION_PREFIX}`, listener);

const renewalTime = ({ lastTimeGetNewRefreshToken }: SavedSession) => dayjs(lastTimeGetNewRefreshToken ?? 0);

/** Which of two tabs' sessions holds for both. */
export function compareSessions(own: SavedSession, saved: SavedSession): 'same' | 'own' | 'saved' {
  if ((own.refreshToken ?? '') === (saved.refreshToken ?? '')) return 'same';
  return renewalTime(saved).isAfter(renewalTime(own)) ? 'saved' : 'own';
}
