/*
 * Keeps the notification lists of three tabs, with their paging state, loading flags and red dots.
 * Triggers at the end carry requests to the sagas and change nothing here themselves. Loaded or
 * live notifications come in as a batch through `updateNotification`, which derives the tab's
 * field names from the tab value and merges the batch into its list.
 */
import { createAction, type PayloadAction } from '@reduxjs/toolkit';
import { createAppSlice } from '../createAppSlice';
import type { NotificationData } from '../records';
import {
  NotificationFetchType,
  type NotificationTabFilterTypes,
  type RejectInvitedJoinOrgTypes,
} from './notificationEnums';

/**
 * The reducers build the names of the list, cursor, next page and first load fields from a tab
 * prefix, so these must keep the pattern prefix plus suffix for all three tabs.
 */
export interface NotificationState {
  loading: boolean;
  loadingFetchMore: boolean;
  /** These show red dots on the tabs of the share screens. */
  isNotifyInvitedList: boolean;
  isNotifyMemberList: boolean;
  isNotifyRequestList: boolean;
  generalNotifications: NotificationData[];
  invitesNotifications: NotificationData[];
  requestsNotifications: NotificationData[];
  generalCursor: string;
  invitesCursor: string;
  requestsCursor: string;
  generalHasNextPage: boolean;
  invitesHasNextPage: boolean;
  requestsHasNextPage: boolean;
  /** Whether the first page was loaded. Before that, it isn't known whether the tab is empty. */
  generalHasFirstLoaded: boolean;
  /**
   * Set by a batch of kind ReFetch. No reducer here sets it back to false.
   */
  invitesHasFirstLoaded: boolean;
  requestsHasFirstLoaded: boolean;
}

export interface NotificationBatch {
  notifications: NotificationData[];
  fetchBehavior: NotificationFetchType;
  tab: NotificationTabFilterTypes;
  /** Cursor of the next page, and whether there is one. Missing for notifications from live updates. */
  cursor?: string;
  hasNextPage?: boolean;
}

export const initialState: NotificationState = {
  loading: false,
  loadingFetchMore: false,
  isNotifyInvitedList: false,
  isNotifyMemberList: false,
  isNotifyRequestList: false,
  generalNotifications: [],
  invitesNotifications: [],
  requestsNotifications: [],
  generalCursor: '',
  invitesCursor: '',
  requestsCursor: '',
  generalHasNextPage: false,
  invitesHasNextPage: false,
  requestsHasNextPage: false,
  generalHasFirstLoaded: false,
  invitesHasFirstLoaded: false,
  requestsHasFirstLoaded: false,
};

/** Prefix of the state fields that belong to a tab. */
export const prefixOf = (tab: NotificationTabFilterTypes) => tab.toLowerCase() as Lowercase<NotificationTabFilterTypes>;

const without = (list: NotificationData[], others: NotificationData[]) => {
  // A set makes each lookup constant in time, so filtering doesn't scan `others` for every entry.
  const ids = new Set(others.map(({ _id }) => _id));
  return list.filter(({ _id }) => !ids.has(_id));
};

/** Notifications from live updates may occur again in a loaded page. */
const enter = (list: NotificationData[], batch: NotificationData[], kind: NotificationFetchType) => {
  switch (kind) {
    // The batch becomes the whole list, so entries missing from it disappear.
    case NotificationFetchType.ReFetch:
      return batch;
    case NotificationFetchType.FetchMore:
      // Keeps the entry already in the list: [a, b] with the batch [b, c] gives [a, b, c].
      return [...list, ...without(batch, list)];
    case NotificationFetchType.AddToTop:
      // Keeps the incoming entry and moves it to the top: [a, b] with the batch [b, c] gives [b,
      // c, a].
      return [...batch, ...without(list, batch)];
    default:
      return list;
  }
};

const notificationSlice = createAppSlice({
  name: 'notifications',
  initialState,
  reducers: {
    setLoading(state, { payload }: PayloadAction<boolean>) {
      state.loading = payload;
    },
    setLoadingFetchMore(state, { payload }: PayloadAction<boolean>) {
      state.loadingFetchMore = payload;
    },
    updateNotification(state, { payload }: PayloadAction<NotificationBatch>) {
      // For example, 'INVITES' gives 'invites', so the lines below work on `invitesNotifications`,
      // `invitesCursor` and so on.
      const prefix = prefixOf(payload.tab);
      const list = state[`${prefix}Notifications`];
      state[`${prefix}Notifications`] = enter(list, payload.notifications, payload.fetchBehavior);
      // Only a missing cursor keeps the old one. An empty string is stored, as is `false` for the
      // next page below, so a last page can end the paging.
      state[`${prefix}Cursor`] = payload.cursor ?? state[`${prefix}Cursor`];
      state[`${prefix}HasNextPage`] = payload.hasNextPage ?? state[`${prefix}HasNextPage`];
      // Other kinds don't count as a first load: a live notification can arrive before the first
      // page does.
      if (payload.fetchBehavior === NotificationFetchType.ReFetch) state[`${prefix}HasFirstLoaded`] = true;
    },
    updateIsReadNotification(state, { payload }: PayloadAction<string[]>) {
      const { generalNotifications, invitesNotifications, requestsNotifications } = state;
      // The spread makes a new array, but its entries are still Immer drafts, so setting the flag
      // changes the state. All tabs are searched because the payload doesn't name one.
      for (const notification of [...generalNotifications, ...invitesNotifications, ...requestsNotifications]) {
        if (payload.includes(notification._id)) notification.is_read = true;
      }
    },
    markReadAllNotification(state) {
      // Covers the general tab only. The other two lists keep their flags.
      for (const notification of state.generalNotifications) notification.is_read = true;
    },
    removeNotificationById(
      state,
      { payload }: PayloadAction<{ tab: NotificationTabFilterTypes; notificationId: string }>,
    ) {
      const list = state[`${prefixOf(payload.tab)}Notifications`];
      const position = list.findIndex(({ _id }) => _id === payload.notificationId);
      // Without this check, an unknown id would give -1, and `splice` would remove the last entry.
      if (position !== -1) list.splice(position, 1);
    },
    setIsNotifyInvitedList(state, { payload }: PayloadAction<boolean>) {
      state.isNotifyInvitedList = payload;
    },
    setIsNotifyMemberList(state, { payload }: PayloadAction<boolean>) {
      state.isNotifyMemberList = payload;
    },
    setIsNotifyRequestList(state, { payload }: PayloadAction<boolean>) {
      state.isNotifyRequestList = payload;
    },
  },
});

/**
 * The types of these actions start with 'notifications/', taken from the slice name.
 */
export const {
  setLoading,
  setLoadingFetchMore,
  updateNotification,
  updateIsReadNotification,
  markReadAllNotification,
  removeNotificationById,
  setIsNotifyInvitedList,
  setIsNotifyMemberList,
  setIsNotifyRequestList,
} = notificationSlice.actions;

export const notificationReducer = notificationSlice.reducer;

// Triggers, handled by the notification sagas. Their prefix is "notification", unlike the slice's "notifications".

export const getNotification = createAction<{
  /** Empty for the first page. */
  cursor: string;
  fetchBehavior: NotificationFetchType;
  tab: NotificationTabFilterTypes;
  /**
   * Optional, so a caller that leaves it out passes undefined, which counts as false.
   */
  hideLoading?: boolean;
}>('notification/getNotification');

/**
 * Only a trigger: the flags in the lists change through `updateIsReadNotification` or
 * `markReadAllNotification`.
 */
export const markAsReadNotification = createAction<{
  notificationIds: string[];
  tabValue: NotificationTabFilterTypes;
}>('notification/markAsReadNotification');

export const readNotificationList = createAction<{ tab: NotificationTabFilterTypes }>(
  'notification/readNotificationList',
);

/** Refetches the counters after live updates may have been missed. */
export const renewCounters = createAction('notification/renewCounters');

/**
 * Callbacks travel in the payload, so this action can't be serialized. The same holds for the two
 * triggers below.
 */
export const acceptInviteOrg = createAction<{ orgId: string; notificationId: string; callbackSuccess?: () => void }>(
  'notification/acceptInviteOrg',
);

export const rejectInviteOrg = createAction<{
  invitationId: string;
  notificationId: string;
  orgId: string;
  rejectType: RejectInvitedJoinOrgTypes;
  callbackSuccess?: () => void;
}>('notification/rejectInviteOrg');

/** Checks whether the notification still exists on the server. */
export const getNotificationById = createAction<{
  notificationId: string;
  callbackSuccess?: () => void;
  callbackFailure?: (statusCode: number) => void;
}>('notification/getNotificationById');
