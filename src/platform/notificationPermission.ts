import {
  checkNotifications,
  type NotificationsResponse,
  openSettings,
  requestNotifications,
} from 'react-native-permissions';
import type { NotificationPermissions } from './notificationPermission.types';

/** Whoever asks has other things to do, which a phone without an answer must not stop. */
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
