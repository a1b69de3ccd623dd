/*
 * Starts the Facebook SDK and passes on whether advertiser tracking is enabled, discarding that
 * call's result.
 */
import { Settings } from 'react-native-fbsdk-next';
import type { Advertising } from './telemetry.types';

export const advertising: Advertising = {
  initialize: () => Settings.initializeSDK(),
  setTracking: (isEnabled) => void Settings.setAdvertiserTrackingEnabled(isEnabled),
};
