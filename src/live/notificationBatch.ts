import { NOTIFICATION_DEBOUNCE_MS } from '@/notifications/notificationsSaga';
import { dispatch, getState } from '@/services/storeAccess';
import { updateNotificationStatusByTab } from '@/state/authentication/authenticationSlice';
import {
  IStateNotificationStatus,
  NotiDocument,
  NotificationFetchType,
  NotificationTabFilterTypes,
  NotiOrg,
} from '@/state/notification/notificationEnums';
import {
  getNotification,
  prefixOf,
  removeNotificationById,
  updateNotification,
} from '@/state/notification/notificationSlice';
import type { NotificationData } from '@/state/records';
import { applyNotificationEffects, refetchAccessRequests } from './notificationEffects';

const tabs = Object.values(NotificationTabFilterTypes);

let queued: NotificationData[] = [];
/** The server may send a notification again, for example after an update. It is only counted the first time. */
const handledIds = new Set<string>();
let timer: ReturnType<typeof setTimeout> | undefined;

function tabOf({ actionType, target }: NotificationData, userId: string) {
  if (actionType === NotiDocument.REQUEST_ACCESS) return NotificationTabFilterTypes.Request;
  const isInvited = actionType === NotiOrg.INVITE_JOIN && target?.targetId === userId;
  return isInvited ? NotificationTabFilterTypes.Invites : NotificationTabFilterTypes.General;
}

/** Adds the notifications to the top of their tabs and increases the counters. */
function flushNotifications(userId: string) {
  const arrived = queued;
  queued = [];
  // The user may have signed out in the meantime.
  if (getState().authentication.currentUser._id !== userId) return;
  const news = arrived.filter(({ _id }) => !handledIds.has(`${userId} ${_id}`));
  for (const notification of news) {
    handledIds.add(`${userId} ${notification._id}`);
    applyNotificationEffects(notification);
  }
  for (const tab of tabs) {
    const notifications = arrived.filter((notification) => tabOf(notification, userId) === tab);
    if (notifications.length === 0) continue;
    const notificationState = IStateNotificationStatus.Increase;
    const count = notifications.filter((notification) => news.includes(notification)).length;
    if (count > 0) dispatch(updateNotificationStatusByTab({ tab, notificationState, count }));
    dispatch(updateNotification({ notifications, fetchBehavior: NotificationFetchType.AddToTop, tab }));
  }
}

/** Batches notifications that arrive together, so that the lists render only once. */
export function queueNotification(notification: NotificationData, userId: string) {
  queued = [...queued.filter(({ _id }) => _id !== notification._id), notification];
  clearTimeout(timer);
  timer = setTimeout(() => flushNotifications(userId), NOTIFICATION_DEBOUNCE_MS);
}

/** Removes a notification that the server has withdrawn, and reloads its tab. */
export function removeNotification(notificationId: string) {
  queued = queued.filter(({ _id }) => _id !== notificationId);
  const { notification: state } = getState();
  for (const tab of tabs) {
    const withdrawn = state[`${prefixOf(tab)}Notifications`].find(({ _id }) => _id === notificationId);
    if (!withdrawn) continue;
    dispatch(removeNotificationById({ tab, notificationId }));
    if (!withdrawn.is_read) {
      dispatch(updateNotificationStatusByTab({ tab, notificationState: IStateNotificationStatus.Decrease }));
    }
    dispatch(getNotification({ cursor: '', fetchBehavior: NotificationFetchType.ReFetch, tab, hideLoading: true }));
    if (withdrawn.actionType === NotiDocument.REQUEST_ACCESS) refetchAccessRequests(withdrawn.entity?.id);
  }
}
