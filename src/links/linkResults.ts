import { NavigationService } from '@/state/navigation/navigationService';
import type { RouteName } from '@/state/navigation/routeName';
import type { DeepLinkResult } from './deepLinks';

export const navigateTo = (name: RouteName, params?: object): Partial<DeepLinkResult> => ({
  action: { name, params },
  linkPath: name,
});

/** For screens without parameters: does nothing if the user is already there. */
export const landOn = (name: RouteName) => ({
  ...navigateTo(name),
  didDeepLinkLand: NavigationService.checkMatchScreen(name),
});
