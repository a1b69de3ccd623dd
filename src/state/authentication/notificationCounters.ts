import { IStateNotificationStatus, NotificationTabFilterTypes } from '../notification/notificationEnums';
import type { NotificationCounter, NotificationStatus } from '../records';

const change = ({ unreadCount }: NotificationCounter, kind: IStateNotificationStatus): NotificationCounter => {
  switch (kind) {
    case IStateNotificationStatus.Increase:
      return { hasNewNoti: true, unreadCount: unreadCount + 1 };
    case IStateNotificationStatus.Decrease:
      return { hasNewNoti: false, unreadCount: Math.max(unreadCount - 1, 0) };
    default:
      return { hasNewNoti: false, unreadCount: 0 };
  }
};

/** A tab that is none of the three changes all of them. */
export function changeCounters(
  status: NotificationStatus,
  tab: string | undefined,
  kind: IStateNotificationStatus,
): NotificationStatus {
  switch (tab) {
    case NotificationTabFilterTypes.General:
      return { ...status, general: change(status.general, kind) };
    case NotificationTabFilterTypes.Invites:
      return { ...status, invites: change(status.invites, kind) };
    case NotificationTabFilterTypes.Request:
      return { ...status, requests: change(status.requests, kind) };
    default:
      return {
        general: change(status.general, kind),
        invites: change(status.invites, kind),
        requests: change(status.requests, kind),
      };
  }
}
