import { Settings } from 'react-native-fbsdk-next';
import type { Advertising } from './receivers.types';

export const advertising: Advertising = {
  initialize: () => Settings.initializeSDK(),
  setTracking: (isEnabled) => void Settings.setAdvertiserTrackingEnabled(isEnabled),
};
