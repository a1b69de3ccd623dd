/*
 * Feeds live notification events for the signed-in user into the shared batch. New notifications
 * are queued together with the user's ID, deleted ones are taken out by their own ID. Both
 * subscriptions are keyed on the user ID and send it as their input.
 */
import { SUB_DEL_NOTIFICATION, SUB_NEW_NOTIFICATION } from '@/notifications/notificationGraphql';
import { useLiveSubscription } from '@/services/graphql/useLiveSubscription';
import { getCurrentUserId } from '@/state/authentication/authenticationSelectors';
import { useAppSelector } from '@/state/storeHooks';
import { queueNotification, removeNotification } from './notificationBatch';

const toVariables = (userId: string) => ({ input: { userId } });

export function useNewNotificationSubscription() {
  const userId = useAppSelector(getCurrentUserId) ?? '';
  useLiveSubscription<'newNotification'>({
    operation: SUB_NEW_NOTIFICATION,
    keyId: userId,
    toVariables,
    // The user ID goes along so that the batch knows whom the notification arrived for.
    onData: ({ newNotification }) => queueNotification(newNotification, userId),
  });
}

export function useDeleteNotificationSubscription() {
  useLiveSubscription<'deleteNotification'>({
    operation: SUB_DEL_NOTIFICATION,
    keyId: useAppSelector(getCurrentUserId),
    toVariables,
    onData: ({ deleteNotification }) => removeNotification(deleteNotification.notificationId),
  });
}
