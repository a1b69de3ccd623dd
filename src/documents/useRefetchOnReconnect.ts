import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { onAppStateChange } from '@/platform/appState';
import { subscriptionClient } from '@/services/subscriptionClient';
import { AppStateStatus, useAppStateChange } from '@/ui/useAppStateChange';

/** Counts the times after which lists may be out of date: live updates pass by a hidden app and a lost connection. */
export function useReconnectCount() {
  const [count, setCount] = useState(0);
  useEffect(() => {
    const miss = () => setCount((earlier) => earlier + 1);
    const stopWatchingApp = onAppStateChange((state) => state === AppStateStatus.background && miss());
    // Also the first one: a list may have been read before it.
    const stopWatchingConnection = subscriptionClient.on('connected', miss);
    return () => {
      stopWatchingApp();
      stopWatchingConnection();
    };
  }, []);
  return count;
}

/** Has `refetch` run after each such time, once somebody looks at the app again. */
export function useRefetchOnReconnect(refetch: () => void) {
  const isActive = useAppStateChange() === AppStateStatus.active;
  const reconnectCount = useReconnectCount();
  const refetchedFor = useRef(reconnectCount);
  const run = useEffectEvent(refetch);

  useEffect(() => {
    if (!isActive || refetchedFor.current === reconnectCount) return;
    refetchedFor.current = reconnectCount;
    run();
  }, [isActive, reconnectCount]);
}
