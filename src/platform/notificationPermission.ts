import { checkNotifications, openSettings, requestNotifications } from 'react-native-permissions';
import type { NotificationPermissions } from './notificationPermission.types';

export const notificationPermission: NotificationPermissions = {
  check: async () => (await checkNotifications()).status,
  request: async () => (await requestNotifications(['alert', 'badge', 'sound'])).status,
  openSettings: () => openSettings('notifications'),
};
