import { LocalStorageService, StorageKey } from '@/state/localStorageService';

export interface Identity {
  userId?: string;
  userEmail?: string;
  userName?: string;
}

/**
 * Fills what isn't given from the last run, so that a restart is identified before the session is checked. Nobody is
 * named by halves: without all three there is no identity.
 */
export function readIdentity(given: Identity): Required<Identity> | undefined {
  const userId = given.userId ?? LocalStorageService.getString(StorageKey.tavixUserId);
  const userEmail = given.userEmail ?? LocalStorageService.getString(StorageKey.tavixUserEmail);
  const userName = given.userName ?? LocalStorageService.getString(StorageKey.tavixUserName);
  return userId && userEmail && userName ? { userId, userEmail, userName } : undefined;
}
