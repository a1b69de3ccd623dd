/*
 * Covers the app with a notice once the session has expired, and offers signing in again or
 * leaving. Callers reach it through `ModalSessionExpiredRef`: `show` prepares the shared context
 * and raises a local flag, and the modal is visible while that flag is up and no app update is
 * required. Signing out lowers the flag and takes the viewer off the screen. Continue only opens
 * the sign-in, so the notice then stays until `hide` is called or Sign out is pressed.
 */
import { useContext, useImperativeHandle, useState } from 'react';
import { Trans, useTranslation } from 'react-i18next';
import { Image, StyleSheet, useWindowDimensions, View } from 'react-native';
import { isIOS, isTablet } from '@/platform/platformFacts';
import { ModalSessionExpiredRef } from '@/services/dialogs/modalSessionExpireService';
import { TavixAuthService } from '@/services/session/tavixAuthService';
import { getAppLoadingState, getRequiredUpdateState } from '@/state/app/appSelectors';
import { DocumentFilterTypes } from '@/state/document/documentEnums';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { useAppSelector } from '@/state/storeHooks';
import { Button } from '@/ui/components/Button';
import { Loading } from '@/ui/components/Loading';
import { Modal } from '@/ui/components/Modal';
import { Text } from '@/ui/components/Text';
import { GlobalContext } from '@/ui/globalContext';
import { ImageAssets } from '@/ui/images/imageAssets';
import { noticeStyles } from './noticeStyles';

const ANIMATION_TIME = 500;

/**
 * The viewer's route is in the signed-out stack as well, so it would stay open after the session
 * ends. On any other screen, nothing is reset.
 */
const leaveViewer = () => {
  if (NavigationService.checkMatchScreen(RouteName.VIEWER)) NavigationService.reset(RouteName.SIGN_IN);
};

function Buttons({ onSignOut }: { onSignOut: () => void }) {
  const window = useWindowDimensions();
  // On phones, 48 is the page's side padding of 24 taken twice: a window 390 wide gives 342.
  // Tablets use two thirds, so 900 gives 600.
  const width = isTablet() ? (window.width * 2) / 3 : window.width - 48;
  return (
    <View style={styles.buttons}>
      <Button label="Continue" style={{ width }} onPress={() => TavixAuthService.openSignInWithTavix()} />
      <Button label="Sign out" type="secondary" style={[styles.signOut, { width }]} onPress={onSignOut} />
    </View>
  );
}

/** Whoever shows it has ended the session already; signing in again takes it away. */
export function ModalSessionExpired() {
  const { t } = useTranslation();
  const [isShown, setIsShown] = useState(false);
  // A required update hides the notice without lowering `isShown`, so it comes back if the
  // requirement is lifted.
  const isUpdateRequired = useAppSelector(getRequiredUpdateState);
  const isLoading = useAppSelector(getAppLoadingState);
  const { setCurrentDocType, resetAnimationData } = useContext(GlobalContext);

  // Without a dependency list the handle is rebuilt after each render, so `show` uses the context
  // functions of the latest one.
  useImperativeHandle(ModalSessionExpiredRef, () => ({
    show: () => {
      setCurrentDocType(DocumentFilterTypes.MyDocument);
      resetAnimationData();
      setIsShown(true);
    },
    hide: () => setIsShown(false),
  }));

  // Dispatches no sign-out action; it only closes the notice and changes the screen.
  const signOut = () => {
    setIsShown(false);
    leaveViewer();
  };

  return (
    <Modal
      isVisible={isShown && !isUpdateRequired}
      fullscreen
      animation={{ animationIn: 'fadeIn', animationOut: 'slideOutLeft' }}
      animationInTiming={ANIMATION_TIME}
      animationOutTiming={ANIMATION_TIME}
    >
      <View style={[noticeStyles.page, isTablet() && noticeStyles.pageCentered]}>
        <View style={!isTablet() && styles.middle}>
          <Image source={ImageAssets.HOURGLASS} style={styles.picture} resizeMode="contain" />
          <Text type="body1_semiBold" center style={noticeStyles.title}>
            {t('modalSessionExpired.title')}
          </Text>
          <Text center gray style={noticeStyles.text}>
            <Trans
              i18nKey="modalSessionExpired.content"
              values={{ value: 'Continue' }}
              components={{ body2_medium: <Text type="body2_medium" /> }}
            />
          </Text>
        </View>
        <Buttons onSignOut={signOut} />
        {isIOS && isLoading && <Loading />}
      </View>
    </Modal>
  );
}

const styles = StyleSheet.create({
  middle: { flex: 1, justifyContent: 'center' },
  picture: { width: 144, height: 130, alignSelf: 'center' },
  buttons: { marginTop: isTablet() ? 40 : 0, marginBottom: isTablet() ? 0 : 40 },
  signOut: { marginTop: 16 },
});
