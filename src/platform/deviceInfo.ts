/*
 * Reads details of the device and the app through Expo's modules, and turns missing values into an
 * empty string or 0.
 */
import { getAndroidId, getIosIdForVendorAsync, nativeApplicationVersion, nativeBuildVersion } from 'expo-application';
import Constants from 'expo-constants';
import * as Device from 'expo-device';
import type { DeviceInfo } from './deviceInfo.types';
import { isAndroid, isTablet } from './platformInfo';

export const deviceInfo: DeviceInfo = {
  // A rejection becomes null first, so failing and having no user agent both end as an empty
  // string.
  getUserAgent: async () => (await Constants.getWebViewUserAgentAsync().catch(() => null)) ?? '',
  // iOS may have no vendor ID to give, which becomes an empty string.
  getUniqueId: async () => (isAndroid ? getAndroidId() : ((await getIosIdForVendorAsync()) ?? '')),
  getTotalMemory: async () => Device.totalMemory ?? 0,
  isTabletDevice: isTablet,
  systemVersion: Device.osVersion ?? '',
  brand: Device.brand ?? '',
  model: Device.modelName ?? '',
  appVersion: nativeApplicationVersion ?? '',
  buildNumber: nativeBuildVersion ?? '',
};
