import { useEffect } from 'react';
import { checkRequestPermissionNotification } from '@/services/pushPermission';
import { AppStateStatus, useAppStateChange } from '@/ui/useAppStateChange';

/** Calls `act` if notifications are allowed, on mount or after a visit to the system's settings. */
export function useWhenGranted(act: () => void) {
  const appState = useAppStateChange();
  useEffect(() => {
    if (appState !== AppStateStatus.active) return;
    void checkRequestPermissionNotification().then(({ status }) => status === 'granted' && act());
  }, [appState, act]);
}
