/*
 * Gathers what the native app knows of its device into constants, settled when the module loads.
 */
import { DeviceType, deviceType } from 'expo-device';
import { Platform } from 'react-native';
import type { PlatformInfo } from './platformInfo.types';

const info: PlatformInfo = {
  isAndroid: Platform.OS === 'android',
  isIOS: Platform.OS === 'ios',
  isTablet: () => (Platform.OS === 'ios' ? Platform.isPad : deviceType === DeviceType.TABLET),
  isBrowser: false,
  androidVersionSdk: Platform.Version,
};

/**
 * `isTablet` works without its object, as it doesn't use `this`.
 */
export const { isAndroid, isIOS, isTablet, isBrowser, androidVersionSdk } = info;
