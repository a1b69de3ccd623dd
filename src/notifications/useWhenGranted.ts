import { useEffect } from 'react';
import { checkRequestPermissionNotification } from '@/services/pushPermission';
import { AppStateStatus, useAppStateChange } from '@/ui/useAppStateChange';

/** Runs whenever the app comes to the foreground with the notification permission: it may come from the settings. */
export function useWhenGranted(act: () => void) {
  const appState = useAppStateChange();
  useEffect(() => {
    if (appState !== AppStateStatus.active) return;
    void checkRequestPermissionNotification().then(({ status }) => status === 'granted' && act());
  }, [appState, act]);
}
