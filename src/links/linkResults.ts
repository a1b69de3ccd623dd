import { NavigationService } from '@/state/navigation/navigationService';
import type { RouteName } from '@/state/navigation/routeName';
import { DeepLinkEnum, type DeepLinkResult } from './deepLinks';

const to = (type: DeepLinkEnum, name: RouteName, params?: object): Partial<DeepLinkResult> => ({
  action: { type, payload: { name, params } },
  linkPath: name,
});

export const navigateTo = (name: RouteName, params?: object) => to(DeepLinkEnum.NAVIGATE, name, params);
export const replaceWith = (name: RouteName, params?: object) => to(DeepLinkEnum.REPLACE, name, params);

/** For screens without parameters: does nothing if the user is already there. */
export const landOn = (name: RouteName) => ({
  ...navigateTo(name),
  didDeepLinkLand: NavigationService.checkMatchScreen(name),
});
