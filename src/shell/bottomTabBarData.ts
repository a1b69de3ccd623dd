import { RouteName } from '@/state/navigation/routeName';
import { IconName } from '@/ui/icons/iconGlyphMap';

export const BOTTOM_TAB_BAR_DATA = {
  [RouteName.DOCUMENTS_TAB]: { title: 'Documents', icon: IconName.MENU_DOCUMENTS },
  [RouteName.SETTINGS_TAB]: { title: 'Settings', icon: IconName.BASIC_SETTING },
} as const;
