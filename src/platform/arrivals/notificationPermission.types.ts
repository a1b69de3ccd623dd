/** "blocked" means that the user can only change it in the system settings. */
export type NotificationPermission = 'unavailable' | 'denied' | 'limited' | 'granted' | 'blocked';

export interface NotificationPermissions {
  check(): Promise<NotificationPermission>;
  request(): Promise<NotificationPermission>;
  openSettings(): Promise<void>;
}
