/*
 * Works out new notification counters from the old ones without changing those: `changeCounters`
 * chooses the tabs, and `change` gets each new counter from its previous value, the kind of change
 * and the count.
 */
import { IStateNotificationStatus, NotificationTabFilterTypes } from '../notification/notificationEnums';
import type { NotificationCounter, NotificationStatus } from '../records';

/**
 * A tab that has no counter yet is treated as one with nothing unread.
 */
const change = (
  { unreadCount = 0 }: NotificationCounter = {},
  kind: IStateNotificationStatus,
  count: number,
): NotificationCounter => {
  switch (kind) {
    case IStateNotificationStatus.Increase:
      return { hasNewNoti: true, unreadCount: unreadCount + count };
    case IStateNotificationStatus.Decrease:
      // Never goes below zero: taking 3 from 2 unread gives 0, not -1. The flag goes off even if
      // some stay unread.
      return { hasNewNoti: false, unreadCount: Math.max(unreadCount - count, 0) };
    default:
      return { hasNewNoti: false, unreadCount: 0 };
  }
};

/** Changes the counter of one tab, or of all three if `tab` isn't one of them. */
export function changeCounters(
  status: NotificationStatus,
  tab: string | undefined,
  kind: IStateNotificationStatus,
  count = 1,
): NotificationStatus {
  switch (tab) {
    case NotificationTabFilterTypes.General:
      return { ...status, general: change(status.general, kind, count) };
    case NotificationTabFilterTypes.Invites:
      return { ...status, invites: change(status.invites, kind, count) };
    case NotificationTabFilterTypes.Request:
      return { ...status, requests: change(status.requests, kind, count) };
    default:
      return {
        general: change(status.general, kind, count),
        invites: change(status.invites, kind, count),
        requests: change(status.requests, kind, count),
      };
  }
}
