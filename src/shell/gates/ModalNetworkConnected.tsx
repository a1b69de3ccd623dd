/*
 * Watches the connection, covers the app with a notice while it is down and refreshes the open
 * screen once it is back. An effect remembers in a ref that an outage was seen while the app was
 * active. When connection and access token are both present, it clears that mark and runs the
 * refresh that belongs to the current route after a short delay.
 */
import { Asset } from 'expo-asset';
import { useEffect, useEffectEvent, useRef } from 'react';
import { Image, StyleSheet } from 'react-native';
import { useDocumentList } from '@/documents/useDocumentList';
import { AlertService } from '@/services/dialogs/alertService';
import { getIsConnectInternet } from '@/state/app/appSelectors';
import { getAccessToken, getCurrentUserId } from '@/state/authentication/authenticationSelectors';
import { getDocumentDetailState } from '@/state/document/documentSelectors';
import { getShareesDocument } from '@/state/document/documentSlice';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { NotificationFetchType, NotificationTabFilterTypes } from '@/state/notification/notificationEnums';
import { getNotification } from '@/state/notification/notificationSlice';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { ContainerModal } from '@/ui/components/ContainerModal';
import { Modal } from '@/ui/components/Modal';
import { Text } from '@/ui/components/Text';
import { ImageAssets } from '@/ui/images/imageAssets';
import { FONTS } from '@/ui/theme/fonts';
import { AppStateStatus, useAppStateChange } from '@/ui/useAppStateChange';

/**
 * In milliseconds.
 */
const REFRESH_DELAY = 300;

/**
 * The reload is the alert's only labelled button, and the backdrop is disabled, so a stray tap
 * beside the alert doesn't dismiss the offer.
 */
const offerReload = (documentId?: string) =>
  AlertService.show({
    image: ImageAssets.CONGRATULATION,
    title: "You're back!",
    content: "Reload to get the file's latest updates",
    labelButtonNo: 'Reload',
    isDisableBackdrop: true,
    // Replaces the viewer's route instead of stacking the loading screen on top of it.
    onPressNo: () => NavigationService.replace(RouteName.DOCUMENT_LOADING, { documentId }),
  });

/** Loads anew what the screen shows that is open after an outage. */
function useRefreshOfScreen() {
  const dispatch = useAppDispatch();
  const userId = useAppSelector(getCurrentUserId);
  // May be undefined when no document is loaded, which is why `refreshSharees` checks it first.
  const documentId = useAppSelector(getDocumentDetailState)._id;
  const { onRefresh } = useDocumentList();

  const refreshSharees = () => {
    if (userId && documentId) dispatch(getShareesDocument({ documentId, clientId: userId }));
  };
  const refreshNotifications = () =>
    dispatch(
      getNotification({
        cursor: '',
        fetchBehavior: NotificationFetchType.ReFetch,
        tab: NotificationTabFilterTypes.General,
      }),
    );

  // Routes that aren't listed need no entry: the optional call below then does nothing.
  const refreshes: Partial<Record<string, () => void>> = {
    // The viewer asks before reloading, whereas the other screens refresh without a question.
    [RouteName.VIEWER]: () => offerReload(documentId),
    [RouteName.DOCUMENT]: () => onRefresh(),
    [RouteName.NOTIFICATION]: refreshNotifications,
    [RouteName.SHARE_DOCUMENT]: refreshSharees,
    [RouteName.ADD_SHARE_USER]: refreshSharees,
  };
  // The route is looked up when the returned function runs, not when it is created.
  return () => refreshes[NavigationService.getCurrentRouteName()]?.();
}

/** Covers the app while there is no connection, and brings the screen up to date afterwards. */
export function ModalNetworkConnected() {
  const isConnected = useAppSelector(getIsConnectInternet);
  const accessToken = useAppSelector(getAccessToken);
  const appState = useAppStateChange();
  // A ref, because marking an outage needs no new render.
  const hadOutage = useRef(false);
  // The hook returns a new function on each render. The effect event calls the latest one without
  // making it a dependency, which would rerun the effect each time.
  const refreshScreen = useEffectEvent(useRefreshOfScreen());

  useEffect(() => {
    // An outage that the person never saw needs no refresh: coming back from the background brings its own.
    if (!isConnected && appState === AppStateStatus.active) hadOutage.current = true;
    // The mark survives while offline or signed out. For example, an outage on the sign-in screen
    // leads to a refresh once a token arrives.
    if (!isConnected || !accessToken || !hadOutage.current) return;
    // Cleared before the refresh, so a later change of `appState` or token doesn't trigger a
    // second one for the same outage.
    hadOutage.current = false;
    // A person who changes screens during the delay gets the refresh of the new screen.
    setTimeout(() => refreshScreen(), REFRESH_DELAY);
  }, [isConnected, accessToken, appState]);

  // A browser can't fetch the picture any more once it is needed.
  useEffect(() => {
    // Only a preload, so a failure is ignored and doesn't surface as an unhandled rejection.
    Asset.loadAsync(ImageAssets.OPS as number).catch(() => {});
  }, []);

  // Has to come after the hooks, which must run on every render. The component keeps watching the
  // connection while it shows nothing.
  if (isConnected) return null;
  return (
    <Modal isVisible fullscreen animation={{ animationIn: 'fadeIn', animationOut: 'fadeOut' }}>
      <ContainerModal stylesWrapper={styles.card}>
        <Image source={ImageAssets.OPS} style={styles.picture} resizeMode="contain" />
        <Text bold center style={styles.title}>
          {'Oops!\nConnection lost'}
        </Text>
        <Text center gray style={styles.text}>
          Please check your Internet connection
        </Text>
      </ContainerModal>
    </Modal>
  );
}

const styles = StyleSheet.create({
  card: { alignItems: 'center' },
  picture: { width: 160, height: 146 },
  title: { fontSize: FONTS.SIZE.h3, lineHeight: 36, marginTop: 16 },
  text: { marginTop: 8 },
});
