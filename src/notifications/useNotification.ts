import { useEffect, useEffectEvent } from 'react';
import { useDocumentList } from '@/documents/useDocumentList';
import { pushTopic } from '@/platform/arrivals/pushTopic';
import { Crashlog } from '@/services/errors/crashlog';
import { getLatestNotificationPermission } from '@/state/app/appSelectors';
import { getCurrentUserId } from '@/state/authentication/authenticationSelectors';
import { useAppSelector } from '@/state/storeHooks';
import { type PushMessageData, routePushMessage } from './routePushMessage';

/** Registers the device for the user's push messages, and handles those that the user opens. */
export function useNotification() {
  const userId = useAppSelector(getCurrentUserId);
  const isAllowed = useAppSelector(getLatestNotificationPermission) === 'granted';
  const { onRefreshOrgAfterBeRemoved } = useDocumentList();
  const route = useEffectEvent((message: PushMessageData) => {
    void routePushMessage(message, onRefreshOrgAfterBeRemoved);
  });

  useEffect(() => {
    if (!userId || !isAllowed) return;
    pushTopic.subscribe(userId).catch(Crashlog.reportError);
    const unsubscribe = pushTopic.onOpened((message) => route(message));
    pushTopic
      .consumeLaunchMessage()
      .then((message) => message && route(message))
      .catch(Crashlog.reportError);
    return unsubscribe;
  }, [userId, isAllowed]);
}
