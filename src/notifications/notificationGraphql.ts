/*
 * Holds the GraphQL operations for notifications: queries, mutations and subscriptions. Operations
 * that spread a shared fragment also append its definition after the closing brace, since a
 * document that spreads an undefined fragment is invalid.
 */
import { gql } from '@apollo/client';
import { BasicResponseData, NotificationData, UserNewNotificationsData } from '@/services/graphql/fragments';

export const GET_NOTIFICATIONS = gql`
  query getNotifications($input: GetNotificationsInput!) {
    notifications(input: $input) {
      cursor
      hasNextPage
      notifications { ...NotificationData }
    }
  }
  ${NotificationData}
`;

/**
 * Returns only a message and a status code, so the caller has to update the read state it holds by
 * itself.
 */
export const READ_NOTIFICATIONS = gql`
  mutation readNotifications($input: ReadNotificationsInput!) {
    readNotifications(input: $input) { message statusCode }
  }
`;

export const READ_ALL_NOTIFICATIONS = gql`
  mutation readAllNotifications {
    readAllNotifications { message statusCode }
  }
`;

/**
 * Marks a tab as seen rather than its entries as read, and returns the user's new-notification
 * data.
 */
export const READ_NOTIFICATION_LIST = gql`
  mutation seenNewNotificationsTab($tab: NotificationTab!) {
    seenNewNotificationsTab(tab: $tab) { ...UserNewNotificationsData }
  }
  ${UserNewNotificationsData}
`;

export const REJECT_INVITATION = gql`
  mutation rejectJoinedOrgInvitation($input: RejectInvitationInput!) {
    rejectJoinedOrgInvitation(input: $input) { ...BasicResponseData }
  }
  ${BasicResponseData}
`;

export const GET_NOTIFICATION_BY_ID = gql`
  query getNotificationById($notificationId: ID!) {
    getNotificationById(notificationId: $notificationId) { ...NotificationData }
  }
  ${NotificationData}
`;

export const SUB_NEW_NOTIFICATION = gql`
  subscription newNotification($input: NewNotificationInput!) {
    newNotification(input: $input) { ...NotificationData }
  }
  ${NotificationData}
`;

/**
 * Carries just the id, enough to drop the entry from a list.
 */
export const SUB_DEL_NOTIFICATION = gql`
  subscription deleteNotification($input: DeleteNotificationInput!) {
    deleteNotification(input: $input) { notificationId }
  }
`;
