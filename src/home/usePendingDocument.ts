import { useCallback, useEffect, useRef } from 'react';
import { TavixAuthService } from '@/session/tavixAuthService';
import { getCurrentScreenState } from '@/state/app/appSelectors';
import { getAccessToken } from '@/state/authentication/authenticationSelectors';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { useAppSelector } from '@/state/storeHooks';

/** Opens a document after the user has switched accounts. Returns the function that sets its ID. */
export function usePendingDocument() {
  const accessToken = useAppSelector(getAccessToken);
  const currentScreen = useAppSelector(getCurrentScreenState);
  const pendingId = useRef<string>(undefined);

  useEffect(() => {
    const documentId = pendingId.current;
    if (!documentId) return;
    if (accessToken && currentScreen === RouteName.DOCUMENT) {
      pendingId.current = undefined;
      NavigationService.navigate(RouteName.DOCUMENT_LOADING, { documentId });
    }
    if (!accessToken && currentScreen === RouteName.SIGN_IN) TavixAuthService.openSignInWithTavix();
  }, [accessToken, currentScreen]);

  return useCallback((documentId: string) => {
    pendingId.current = documentId;
  }, []);
}
