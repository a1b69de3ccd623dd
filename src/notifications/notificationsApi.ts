/*
 * Wraps the notification operations in typed functions, one GraphQL operation each: reads go
 * through query, changes through mutate. The code here reads no status code and supplies no
 * defaults, so both are left to the callers.
 */
import { mutate, query } from '@/services/requests/calls';
import type { NotificationTabFilterTypes, RejectInvitedJoinOrgTypes } from '@/state/notification/notificationEnums';
import type { BasicResponse, NotificationData, UserNewNotificationsData } from '@/state/records';
import * as operations from './notificationGraphql';

/**
 * Each field may be missing, so a reader has to choose fallbacks. In the saga, pageOf uses an
 * empty list, an empty cursor and no next page.
 */
interface NotificationPage {
  cursor?: string;
  hasNextPage?: boolean;
  notifications?: NotificationData[];
}

/** An empty cursor returns the first page. The server decides how long a page is. */
export const getNotificationApi = (cursor: string, tab: NotificationTabFilterTypes) =>
  query<{ notifications?: NotificationPage }>(operations.GET_NOTIFICATIONS, { input: { cursor, tab } });

export const markAsReadNotificationApi = (notificationIds: string[]) =>
  mutate<{ readNotifications: BasicResponse }>(operations.READ_NOTIFICATIONS, { input: { notificationIds } });

export const markReadAllNotificationApi = () =>
  mutate<{ readAllNotifications: BasicResponse }>(operations.READ_ALL_NOTIFICATIONS, {});

/** Marks a tab as seen. The response contains the counters of all three tabs. */
export const readNotificationListApi = (tab: NotificationTabFilterTypes) =>
  mutate<{ seenNewNotificationsTab?: UserNewNotificationsData }>(operations.READ_NOTIFICATION_LIST, { tab });

/**
 * The object is passed on unchanged as the GraphQL input, so a field added here is also sent.
 */
export const rejectInvitationApi = (input: {
  invitationId: string;
  notificationId: string;
  orgId: string;
  rejectType: RejectInvitedJoinOrgTypes;
}) => mutate<{ rejectJoinedOrgInvitation: BasicResponse }>(operations.REJECT_INVITATION, { input });

/**
 * The id is a variable of its own here, not a field of an input object.
 */
export const getNotificationByIdApi = (notificationId: string) =>
  query<{ getNotificationById?: NotificationData }>(operations.GET_NOTIFICATION_BY_ID, { notificationId });
