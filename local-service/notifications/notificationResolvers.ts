/*
 * Answers the app's notification queries and mutations and shapes what the live subscriptions
 * send. Each operation works on behalf of the person of the call and leaves other people's
 * notifications alone. Two states are kept apart: isRead belongs to a notification, while
 * unseenTabs on the person drives the badge of a tab. Rejecting an invitation also changes the
 * organization and withdraws the notifications about it.
 */
import type { NotificationData } from '@/state/records';
import { userView } from '../account/userView';
import { fail } from '../database/errors';
import type { Notification, NotificationTab } from '../database/records';
import { done, type Resolvers } from '../server/operations';
import type { Sent } from '../server/Sent';
import { notificationSchema } from './notificationSchema';
import { withdrawNotifications } from './notify';

const pageSize = 10;

function notificationView({ actor, entity, target, ...notification }: Notification): Sent<NotificationData> {
  const { id, name, type, avatarRemoteId, data } = entity;
  return {
    _id: notification._id,
    actor: { ...actor, actorData: actor.data ?? {} },
    is_read: notification.isRead,
    entity: { id, name, type, avatarRemoteId, entityData: data ?? {} },
    target: { targetId: target.id, targetName: target.name, type: target.type, targetData: target.data ?? {} },
    notificationType: notification.notificationType,
    actionType: notification.actionType,
    createdAt: new Date(notification.createdAt).toISOString(),
  };
}

type Rejection = {
  invitationId: string;
  notificationId?: string;
  orgId: string;
  rejectType: 'NORMAL' | 'FOREVER';
};

export const notificationResolvers: Resolvers<'live'> = {
  schema: notificationSchema,
  queries: {
    notifications: ({ input }: { input: { cursor?: string; tab: NotificationTab } }, { person, database }) => {
      // A map iterates in insertion order, so reversing it puts the newest notification first. The
      // cursor search depends on this order and on ids that grow when compared as strings.
      const all = [...database.notifications.values()]
        .filter(({ personId, tab }) => personId === person._id && tab === input.tab)
        .reverse();
      // The cursor is the id of the last record returned, so that new notifications don't shift the next page.
      const start = input.cursor ? all.findIndex(({ _id }) => _id < (input.cursor ?? '')) : 0;
      // A negative start means that nothing is older than the cursor, which gives an empty page.
      // With 12 notifications the first page holds 10 and hasNextPage is true, as 12 > 10; the
      // second holds 2 and it is false.
      const rest = start < 0 ? [] : all.slice(start);
      const page = rest.slice(0, pageSize);
      return {
        notifications: page.map(notificationView),
        cursor: page.at(-1)?._id ?? '',
        hasNextPage: rest.length > page.length,
      };
    },

    getNotificationById: ({ notificationId }: { notificationId: string }, { person, database }) => {
      const notification = database.notifications.get(notificationId);
      // Somebody else's notification fails just like a missing one, so the answer doesn't reveal
      // that the id exists.
      return notification?.personId === person._id ? notificationView(notification) : fail('not_found');
    },
  },
  mutations: {
    readNotifications: ({ input }: { input: { notificationIds: string[] } }, { person, database }) => {
      for (const id of input.notificationIds) {
        const notification = database.notifications.get(id);
        // Unknown ids and those of other people are skipped without an error.
        if (notification?.personId === person._id) notification.isRead = true;
      }
      return done;
    },

    readAllNotifications: (_input, { person, database }) => {
      for (const notification of database.notifications.values()) {
        // Invitations and requests stay unread, because they wait for an answer.
        if (notification.personId === person._id && notification.tab === 'GENERAL') notification.isRead = true;
      }
      return done;
    },

    seenNewNotificationsTab: ({ tab }: { tab: NotificationTab }, { person, database }) => {
      // Clears the badge but not the unread count, which depends on isRead.
      person.unseenTabs.delete(tab);
      return userView(database, person);
    },

    rejectJoinedOrgInvitation: ({ input }: { input: Rejection }, { person, service, database }) => {
      const organization = database.organizations.get(input.orgId) ?? fail('organization_not_found');
      const email = person.email.toLowerCase();
      // A newer invitation replaces the stored id, so rejecting an older one ends here.
      if (organization.invitations.get(email)?._id !== input.invitationId) fail('not_found');
      organization.invitations.delete(email);
      // invite checks this set and then sends nothing more for this organization.
      if (input.rejectType === 'FOREVER') person.rejectedOrganizations.add(organization._id);
      withdrawNotifications(
        service,
        ({ personId, tab, entity }) => personId === person._id && tab === 'INVITES' && entity.id === organization._id,
      );
      return done;
    },
  },
  subscriptions: {
    newNotification: { view: notificationView },
    deleteNotification: { view: (notificationId: string) => ({ notificationId }) },
  },
};
