import { NavigationService } from './navigationService';
import { RouteName } from './routeName';

/** The share screens and the screens that open from them. */
export const SHARE_SCREENS: RouteName[] = [
  RouteName.SHARE_DOCUMENT,
  RouteName.SHARE_DOCUMENT_ORG,
  RouteName.ADD_SHARE_USER,
  RouteName.SHARE_SETTING,
  RouteName.BULK_UPDATE_PERMISSION,
];

export const isShareScreenOpen = () => SHARE_SCREENS.some(NavigationService.checkMatchScreen);
