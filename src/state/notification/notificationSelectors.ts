/*
 * Gives the rest of the app named reads of the notification state, from the whole branch down to
 * single flags. The list selectors are also grouped by tab, for code that knows the tab only at
 * run time.
 */
import { createFieldSelector } from '../createDeepEqualSelector';
import { NotificationTabFilterTypes } from './notificationEnums';

/**
 * Covers the whole branch, so a change to any tab or flag changes what it selects. The selectors
 * below read one field each.
 */
export const getNotificationState = createFieldSelector((state) => state.notification);
export const getGeneralNotificationsState = createFieldSelector((state) => state.notification.generalNotifications);
export const getInvitesNotificationsState = createFieldSelector((state) => state.notification.invitesNotifications);
export const getRequestsNotificationsState = createFieldSelector((state) => state.notification.requestsNotifications);

/**
 * Keyed by the tab's value, such as 'INVITES', with an entry for each of the three tabs.
 */
export const getNotificationsOfTab = {
  [NotificationTabFilterTypes.General]: getGeneralNotificationsState,
  [NotificationTabFilterTypes.Invites]: getInvitesNotificationsState,
  [NotificationTabFilterTypes.Request]: getRequestsNotificationsState,
};
export const getLoadingNotificationsState = createFieldSelector((state) => state.notification.loading);
export const getLoadingMoreNotificationsState = createFieldSelector((state) => state.notification.loadingFetchMore);
export const getIsNotifyInvitedListState = createFieldSelector((state) => state.notification.isNotifyInvitedList);
export const getIsNotifyMemberListState = createFieldSelector((state) => state.notification.isNotifyMemberList);
export const getIsNotifyRequestListState = createFieldSelector((state) => state.notification.isNotifyRequestList);
