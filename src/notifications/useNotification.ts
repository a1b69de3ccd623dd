import { useEffect, useEffectEvent, useState } from 'react';
import { useDocumentList } from '@/documents/useDocumentList';
import { pushTopic } from '@/platform/arrivals/pushTopic';
import { Crashlog } from '@/services/errors/crashlog';
import { getLatestNotificationPermission } from '@/state/app/appSelectors';
import { getCurrentUserId, getFetchTokenSuccessState } from '@/state/authentication/authenticationSelectors';
import { useAppSelector } from '@/state/storeHooks';
import { type PushMessageData, routePushMessage } from './routePushMessage';

interface OpenedMessage {
  message: PushMessageData;
  /** The user to whom it was sent. */
  ownerId: string;
}

/** Returns the current user's ID, or that of the last one while nobody is signed in. */
function useLastUserId() {
  const userId = useAppSelector(getCurrentUserId);
  const [lastUserId, setLastUserId] = useState(userId);
  if (userId && userId !== lastUserId) setLastUserId(userId);
  return userId || lastUserId;
}

/**
 * Registers the device for the user's push messages, and handles those that the user opens. If the session has ended,
 * they wait until the same user is signed in again.
 */
export function useNotification() {
  const userId = useAppSelector(getCurrentUserId);
  const ownerId = useLastUserId();
  const isVerified = useAppSelector(getFetchTokenSuccessState);
  const isAllowed = useAppSelector(getLatestNotificationPermission) === 'granted';
  const { onRefreshOrgAfterBeRemoved } = useDocumentList();
  const [opened, setOpened] = useState<OpenedMessage[]>([]);

  useEffect(() => {
    if (userId && isAllowed) pushTopic.subscribe(userId).catch(Crashlog.reportError);
  }, [userId, isAllowed]);

  useEffect(() => {
    if (!ownerId || !isAllowed) return;
    const keep = (message: PushMessageData) => setOpened((earlier) => [...earlier, { message, ownerId }]);
    const unsubscribe = pushTopic.onOpened(keep);
    pushTopic
      .consumeLaunchMessage()
      .then((message) => message && keep(message))
      .catch(Crashlog.reportError);
    return unsubscribe;
  }, [ownerId, isAllowed]);

  const route = useEffectEvent((message: PushMessageData) => {
    void routePushMessage(message, onRefreshOrgAfterBeRemoved);
  });
  useEffect(() => {
    if (!userId || !isVerified || opened.length === 0) return;
    setOpened([]);
    for (const { message, ownerId } of opened) if (ownerId === userId) route(message);
  }, [opened, userId, isVerified]);
}
