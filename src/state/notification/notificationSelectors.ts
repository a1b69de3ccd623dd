import { createFieldSelector } from '../createDeepEqualSelector';
import { NotificationTabFilterTypes } from './notificationEnums';

/** The records of each tab. */
export const getNotificationsOfTab = {
  [NotificationTabFilterTypes.General]: createFieldSelector((state) => state.notification.generalNotifications),
  [NotificationTabFilterTypes.Invites]: createFieldSelector((state) => state.notification.invitesNotifications),
  [NotificationTabFilterTypes.Request]: createFieldSelector((state) => state.notification.requestsNotifications),
};
export const getLoadingNotificationsState = createFieldSelector((state) => state.notification.loading);
export const getLoadingMoreNotificationsState = createFieldSelector((state) => state.notification.loadingFetchMore);
export const getIsNotifyInvitedListState = createFieldSelector((state) => state.notification.isNotifyInvitedList);
export const getIsNotifyMemberListState = createFieldSelector((state) => state.notification.isNotifyMemberList);
export const getIsNotifyRequestListState = createFieldSelector((state) => state.notification.isNotifyRequestList);
