import {
  checkNotifications,
  type NotificationsResponse,
  openSettings,
  requestNotifications,
} from 'react-native-permissions';
import type { NotificationPermissions } from './notificationPermission.types';

/** Resolves to "unavailable" on errors, so that callers can go on without knowing the permission. */
async function statusOf(answer: Promise<NotificationsResponse>) {
  try {
    return (await answer).status;
  } catch {
    return 'unavailable';
  }
}

export const notificationPermission: NotificationPermissions = {
  check: () => statusOf(checkNotifications()),
  request: () => statusOf(requestNotifications(['alert', 'badge', 'sound'])),
  openSettings: () => openSettings('notifications'),
};
