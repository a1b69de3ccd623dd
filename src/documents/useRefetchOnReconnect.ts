import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { onAppStateChange } from '@/platform/appState';
import { subscriptionClient } from '@/services/graphql/subscriptionClient';
import { onResubscribed } from '@/services/graphql/useLiveSubscription';
import { AppStateStatus, useAppStateChange } from '@/ui/useAppStateChange';

/** Counts how often live events may have been missed: in the background or without a connection. */
export function useReconnectCount() {
  const [count, setCount] = useState(0);
  useEffect(() => {
    const miss = () => setCount((earlier) => earlier + 1);
    const stopWatchingApp = onAppStateChange((state) => state === AppStateStatus.background && miss());
    // Includes the first connection: a list may have been loaded before it.
    const stopWatchingConnection = subscriptionClient.on('connected', miss);
    const stopWatchingSubscriptions = onResubscribed.add(miss);
    return () => {
      stopWatchingApp();
      stopWatchingConnection();
      stopWatchingSubscriptions();
    };
  }, []);
  return count;
}

/** Calls `refetch` after live events may have been missed, once the app is in the foreground and `isOn` is true. */
export function useRefetchOnReconnect(refetch: () => void, isOn = true) {
  const isActive = useAppStateChange() === AppStateStatus.active;
  const reconnectCount = useReconnectCount();
  const refetchedFor = useRef(reconnectCount);
  const run = useEffectEvent(refetch);

  useEffect(() => {
    if (!isActive || !isOn || refetchedFor.current === reconnectCount) return;
    refetchedFor.current = reconnectCount;
    run();
  }, [isActive, isOn, reconnectCount]);
}
