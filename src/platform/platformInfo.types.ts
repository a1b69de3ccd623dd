export interface PlatformInfo {
  isAndroid: boolean;
  isIOS: boolean;
  isTablet(): boolean;
  isBrowser: boolean;
  /** The API level on Android, the system's version text on iOS. */
  androidVersionSdk: number | string;
}
