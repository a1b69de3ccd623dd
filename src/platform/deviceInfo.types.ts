/** Device information for tracking and support. Unknown values are empty; no method throws. */
export interface DeviceInfo {
  getUserAgent(): Promise<string>;
  /** Stays the same until the app is uninstalled. */
  getUniqueId(): Promise<string>;
  /** In bytes; 0 if unknown. */
  getTotalMemory(): Promise<number>;
  /** Whether the operating system calls it a tablet. Layouts use `isTablet` from `platformInfo` instead. */
  isTabletDevice(): boolean;
  systemVersion: string;
  brand: string;
  model: string;
  appVersion: string;
  buildNumber: string;
}
