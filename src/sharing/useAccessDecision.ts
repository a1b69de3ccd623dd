import { useIsFocused } from '@react-navigation/native';
import { useEffect, useEffectEvent, useRef } from 'react';
import { SUB_UPDATE_DOCUMENT_LIST } from '@/documents/documentGraphql';
import { queryGetDocumentDetail } from '@/documents/documentsApi';
import { useLiveSubscription } from '@/services/graphql/useLiveSubscription';
import { SocketEvent } from '@/services/socket/socketEvent';
import { getCurrentUserId } from '@/state/authentication/authenticationSelectors';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { useScreenKey } from '@/state/navigation/useScreenKey';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { addSocketsOn, removeSockets } from '@/state/websocket/websocketSlice';
import { AppStateStatus, useAppStateChange } from '@/ui/useAppStateChange';

/**
 * For screens on which the user waits for access to a document. Opens it as soon as they have access, and shows if their
 * request was rejected.
 */
export function useAccessDecision(documentId: string) {
  const dispatch = useAppDispatch();
  const screen = useScreenKey();
  const userId = useAppSelector(getCurrentUserId);
  const isFocused = useIsFocused();
  const isShown = useAppStateChange() === AppStateStatus.active && isFocused;
  const wasHidden = useRef(false);

  const open = useEffectEvent(() => {
    if (isShown) NavigationService.replace(screen, RouteName.DOCUMENT_LOADING, { documentId });
  });

  useLiveSubscription<'updateDocumentList'>({
    operation: SUB_UPDATE_DOCUMENT_LIST,
    keyId: userId,
    toVariables: (clientId) => ({ input: { clientId } }),
    onData: ({ updateDocumentList: { document } }) => document._id === documentId && open(),
  });

  // Phones end the subscription while the app is in the background.
  useEffect(() => {
    if (!isShown) wasHidden.current = true;
    else if (wasHidden.current) queryGetDocumentDetail(documentId).then(open, () => {});
  }, [isShown, documentId]);

  useEffect(() => {
    const rejection = {
      key: `${SocketEvent.REMOVE_FROM_SHARE_LIST}-${documentId}`,
      owner: screen,
      callBack(payload: { userId?: string; linkType?: string }) {
        // With a link type, it is about access that the user had before.
        if (payload.userId !== userId || payload.linkType) return;
        NavigationService.replace(screen, RouteName.REQUEST_ACCESS_DOCUMENT, { documentId, isRejected: true });
      },
    };
    dispatch(addSocketsOn([rejection]));
    return () => {
      dispatch(removeSockets([rejection]));
    };
  }, [documentId, screen, userId, dispatch]);
}
