/*
 * Answers permission questions through the browser's Notification API in the phones' terms, or
 * with "unavailable" where that API doesn't exist.
 */
import type { NotificationPermission, NotificationPermissions } from './notificationPermission.types';

/**
 * A `default` permission can still be requested, like `denied` on phones; after a refusal the page
 * can't ask again, hence `blocked`.
 */
const asOnPhones = { default: 'denied', granted: 'granted', denied: 'blocked' } as const;

const isOffered = () => 'Notification' in window;

export const notificationPermission: NotificationPermissions = {
  check: async (): Promise<NotificationPermission> =>
    isOffered() ? asOnPhones[Notification.permission] : 'unavailable',
  request: async (): Promise<NotificationPermission> =>
    isOffered() ? asOnPhones[await Notification.requestPermission()] : 'unavailable',
  // Web pages can't open the browser's settings.
  openSettings: async () => {},
};
