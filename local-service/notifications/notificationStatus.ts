/*
 * Builds the badge state of the three notification tabs, counting a person's unread notifications
 * in one pass over the database.
 */
import type { NotificationStatus } from '@/state/records';
import type { Database } from '../database/Database';
import type { NotificationTab, Person } from '../database/records';
import type { Sent } from '../server/Sent';

export function notificationStatus(database: Database, person: Person): Sent<NotificationStatus> {
  const unread: Record<NotificationTab, number> = { GENERAL: 0, INVITES: 0, REQUESTS: 0 };
  for (const notification of database.notifications.values()) {
    if (notification.personId === person._id && !notification.isRead) unread[notification.tab] += 1;
  }
  // The two values can differ: opening a tab clears hasNewNoti, while unreadCount falls once
  // notifications are read or withdrawn.
  const tab = (name: NotificationTab) => ({ hasNewNoti: person.unseenTabs.has(name), unreadCount: unread[name] });
  return { general: tab('GENERAL'), invites: tab('INVITES'), requests: tab('REQUESTS') };
}
