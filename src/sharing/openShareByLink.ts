import { isTablet } from '@/platform/platformFacts';
import { BottomSheetShareByLinkService } from '@/services/dialogs/bottomSheetShareByLinkService';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';

/** Leads to the open document's link and what it allows. */
export const openShareByLink = () =>
  isTablet()
    ? NavigationService.navigate(RouteName.SHARE_SETTING, { titleHeader: 'Share by link' })
    : BottomSheetShareByLinkService.show();
