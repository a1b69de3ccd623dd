/*
 * Shows the notifications of one tab at a time, with the permission banner and the tab bar above
 * the list. useNotificationControl holds the selected tab and the loading actions; the entries and
 * loading flags are read from the store. A rejection runs from an entry through confirmReject to
 * the imperative handle of the dialog. Opening the screen also reports the tab as seen, which is
 * separate from marking entries as read.
 */
import type { RouteProp } from '@react-navigation/native';
import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { RefreshControl } from '@/platform/screen/RefreshControl';
import { getNotificationStatusState } from '@/state/authentication/authenticationSelectors';
import { NotificationTabFilterTypes } from '@/state/notification/notificationEnums';
import {
  getLoadingMoreNotificationsState,
  getLoadingNotificationsState,
  getNotificationsOfTab,
} from '@/state/notification/notificationSelectors';
import { prefixOf, readNotificationList } from '@/state/notification/notificationSlice';
import type { NotificationData } from '@/state/records';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { EntryBoundary } from '@/ui/components/ErrorBoundary';
import { RefreshLoading } from '@/ui/components/Loading';
import { PagedList } from '@/ui/components/PagedList';
import { TavixHeader } from '@/ui/components/TavixHeader';
import { Colors } from '@/ui/theme/colors';
import { EmptyNotifications } from './EmptyNotifications';
import { findHeadings } from './headings';
import { ModalRejectInvitedOrg, type RejectInvitationHandle } from './ModalRejectInvitedOrg';
import { NotificationBanner } from './NotificationBanner';
import { NotificationItem } from './NotificationItem';
import { NotificationTabs } from './NotificationTabs';
import { useNotificationControl } from './useNotificationControl';

type Params = { notification: { selectedTabValue?: NotificationTabFilterTypes } | undefined };

/** Marks the tab as seen. The response updates the counters of all tabs. */
function useSeenTabs(tab: NotificationTabFilterTypes) {
  const dispatch = useAppDispatch();
  const hasNewNotifications = useAppSelector(getNotificationStatusState)?.[prefixOf(tab)]?.hasNewNoti;
  const hasMarkedSeen = useRef(false);
  useEffect(() => {
    // The first run after mounting dispatches even if nothing is new or the status hasn't arrived.
    // After that, a switch of tabs or a changed flag dispatches only when the current tab has new
    // notifications.
    if (!hasNewNotifications && hasMarkedSeen.current) return;
    hasMarkedSeen.current = true;
    dispatch(readNotificationList({ tab }));
  }, [dispatch, tab, hasNewNotifications]);
}

export function Notification({ route }: { route: RouteProp<Params> }) {
  const { params } = route;
  const control = useNotificationControl(params?.selectedTabValue);
  const { tabValue, setTabValue, onRefresh, onRefreshWithCheck, onLoadMore } = control;
  const notifications = useAppSelector(getNotificationsOfTab[tabValue]);
  const isLoading = useAppSelector(getLoadingNotificationsState);
  const isLoadingMore = useAppSelector(getLoadingMoreNotificationsState);
  const hasNextPage = useAppSelector(({ notification }) => notification[`${prefixOf(tabValue)}HasNextPage`]);
  const [isPulled, setIsPulled] = useState(false);
  const rejection = useRef<RejectInvitationHandle>(null);
  const { bottom } = useSafeAreaInsets();
  const headings = useMemo(() => findHeadings(notifications), [notifications]);
  // Keeps one identity for the life of the screen, so memoized entries aren't rendered again
  // because of it. The handle is looked up at the time of the call.
  const confirmReject = useCallback((data: NotificationData) => rejection.current?.open(data), []);
  useSeenTabs(tabValue);

  // Also switches the tab if the screen is already open and is navigated to again.
  useEffect(() => {
    // Depends on the params object as a whole: navigating here with new params switches back even
    // to the same tab value, while the user's own tab changes leave params alone and aren't
    // undone.
    if (params?.selectedTabValue) setTabValue(params.selectedTabValue);
  }, [params, setTabValue]);
  // The function itself is the effect, so React takes whatever it returns as the cleanup.
  useEffect(onRefreshWithCheck, [onRefreshWithCheck]);

  // Setting state during render makes React render again at once, before an outdated spinner is
  // drawn. The loading flag must be true by the render that follows pull, or the spinner
  // disappears immediately.
  if (isPulled && !isLoading) setIsPulled(false);
  const pull = () => {
    setIsPulled(true);
    onRefresh();
  };

  // The key on PagedList mounts a new list for each tab, so the scroll position isn't carried
  // over. isPulled chooses between the two indicators: the pull spinner after a pull, the
  // RefreshLoading header for other loads.
  return (
    <View style={styles.page}>
      <TavixHeader
        title="Notifications"
        {...(tabValue === NotificationTabFilterTypes.General && {
          iconRight: 'basic-double-check',
          iconRightLabel: 'Mark all as read',
          onPressIconRight: control.handleMakeReadAllNotification,
        })}
      />
      <NotificationBanner />
      <NotificationTabs selected={tabValue} onChange={setTabValue} />
      <PagedList
        key={tabValue}
        data={notifications}
        keyExtractor={({ _id }) => _id}
        renderItem={({ item, index }) => (
          <EntryBoundary>
            <NotificationItem
              data={item}
              heading={headings[index]}
              tabValue={tabValue}
              handleConfirmReject={confirmReject}
            />
          </EntryBoundary>
        )}
        windowSize={7}
        removeClippedSubviews
        onEndReached={onLoadMore}
        hasNextPage={hasNextPage}
        isLoadingMore={isLoadingMore}
        refreshControl={<RefreshControl color={Colors.PRIMARY} refreshing={isPulled} onRefresh={pull} />}
        ListHeaderComponent={isLoading && !isPulled ? RefreshLoading : null}
        ListEmptyComponent={<EmptyNotifications tab={tabValue} onRetry={onRefresh} />}
        style={styles.list}
        contentContainerStyle={{ paddingBottom: bottom + 24 }}
      />
      <ModalRejectInvitedOrg ref={rejection} />
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: Colors.WHITE },
  list: { flex: 1 },
});
