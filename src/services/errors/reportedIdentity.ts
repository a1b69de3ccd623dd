import { LocalStorageService, StorageKey } from '@/state/localStorageService';

export interface Identity {
  userId?: string;
  userEmail?: string;
  userName?: string;
}

/**
 * Returns the user for error reports. Missing fields come from the previous app session, so that the user is known
 * before the session is checked. Returns undefined if any of the three is unknown.
 */
export function readIdentity(given: Identity): Required<Identity> | undefined {
  const userId = given.userId ?? LocalStorageService.getString(StorageKey.tavixUserId);
  const userEmail = given.userEmail ?? LocalStorageService.getString(StorageKey.tavixUserEmail);
  const userName = given.userName ?? LocalStorageService.getString(StorageKey.tavixUserName);
  return userId && userEmail && userName ? { userId, userEmail, userName } : undefined;
}
