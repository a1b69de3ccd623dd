/*
 * Covers the app with a page that offers to continue by signing in again or to sign out.
 * Visibility comes from a flag in the store, which the imperative handle sets and clears. Signing
 * out clears that flag only after it succeeds, and it needs the last known ID token, which the
 * component keeps in a ref for that moment. Continuing only opens the sign-in flow; the page
 * itself stays until the flag is cleared.
 */
import { useContext, useImperativeHandle, useRef } from 'react';
import { Trans, useTranslation } from 'react-i18next';
import { StyleSheet, useWindowDimensions } from 'react-native';
import { isIOS, isTablet } from '@/platform/platformInfo';
import { ModalSessionExpiredRef } from '@/services/dialogs/modalSessionExpireService';
import { TavixAuthService } from '@/session/tavixAuthService';
import { getAppLoadingState, getIsSessionExpired, getRequiredUpdateState } from '@/state/app/appSelectors';
import { setIsSessionExpired } from '@/state/app/appSlice';
import { getIdTokenState } from '@/state/authentication/authenticationSelectors';
import { signOutAllServices } from '@/state/authentication/authenticationSlice';
import { DocumentFilterTypes } from '@/state/document/documentEnums';
import { setTab } from '@/state/home/homeSlice';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { Button } from '@/ui/components/Button';
import { Loading } from '@/ui/components/Loading';
import { Text } from '@/ui/components/Text';
import { StaticContext } from '@/ui/globalContext';
import { ImageAssets } from '@/ui/images/imageAssets';
import { NoticePage } from './NoticePage';

const ANIMATION_DURATION_MS = 500;

function Buttons({ onSignOut }: { onSignOut: () => void }) {
  const window = useWindowDimensions();
  // Both buttons share one width. A tablet window 900 wide gives 600, and a phone 390 wide gives
  // 342, which leaves 24 on each side.
  const width = isTablet() ? (window.width * 2) / 3 : window.width - 48;
  return (
    <>
      <Button label="Continue" style={{ width }} onPress={() => TavixAuthService.openSignInWithTavix()} />
      <Button label="Sign out" type="secondary" style={[styles.signOut, { width }]} onPress={onSignOut} />
    </>
  );
}

/** Shown after the session has ended, until the user signs in again or signs out. */
export function ModalSessionExpired() {
  const { t } = useTranslation();
  const isShown = useAppSelector(getIsSessionExpired);
  const isUpdateRequired = useAppSelector(getRequiredUpdateState);
  const isLoading = useAppSelector(getAppLoadingState);
  const dispatch = useAppDispatch();
  const { resetAnimationData } = useContext(StaticContext);
  const idToken = useAppSelector(getIdTokenState);
  const lastIdToken = useRef(idToken);
  // Remembers the latest non-empty token. If the store loses the token while the page is up,
  // `signOut` can still pass the previous one.
  if (idToken) lastIdToken.current = idToken;

  useImperativeHandle(ModalSessionExpiredRef, () => ({
    // The tab and the animation data are reset before the flag is set, so both are already back at
    // their starting values when the page appears.
    show: () => {
      dispatch(setTab(DocumentFilterTypes.MyDocument));
      resetAnimationData();
      dispatch(setIsSessionExpired(true));
    },
    hide: () => dispatch(setIsSessionExpired(false)),
  }));

  // Also end the identity provider's session. Otherwise, the next "Sign in" would return to this account.
  const signOut = () =>
    dispatch(
      signOutAllServices({
        logOutOrySession: true,
        idToken: lastIdToken.current,
        // Runs after a successful sign-out only. If it fails, the flag stays set and the user can
        // try again from the same page. The viewer is left here too, so that no document of the
        // old session stays open.
        callBackSuccess: () => {
          dispatch(setIsSessionExpired(false));
          NavigationService.leave(RouteName.VIEWER);
        },
      }),
    );

  // A required update takes precedence over this page. The flag itself is untouched, so the page
  // appears once the update is no longer required. The loading indicator is a child of the page
  // and therefore lies on top of it, on iOS only.
  return (
    <NoticePage
      isVisible={isShown && !isUpdateRequired}
      animationOut="slideOutLeft"
      animationInTiming={ANIMATION_DURATION_MS}
      animationOutTiming={ANIMATION_DURATION_MS}
      image={ImageAssets.HOURGLASS}
      imageStyle={styles.image}
      title={t('modalSessionExpired.title')}
      text={
        <Trans
          i18nKey="modalSessionExpired.content"
          values={{ value: 'Continue' }}
          components={{ body2_medium: <Text type="body2_medium" /> }}
        />
      }
      buttons={<Buttons onSignOut={signOut} />}
    >
      {isIOS && isLoading && <Loading />}
    </NoticePage>
  );
}

const styles = StyleSheet.create({
  image: { width: 144, height: 130 },
  signOut: { marginTop: 16 },
});
