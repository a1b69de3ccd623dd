import { useSwitchLanguage } from '@/profile/useSwitchLanguage';
import { useFacebook } from '@/services/trackingEvent';
import { useCheckAppVersion } from './gates/useCheckAppVersion';
import { useRemoteConfig } from './gates/useRemoteConfig';
import { useSplashScreen } from './gates/useSplashScreen';
import { useNewRefreshToken } from './session/useNewRefreshToken';
import { useAppOpenEvent } from './useAppOpenEvent';

/** Each runs once for the life of the app, whoever is signed in. */

/** Outside the navigation container: these navigate only through NavigationService. */
export const appHooks: (() => void)[] = [
  useAppOpenEvent,
  useCheckAppVersion,
  useNewRefreshToken,
  useSplashScreen,
  useFacebook,
  useSwitchLanguage,
  useRemoteConfig,
];

/** Inside the navigation container. */
export const sessionHooks: (() => void)[] = [];
