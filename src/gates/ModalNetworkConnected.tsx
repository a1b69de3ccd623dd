import { Asset } from 'expo-asset';
import { useEffect, useEffectEvent, useRef } from 'react';
import { useStore } from 'react-redux';
import { refreshListAction } from '@/documents/documentListRequest';
import { useDocumentFolder } from '@/documents/useDocumentFolder';
import { useLeavingZurava } from '@/live/useDeleteMemberOrgSubscription';
import { AlertService } from '@/services/dialogs/alertService';
import { getIsConnectInternet } from '@/state/app/appSelectors';
import { getAccessToken, getCurrentUserId } from '@/state/authentication/authenticationSelectors';
import { getDocumentDetailState } from '@/state/document/documentSelectors';
import { getShareesDocument } from '@/state/document/documentSlice';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { NotificationFetchType, NotificationTabFilterTypes } from '@/state/notification/notificationEnums';
import { getNotification } from '@/state/notification/notificationSlice';
import type { RootState } from '@/state/rootReducer';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { ImageAssets } from '@/ui/images/imageAssets';
import { AppStateStatus, useAppStateChange } from '@/ui/useAppStateChange';
import { OpenViewerService } from '@/viewer/openViewerService';
import { NoticeCard } from './NoticeCard';

const REFRESH_DELAY = 300;

const confirmReload = () =>
  AlertService.show({
    image: ImageAssets.CONGRATULATION,
    title: "You're back!",
    content: "Reload to get the file's latest updates",
    labelButtonNo: 'Reload',
    isDisableBackdrop: true,
    onPressNo: () => OpenViewerService.reopen(),
  });

/** Returns a function that reloads the data of the current screen. Nobody has asked for that, so it fails silently. */
function useScreenRefresh() {
  const dispatch = useAppDispatch();
  const userId = useAppSelector(getCurrentUserId);
  const documentId = useAppSelector(getDocumentDetailState)._id;
  const store = useStore<RootState>();
  const { onRefresh: loadFolders } = useDocumentFolder();
  const { renewZurava } = useLeavingZurava();

  const refreshSharees = () => {
    if (userId && documentId) dispatch(getShareesDocument({ documentId, clientId: userId, isQuiet: true }));
  };
  const refreshLists = () => {
    dispatch(refreshListAction(store.getState()));
    loadFolders(undefined, null);
  };
  const refreshNotifications = () =>
    dispatch(
      getNotification({
        cursor: '',
        fetchBehavior: NotificationFetchType.ReFetch,
        tab: NotificationTabFilterTypes.General,
      }),
    );

  const refreshes: Partial<Record<string, () => void>> = {
    // Files that are only on this device haven't changed.
    [RouteName.VIEWER]: () => documentId && confirmReload(),
    // If the user was removed from the Zurava or a team, the server would reject requests for its lists.
    [RouteName.DOCUMENT]: () => renewZurava().then(refreshLists),
    [RouteName.NOTIFICATION]: refreshNotifications,
    [RouteName.SHARE_DOCUMENT]: refreshSharees,
    [RouteName.ADD_SHARE_USER]: refreshSharees,
  };
  return () => refreshes[NavigationService.getCurrentRouteName()]?.();
}

/** Blocks the app while it is offline, and refreshes the current screen afterwards. */
export function ModalNetworkConnected() {
  const isConnected = useAppSelector(getIsConnectInternet);
  const accessToken = useAppSelector(getAccessToken);
  const appState = useAppStateChange();
  const hadOutage = useRef(false);
  const refreshScreen = useEffectEvent(useScreenRefresh());

  useEffect(() => {
    // Ignore outages in the background, because returning to the app refreshes the screen anyway.
    if (!isConnected && appState === AppStateStatus.active) hadOutage.current = true;
    if (!isConnected || !accessToken || !hadOutage.current) return;
    hadOutage.current = false;
    setTimeout(() => refreshScreen(), REFRESH_DELAY);
  }, [isConnected, accessToken, appState]);

  // Preload the image, because browsers can't fetch it while offline.
  useEffect(() => {
    Asset.loadAsync(ImageAssets.OPS as number).catch(() => {});
  }, []);

  if (isConnected) return null;
  return (
    <NoticeCard
      isVisible
      image={ImageAssets.OPS}
      imageStyle={{ width: 160, height: 146 }}
      title={'Oops!\nConnection lost'}
      text="Please check your Internet connection"
    />
  );
}
