import { useCallback, useEffect, useRef } from 'react';
import { getState } from '@/services/storeAccess';
import { TavixAuthService } from '@/session/tavixAuthService';
import { getCurrentScreenState } from '@/state/app/appSelectors';
import { getAccessToken, getCurrentUserId } from '@/state/authentication/authenticationSelectors';
import { RouteName } from '@/state/navigation/routeName';
import { useAppSelector } from '@/state/storeHooks';
import { openFromOutside } from '@/ui/openFromOutside';

/**
 * Opens a document after the user has switched accounts. Returns the function that sets its ID. If the user stays with
 * the account that has no access, the document is forgotten.
 */
export function usePendingDocument() {
  const accessToken = useAppSelector(getAccessToken);
  const userId = useAppSelector(getCurrentUserId);
  const currentScreen = useAppSelector(getCurrentScreenState);
  const pending = useRef<{ documentId: string; rejectedUserId?: string }>(undefined);

  useEffect(() => {
    if (!pending.current) return;
    const { documentId, rejectedUserId } = pending.current;
    if (accessToken && userId && currentScreen === RouteName.DOCUMENT) {
      pending.current = undefined;
      if (userId !== rejectedUserId) void openFromOutside(RouteName.DOCUMENT_LOADING, { documentId });
    }
    if (!accessToken && currentScreen === RouteName.SIGN_IN) void TavixAuthService.openSignInWithTavix();
  }, [accessToken, userId, currentScreen]);

  return useCallback((documentId: string) => {
    pending.current = { documentId, rejectedUserId: getCurrentUserId(getState()) };
  }, []);
}
