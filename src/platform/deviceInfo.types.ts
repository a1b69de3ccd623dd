/** Facts for tracking and support. Unknown ones are empty, and none of them fails. */
export interface DeviceInfo {
  getUserAgent(): Promise<string>;
  /** The same for as long as the app stays installed. */
  getUniqueId(): Promise<string>;
  /** Bytes; 0 when unknown. */
  getTotalMemory(): Promise<number>;
  /** The device class as the system names it; the layout's own test is `isTablet` of the platform facts. */
  isTabletDevice(): boolean;
  systemVersion: string;
  brand: string;
  model: string;
  appVersion: string;
  buildNumber: string;
}
