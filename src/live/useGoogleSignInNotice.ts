import { useEffect, useEffectEvent, useState } from 'react';
import { AlertService } from '@/services/dialogs/alertService';
import { useControlUserInfo } from '@/session/useControlUserInfo';
import { getCurrentScreenState, getIsConnectInternet } from '@/state/app/appSelectors';
import { getCurrentUserEmail, getCurrentUserId } from '@/state/authentication/authenticationSelectors';
import { RouteName } from '@/state/navigation/routeName';
import { useAppSelector } from '@/state/storeHooks';
import { AppStateStatus, useAppStateChange } from '@/ui/useAppStateChange';
import { renderCustomContentModalEnableGoogleSignInSuccess } from './ContentModalEnableGoogleSignInSuccess';

/**
 * Tells the user that the account now uses Google sign-in. Waits while a document is open or the app is in the
 * background, and is discarded on sign-out.
 */
export function useGoogleSignInNotice() {
  const [isPending, setIsPending] = useState(false);
  const { handleSignOut } = useControlUserInfo();
  const userId = useAppSelector(getCurrentUserId);
  const email = useAppSelector(getCurrentUserEmail);
  const isInViewer = useAppSelector(getCurrentScreenState) === RouteName.VIEWER;
  const isInForeground = useAppStateChange() === AppStateStatus.active;
  // While offline, no alert is shown.
  const isOnline = useAppSelector(getIsConnectInternet);

  // biome-ignore lint/correctness/useExhaustiveDependencies: only runs when the user changes
  useEffect(() => () => setIsPending(false), [userId]);

  const showNotice = useEffectEvent(() =>
    AlertService.show({
      contentCustom: () => renderCustomContentModalEnableGoogleSignInSuccess(email),
      isDisableBackdrop: true,
      labelButtonNo: 'Log In Again',
      onPressNo: handleSignOut,
    }),
  );

  useEffect(() => {
    if (isPending && !isInViewer && isInForeground && isOnline) showNotice();
  }, [isPending, isInViewer, isInForeground, isOnline]);

  return { isPending, announce: () => setIsPending(true) };
}
