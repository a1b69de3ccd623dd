/**
 * Declares the notification part of the GraphQL API, answered by notificationResolvers. Object
 * fields must match the keys that notificationView returns, including the mixed spelling of
 * is_read and notificationType. JSON, User and BasicResponse are used but not declared here, so
 * this text has to be merged with other schema parts. The free-form data of actor, entity and
 * target travels as JSON because its fields differ by kind of notification. A withdrawn
 * notification is reported by its id alone, since the record is already deleted.
 */
export const notificationSchema = /* GraphQL */ `
  type NotificationActor { id: ID name: String type: String avatarRemoteId: String actorData: JSON }
  type NotificationEntity { id: ID name: String type: String avatarRemoteId: String entityData: JSON }
  type NotificationTarget { targetId: ID targetName: String type: String targetData: JSON }
  type Notification {
    _id: ID!
    actor: NotificationActor
    is_read: Boolean
    entity: NotificationEntity
    target: NotificationTarget
    notificationType: String
    actionType: Int
    createdAt: String
  }
  type NotificationPage { cursor: String hasNextPage: Boolean notifications: [Notification!] }

  enum NotificationTab { GENERAL INVITES REQUESTS }
  enum RejectType { NORMAL FOREVER }
  input GetNotificationsInput { cursor: String tab: NotificationTab! }
  input ReadNotificationsInput { notificationIds: [ID!]! }
  input RejectInvitationInput { invitationId: ID! notificationId: ID orgId: ID! rejectType: RejectType! }

  type Query {
    notifications(input: GetNotificationsInput!): NotificationPage
    getNotificationById(notificationId: ID!): Notification
  }

  type Mutation {
    readNotifications(input: ReadNotificationsInput!): BasicResponse
    readAllNotifications: BasicResponse
    seenNewNotificationsTab(tab: NotificationTab!): User
    rejectJoinedOrgInvitation(input: RejectInvitationInput!): BasicResponse
  }

  input NewNotificationInput { userId: ID! }
  input DeleteNotificationInput { userId: ID! }
  type WithdrawnNotification { notificationId: ID }

  type Subscription {
    newNotification(input: NewNotificationInput!): Notification
    deleteNotification(input: DeleteNotificationInput!): WithdrawnNotification
  }
`;
