/*
 * Provides the actions of one notification: opening it, marking it as read, and accepting or
 * rejecting what it asks. Questions about joining a Zurava are kept apart from other
 * notifications, because opening one lowers the tab's counter without marking it as read. When the
 * user answers, the tab decides whether the answer concerns access to a document or membership in
 * a Zurava.
 */
import { TRACKING_EVENT } from '@/services/tracking/trackingConstants';
import { TrackingEvent } from '@/services/tracking/trackingEvent';
import { getCurrentUserId } from '@/state/authentication/authenticationSelectors';
import { updateNotificationStatusByTab } from '@/state/authentication/authenticationSlice';
import { acceptRequestPermission, rejectRequestPermission } from '@/state/document/documentSlice';
import { IStateNotificationStatus, NotificationTabFilterTypes, NotiOrg } from '@/state/notification/notificationEnums';
import { acceptInviteOrg, markAsReadNotification } from '@/state/notification/notificationSlice';
import type { NotificationData } from '@/state/records';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { tapGuard } from '@/ui/dialogs/tapGuard';
import { openNotification } from './openNotification';

/**
 * The role sent with an answer if the notification doesn't name one.
 */
const DEFAULT_ROLE = 'View';

/** Requests and invitations stay unread until the user answers them. */
const isQuestion = ({ actionType }: NotificationData) =>
  actionType === NotiOrg.REQUEST_JOIN || actionType === NotiOrg.INVITE_JOIN;

/** Actions for a single notification. */
export function useNotificationItem(
  data: NotificationData,
  tab: NotificationTabFilterTypes,
  confirmReject: (data: NotificationData) => void,
) {
  const dispatch = useAppDispatch();
  const userId = useAppSelector(getCurrentUserId) ?? '';
  const notificationId = data._id;
  const orgId = data.entity?.entityData?.orgId ?? '';

  // Ignores questions, so a caller can use it for whichever notification is shown without checking
  // the kind first.
  const markRead = () => {
    if (data.is_read || isQuestion(data)) return;
    dispatch(markAsReadNotification({ notificationIds: [notificationId], tabValue: tab }));
  };

  // Changes just the counter of the tab, not the notification. One that is already read is
  // skipped, as it no longer counts.
  const lowerCounter = () => {
    if (data.is_read) return;
    dispatch(updateNotificationStatusByTab({ tab, notificationState: IStateNotificationStatus.Decrease }));
  };

  const open = () => {
    // A question must stay unread until it is answered, so only the counter goes down. Other
    // notifications go through `markRead`.
    if (isQuestion(data)) lowerCounter();
    else markRead();
    openNotification(data);
  };

  // Takes the action creator itself, since accepting and rejecting need the same data. The lists
  // of requesters and roles hold one entry each, for the single person behind the notification.
  const answerRequest = (answer: typeof acceptRequestPermission | typeof rejectRequestPermission) => {
    dispatch(
      answer({
        documentId: data.entity?.id ?? '',
        requesterIds: [data.actor?.id ?? ''],
        notificationId,
        role: [data.target?.targetData?.role ?? DEFAULT_ROLE],
      }),
    );
    // The creator's identity also selects the tracking event, so a wrapped copy of
    // `acceptRequestPermission` would be tracked as declined.
    const isAccepted = answer === acceptRequestPermission;
    void TrackingEvent.logEvent(
      isAccepted
        ? TRACKING_EVENT.ORGANIZATION_APPROVE_USER_ACCESS_REQUEST
        : TRACKING_EVENT.ORGANIZATION_DECLINE_USER_ACCESS_REQUEST,
      { targetUserId: userId, organizationAccessRequestId: orgId },
    );
  };

  const accept = () => {
    tapGuard.blockSlowDoubleTap();
    lowerCounter();
    // The Request tab holds requests for a document, answered with its ID. In other tabs,
    // accepting means joining the Zurava, which needs an `orgId`.
    if (tab === NotificationTabFilterTypes.Request) {
      answerRequest(acceptRequestPermission);
    } else if (orgId) {
      dispatch(acceptInviteOrg({ orgId, notificationId }));
      void TrackingEvent.logEvent(TRACKING_EVENT.USER_ACCEPT_ORGANIZATION_ACCESS, {
        targetUserId: userId,
        organizationAccessRequestId: orgId,
      });
    }
  };

  const reject = () => {
    tapGuard.blockSlowDoubleTap();
    lowerCounter();
    // Outside the Request tab, nothing is rejected here: the notification is passed to
    // `confirmReject`, and the caller carries on from there.
    if (tab === NotificationTabFilterTypes.Request) answerRequest(rejectRequestPermission);
    else confirmReject(data);
  };

  return { open, markRead, accept, reject };
}
