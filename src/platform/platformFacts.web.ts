import type { PlatformFacts } from './platformFacts.types';

const TABLET_SHORT_SIDE = 600;
const PLATFORM_KEY = 'tavix:platform';
const ANDROID_API_LEVEL = 34;
const IOS_VERSION = '17.0';

/** Written as ?platform=ios once and kept for the tab, so that the iOS roads survive reloads. */
function readPlatform() {
  const asked = new URLSearchParams(window.location.search).get('platform');
  if (asked) {
    window.sessionStorage.setItem(PLATFORM_KEY, asked);
  }
  return window.sessionStorage.getItem(PLATFORM_KEY) === 'ios' ? 'ios' : 'android';
}

const platform = readPlatform();

// Settled at load: a window that is resized later stays the device it was.
const isTabletWindow = Math.min(window.innerWidth, window.innerHeight) >= TABLET_SHORT_SIDE;

const facts: PlatformFacts = {
  isAndroid: platform === 'android',
  isIOS: platform === 'ios',
  isTablet: () => isTabletWindow,
  isBrowser: true,
  androidVersionSdk: platform === 'ios' ? IOS_VERSION : ANDROID_API_LEVEL,
};

export const { isAndroid, isIOS, isTablet, isBrowser, androidVersionSdk } = facts;
