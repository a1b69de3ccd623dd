import type { PlatformInfo } from './platformInfo.types';
import { readTabSetting } from './settings/loadedUrl';

const TABLET_SHORT_SIDE = 600;
const ANDROID_API_LEVEL = 34;
const IOS_VERSION = '17.0';

const platform = readTabSetting('platform') === 'ios' ? 'ios' : 'android';

// Determined once at page load, so that resizing the window doesn't change the kind of device.
const isTabletWindow = Math.min(window.innerWidth, window.innerHeight) >= TABLET_SHORT_SIDE;

const info: PlatformInfo = {
  isAndroid: platform === 'android',
  isIOS: platform === 'ios',
  isTablet: () => isTabletWindow,
  isBrowser: true,
  androidVersionSdk: platform === 'ios' ? IOS_VERSION : ANDROID_API_LEVEL,
};

export const { isAndroid, isIOS, isTablet, isBrowser, androidVersionSdk } = info;
