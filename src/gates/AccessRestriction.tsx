/*
 * Shows a full-page notice whose visibility is local state, and hands `show` and `hide` to other
 * code through an imported ref. The notice offers one action, switching account, and the stored
 * access token decides how that goes. With no token the page closes at once and navigation resets
 * to sign-in; with a token a sign-out runs first, and the page closes from its success callback.
 */
import { useImperativeHandle, useState } from 'react';
import { StyleSheet } from 'react-native';
import { isTablet } from '@/platform/platformInfo';
import { AccessRestrictionServiceRef } from '@/services/dialogs/accessRestrictionService';
import { getAccessToken } from '@/state/authentication/authenticationSelectors';
import { signOutAllServices } from '@/state/authentication/authenticationSlice';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { Button } from '@/ui/components/Button';
import { Text } from '@/ui/components/Text';
import { ImageAssets } from '@/ui/images/imageAssets';
import { NoticePage } from './NoticePage';

const MAX_WIDTH = 500;

/** Shown if the server blocks the user's IP address or email domain. */
export function AccessRestriction() {
  const dispatch = useAppDispatch();
  const accessToken = useAppSelector(getAccessToken);
  const [isVisible, setIsVisible] = useState(false);

  // Closing also resets navigation, so a caller that uses `hide` through the ref sends the user to
  // the sign-in screen as well.
  const hide = () => {
    setIsVisible(false);
    NavigationService.reset(RouteName.SIGN_IN);
  };
  useImperativeHandle(AccessRestrictionServiceRef, () => ({ show: () => setIsVisible(true), hide }));

  const switchAccount = () => {
    // Without a token there is no session to end. With one, the notice stays up until the sign-out
    // reports success, so a failed attempt leaves the user on this page with the button still
    // there.
    if (!accessToken) hide();
    else dispatch(signOutAllServices({ logOutOrySession: true, callBackSuccess: () => setIsVisible(false) }));
  };

  const button = <Button label="Switch account" style={styles.button} onPress={switchAccount} />;
  return (
    <NoticePage
      isVisible={isVisible}
      image={ImageAssets.ACCESS_RESTRICTION}
      imageStyle={styles.image}
      title="Temporary Access Restriction"
      textWidth={MAX_WIDTH}
      buttons={button}
      text={
        <Text gray>
          {'The Tavix PDF mobile app is currently unavailable for '}
          <Text type="body2_semiBold" gray>
            Brindle & Moss Bank
          </Text>
          {' members. You may continue by using our web version or logging in with a different email domain.'}
        </Text>
      }
    />
  );
}

const styles = StyleSheet.create({
  image: { width: 260, height: isTablet() ? 209 : 160 },
  button: { width: '100%', maxWidth: MAX_WIDTH },
});
