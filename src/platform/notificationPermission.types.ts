/** "blocked" means that only the system's settings can change it. */
export type NotificationPermission = 'unavailable' | 'denied' | 'limited' | 'granted' | 'blocked';

export interface NotificationPermissions {
  check(): Promise<NotificationPermission>;
  request(): Promise<NotificationPermission>;
  openSettings(): Promise<void>;
}
