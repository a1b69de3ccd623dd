import { useIsFocused, useNavigation } from '@react-navigation/native';
import { useEffect, useImperativeHandle, useRef } from 'react';
import { useRefetchOnReconnect } from '@/documents/useRefetchOnReconnect';
import { afterInteractions } from '@/platform/basics/afterInteractions';
import { isBrowser } from '@/platform/platformInfo';
import { socket } from '@/services/socket/socketClient';
import { getPencilMode } from '@/state/app/appSelectors';
import { getCurrentUserId } from '@/state/authentication/authenticationSelectors';
import { beforeSignOut } from '@/state/authentication/beforeSignOut';
import { setIsOpenViewer, showViewerDocument } from '@/state/document/documentSlice';
import type { DocumentDetail } from '@/state/document/documentState';
import { LocalStorageService, StorageKey } from '@/state/localStorageService';
import { useAppDispatch, useAppSelector } from '@/state/storeHooks';
import { reconnectAllSockets } from '@/state/websocket/websocketSlice';
import { useCloseGuard } from '@/ui/openFromOutside';
import { AppStateStatus, useAppStateChange } from '@/ui/useAppStateChange';
import { useBackKey } from '@/ui/useBackKey';
import { RNPdfcore } from '@/viewer-bridge/document-view/penMode';
import { viewerPlatform } from '@/viewer-bridge/viewerPlatform';
import { refreshDocument, subscribeToAccessChanges } from './collaboration/accessChanges';
import { reopenDocument } from './collaboration/reopen';
import { reloadAnnotationsSilently, syncAfterReconnect, trackLocalChanges } from './collaboration/syncAfterReconnect';
import { loadMentionCandidates } from './comments/mentionCandidates';
import { revertRejectedChanges } from './comments/rejectedChanges';
import { mayLeave, pressBackButton } from './leaveViewer';
import { openViewerRef } from './openViewerService';
import type { OpenViewer } from './session/OpenViewer';
import type { SharedAnnotations } from './session/SharedAnnotations';
import { useViewerDocument } from './session/useViewerDocument';
import type { ViewerSession } from './session/ViewerSession';

/** After this time in the background, the annotations are reloaded. */
const RELOAD_AFTER_MS = 60_000;

/** Rejoins the document's room after a reconnect, because the server forgets closed connections. */
function useDocumentRoom(session: ViewerSession, documentId?: string) {
  const dispatch = useAppDispatch();
  useEffect(() => {
    if (!documentId) return;
    return socket.onConnect(() => {
      dispatch(reconnectAllSockets());
      void syncAfterReconnect(session.annotations, refreshDocument(session));
    });
  }, [session, documentId, dispatch]);
}

/** Other features, such as sharing, work on the document of the screen in front. */
function useShownDocument({ id }: OpenViewer, document: DocumentDetail) {
  const dispatch = useAppDispatch();
  const isFocused = useIsFocused();
  // biome-ignore lint/correctness/useExhaustiveDependencies: shows each change of the document
  useEffect(() => {
    if (isFocused) dispatch(showViewerDocument(id));
  }, [isFocused, document, id, dispatch]);
}

function usePenMode() {
  const pencilMode = useAppSelector(getPencilMode);
  useEffect(
    () =>
      afterInteractions(() => {
        if (typeof pencilMode === 'boolean') void RNPdfcore.setDrawWithFinger(pencilMode);
        else void RNPdfcore.setApplePencilMode(pencilMode);
      }),
    [pencilMode],
  );
}

/** Reloads the annotations after the app was in the background or another screen was open. */
function useSilentReload(annotations: SharedAnnotations) {
  const dispatch = useAppDispatch();
  const isFocused = useIsFocused();
  const appState = useAppStateChange();
  const hadFocus = useRef(false);
  /** By the clock of the device, because `performance.now()` may stand still while a phone sleeps. */
  const awaySince = useRef<number>(undefined);

  useEffect(() => {
    dispatch(setIsOpenViewer(isFocused));
    if (!isFocused) return;
    if (hadFocus.current) {
      if (viewerPlatform.reloadsOnReturn) reloadAnnotationsSilently(annotations);
      dispatch(reconnectAllSockets());
    }
    hadFocus.current = true;
    return () => {
      annotations.isReloadPending = true;
      dispatch(setIsOpenViewer(false));
    };
  }, [isFocused, annotations, dispatch]);

  useEffect(() => {
    if (appState === AppStateStatus.background || appState === AppStateStatus.inactive) {
      awaySince.current ??= Date.now();
      return;
    }
    const wasAwayLong = awaySince.current !== undefined && Date.now() - awaySince.current >= RELOAD_AFTER_MS;
    awaySince.current = undefined;
    if (!wasAwayLong) return;
    annotations.isReloadPending = true;
    void (async () => {
      if (!(await viewerPlatform.sentUserAway(annotations.viewer.current))) reloadAnnotationsSilently(annotations);
    })();
  }, [appState, annotations]);
}

/** Cleans up when the viewer closes. */
function useClosing(session: ViewerSession) {
  const navigation = useNavigation();

  // Saves text that is still being typed, while the viewer and the user's session exist.
  useEffect(() => {
    const endEdits = () => session.viewer.current?.onShowReloadDocumentNotice();
    const stops = [navigation.addListener('beforeRemove', () => void endEdits()), beforeSignOut(endEdits)];
    return () => {
      for (const stop of stops) stop();
    };
  }, [navigation, session]);
  useEffect(() => () => session.end(), [session]);
}

export function useViewerLifecycle(session: ViewerSession) {
  const { annotations, comments, viewer } = session;
  const document = useViewerDocument(viewer);
  const linkType = document.shareSetting?.linkType;
  const userId = useAppSelector(getCurrentUserId);
  // After a sign-out, the document is reopened for the next user.
  const documentId = (userId ?? '') === viewer.openedBy ? document._id : undefined;

  useDocumentRoom(session, documentId);
  // Stars, names and bookmarks aren't events of the room.
  useRefetchOnReconnect(() => documentId && refreshDocument(session));
  useEffect(() => {
    if (documentId) void loadMentionCandidates(comments, documentId);
  }, [comments, documentId]);
  usePenMode();
  useShownDocument(viewer, document);
  useSilentReload(annotations);
  useEffect(() => revertRejectedChanges(session), [session]);
  useEffect(() => (documentId ? trackLocalChanges(annotations) : undefined), [annotations, documentId]);
  useClosing(session);
  useImperativeHandle(
    openViewerRef,
    () => ({ reopen: () => void reopenDocument(session.viewer), signIn: () => session.signIn.open() }),
    [session],
  );
  useCloseGuard(() => mayLeave(session));
  // Ignores the back key on phones, because users hit it by accident while drawing.
  useBackKey(() => isBrowser && pressBackButton(session));

  // biome-ignore lint/correctness/useExhaustiveDependencies: subscribes again when the link type changes
  useEffect(() => (documentId ? subscribeToAccessChanges(session) : undefined), [session, documentId, linkType]);

  useEffect(
    () =>
      afterInteractions(() => {
        if (!viewerPlatform.canSkipRedactionWarning) return;
        const isAskedNoMore = LocalStorageService.getBoolean(StorageKey.isDontShowModelWarningRedactionChange);
        void session.viewer.current?.setIsRedactionProgressAgain(!!isAskedNoMore);
      }),
    [session],
  );
}
