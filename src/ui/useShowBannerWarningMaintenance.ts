/*
 * Combines two store values: the warning must be announced, and the current screen must be in a
 * fixed list.
 */
import { getCurrentScreenState, getShowWarningBanner } from '@/state/app/appSelectors';
import { RouteName } from '@/state/navigation/routeName';
import { useAppSelector } from '@/state/storeHooks';

/**
 * Typed as plain strings, so `includes` accepts screen names outside the list.
 */
const screensWithBanner: string[] = [RouteName.DOCUMENT, RouteName.SETTINGS_TAB, RouteName.VIEWER];

/** Returns true if the current screen shows the maintenance warning. */
export function useShowBannerWarningMaintenance() {
  const isAnnounced = useAppSelector(getShowWarningBanner);
  const screen = useAppSelector(getCurrentScreenState);
  return isAnnounced && screensWithBanner.includes(screen);
}
