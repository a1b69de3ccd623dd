/*
 * Reads the platform once at load, for phones and tablets; only the tablet question is a function.
 */
import { DeviceType, deviceType } from 'expo-device';
import { Platform } from 'react-native';
import type { PlatformFacts } from './platformFacts.types';

const facts: PlatformFacts = {
  isAndroid: Platform.OS === 'android',
  isIOS: Platform.OS === 'ios',
  // An unknown device type counts as no tablet.
  isTablet: () => (Platform.OS === 'ios' ? Platform.isPad : deviceType === DeviceType.TABLET),
  isBrowser: false,
  androidVersionSdk: Platform.Version,
};

export const { isAndroid, isIOS, isTablet, isBrowser, androidVersionSdk } = facts;
