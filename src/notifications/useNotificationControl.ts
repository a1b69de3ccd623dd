/*
 * Holds the selected notification tab and decides when its list is fetched again. Each refresh
 * notes the current reconnect count for the tab, and the conditional refresh compares that note
 * with the latest count. Further pages continue from the cursor that the store keeps for the tab.
 */
import { useCallback, useRef, useState } from 'react';
import { useStore } from 'react-redux';
import { useReconnectCount } from '@/documents/useRefetchOnReconnect';
import { NotificationFetchType, NotificationTabFilterTypes } from '@/state/notification/notificationEnums';
import { getNotificationState } from '@/state/notification/notificationSelectors';
import { getNotification, markReadAllNotification, prefixOf } from '@/state/notification/notificationSlice';
import type { RootState } from '@/state/rootReducer';
import { useAppDispatch } from '@/state/storeHooks';
import { AppStateStatus, useAppStateChange } from '@/ui/useAppStateChange';

/** Selects and loads the tabs of the notification screen. */
export function useNotificationControl(firstTab: NotificationTabFilterTypes = NotificationTabFilterTypes.General) {
  const dispatch = useAppDispatch();
  const store = useStore<RootState>();
  const [tabValue, setTabValue] = useState(firstTab);
  const isActive = useAppStateChange() === AppStateStatus.active;
  const missedUpdates = useReconnectCount();
  // The reconnect count at the last refresh of each tab. A tab without an entry differs even from
  // a count of 0, so its first check loads it. As a ref, it can change without another render.
  const upToDate = useRef<Partial<Record<NotificationTabFilterTypes, number>>>({});

  const onRefresh = useCallback(() => {
    // Noted before the request is sent, so that another check in the meantime doesn't start a
    // second one.
    upToDate.current[tabValue] = missedUpdates;
    dispatch(getNotification({ cursor: '', fetchBehavior: NotificationFetchType.ReFetch, tab: tabValue }));
  }, [dispatch, tabValue, missedUpdates]);

  /** Loads a tab when it is first shown. After that, live updates keep it current, unless some were missed. */
  const onRefreshWithCheck = useCallback(() => {
    // If a tab was loaded at count 2, showing it again at 2 does nothing, but at 3 it is loaded
    // once more. While the app isn't active, the check waits: the callback changes when `isActive`
    // does.
    if (isActive && upToDate.current[tabValue] !== missedUpdates) onRefresh();
  }, [isActive, missedUpdates, tabValue, onRefresh]);

  const onLoadMore = useCallback(() => {
    // Reads the store when called, so the callback needs no new identity for each loaded page and
    // still gets the latest cursor.
    const notification = getNotificationState(store.getState());
    const prefix = prefixOf(tabValue);
    // The store keeps separate fields for each tab, told apart by the prefix. Without a next page,
    // no request is sent.
    if (!notification[`${prefix}HasNextPage`]) return;
    const cursor = notification[`${prefix}Cursor`];
    dispatch(getNotification({ cursor, fetchBehavior: NotificationFetchType.FetchMore, tab: tabValue }));
  }, [dispatch, store, tabValue]);

  const handleMakeReadAllNotification = useCallback(() => {
    dispatch(markReadAllNotification());
  }, [dispatch]);

  return { tabValue, setTabValue, onRefresh, onRefreshWithCheck, onLoadMore, handleMakeReadAllNotification };
}
