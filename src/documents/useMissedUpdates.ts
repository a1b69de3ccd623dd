import { useEffect, useState } from 'react';
import { onAppStateChange } from '@/platform/appState';
import { subscriptionClient } from '@/services/subscriptionClient';
import { AppStateStatus } from '@/ui/useAppStateChange';

/** Counts the times after which lists may be out of date: live updates pass by a hidden app and a lost connection. */
export function useMissedUpdates() {
  const [count, setCount] = useState(0);
  useEffect(() => {
    const miss = () => setCount((earlier) => earlier + 1);
    const stopWatchingApp = onAppStateChange((state) => state === AppStateStatus.background && miss());
    const stopWatchingConnection = subscriptionClient.on(
      'connected',
      (_socket, _payload, wasLost) => wasLost && miss(),
    );
    return () => {
      stopWatchingApp();
      stopWatchingConnection();
    };
  }, []);
  return count;
}
