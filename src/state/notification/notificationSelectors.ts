import { createFieldSelector } from '../createDeepEqualSelector';

export const getNotificationState = createFieldSelector((state) => state.notification);
export const getGeneralNotificationsState = createFieldSelector((state) => state.notification.generalNotifications);
export const getInvitesNotificationsState = createFieldSelector((state) => state.notification.invitesNotifications);
export const getRequestsNotificationsState = createFieldSelector((state) => state.notification.requestsNotifications);
export const getIsNotifyInvitedListState = createFieldSelector((state) => state.notification.isNotifyInvitedList);
export const getIsNotifyMemberListState = createFieldSelector((state) => state.notification.isNotifyMemberList);
export const getIsNotifyRequestListState = createFieldSelector((state) => state.notification.isNotifyRequestList);
