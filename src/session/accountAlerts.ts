import { openExternalLink } from '@/platform/externalLinks';
import { CONTACT_SUPPORT } from '@/platform/settings/externalPages';
import { AlertService } from '@/services/dialogs/alertService';
import { dispatch, getState } from '@/services/storeAccess';
import { i18n } from '@/services/translations/i18n';
import { setAccountDeactivated, signOutAllServices } from '@/state/authentication/authenticationSlice';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { ImageAssets } from '@/ui/images/imageAssets';

let isShown = false;

function leave() {
  isShown = false;
  // The session check may have signed the user out already.
  if (getState().authentication.accessToken) dispatch(signOutAllServices({ logOutOrySession: true }));
}

/** A document would stay open after the sign-out, also beneath other screens: some can be read without an account. */
const closeScreens = () => NavigationService.reset(RouteName.HOME);

/** Called after the user has deactivated the account, on this or another device. */
export function showAccountDeactivated() {
  dispatch(setAccountDeactivated());
  closeScreens();
  isShown = true;
  AlertService.show({
    image: ImageAssets.DEACTIVATE_SUCCESS,
    title: i18n.t('deleteAccountScreen.accountDeactivated'),
    content: i18n.t('deleteAccountScreen.contentDeactivatedSuccess'),
    labelButtonNo: i18n.t('common.ok'),
    isDisableBackdrop: true,
    onPressNo: leave,
  });
}

/** Called if the session check finds that the account no longer exists. */
export function showAccountDeleted() {
  if (isShown) return;
  closeScreens();
  AlertService.show({
    image: ImageAssets.TOAST_WARNING,
    title: 'Oops, your access permission has been expired',
    content: 'Your account has been deleted. For details, ',
    textUnderline: 'Contact support.',
    onPressUnderLine: () => openExternalLink(CONTACT_SUPPORT),
    labelButtonNo: 'Ok',
  });
}
