import type { NotificationTab, Person } from '../world/records';
import type { World } from '../world/World';

export function notificationStatus(world: World, person: Person) {
  const unread: Record<NotificationTab, number> = { GENERAL: 0, INVITES: 0, REQUESTS: 0 };
  for (const notification of world.notifications.values()) {
    if (notification.personId === person._id && !notification.isRead) unread[notification.tab] += 1;
  }
  const tab = (name: NotificationTab) => ({ hasNewNoti: person.unseenTabs.has(name), unreadCount: unread[name] });
  return { general: tab('GENERAL'), invites: tab('INVITES'), requests: tab('REQUESTS') };
}
