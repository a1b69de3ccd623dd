/*
 * Pairs the route name of each bottom tab with its title and icon name.
 */
import { RouteName } from '@/state/navigation/routeName';

export const BOTTOM_TAB_BAR_DATA = {
  [RouteName.DOCUMENTS_TAB]: { title: 'Documents', icon: 'menu-documents' },
  [RouteName.SETTINGS_TAB]: { title: 'Settings', icon: 'basic-setting' },
} as const;
