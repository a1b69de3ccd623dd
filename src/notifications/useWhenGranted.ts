import { useEffect } from 'react';
import { checkRequestPermissionNotification } from '@/services/pushPermission';
import { AppStateStatus, useAppStateChange } from '@/ui/useAppStateChange';

/**
 * Calls `act` whenever the app comes to the foreground and notifications are allowed. The user may have allowed them in
 * the settings.
 */
export function useWhenGranted(act: () => void) {
  const appState = useAppStateChange();
  useEffect(() => {
    if (appState !== AppStateStatus.active) return;
    void checkRequestPermissionNotification().then(({ status }) => status === 'granted' && act());
  }, [appState, act]);
}
