import { notificationPermission } from '@/platform/notificationPermission';

export const checkNotificationsPermission = () => notificationPermission.check();
