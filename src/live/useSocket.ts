/*
 * Ties the socket to the signed-in session. One effect registers the session listeners for each
 * user, another starts the connection once both tokens, a user ID and the verified state are
 * present, and again when one of them changes. The listeners call the handlers through a ref, so
 * they run those of the latest render without being registered anew.
 */
import { useEffect, useRef } from 'react';
import { AlertService } from '@/services/dialogs/alertService';
import { ModalSessionExpireService } from '@/services/dialogs/modalSessionExpireService';
import { socket } from '@/services/socket/socketClient';
import { SocketEvent } from '@/services/socket/socketEvent';
import { dispatch, getState } from '@/services/storeAccess';
import { showAccountDeactivated } from '@/session/accountAlerts';
import { useControlUserInfo } from '@/session/useControlUserInfo';
import {
  getAccessToken,
  getCurrentUserId,
  getFetchTokenSuccessState,
  getRefreshTokenState,
} from '@/state/authentication/authenticationSelectors';
import { verifyToken } from '@/state/authentication/authenticationSlice';
import { useAppSelector } from '@/state/storeHooks';
import { addSocketsOn, reconnectAllSockets, removeSockets } from '@/state/websocket/websocketSlice';
import { useGoogleSignInNotice } from './useGoogleSignInNotice';

/**
 * Reads the store when an event arrives, so the handlers compare with the user of that moment, not
 * of their render.
 */
const signedInUserId = () => getState().authentication.currentUser._id;

/** Events with which the server ends or changes the session. */
function useSessionEvents() {
  const { handleSignOut } = useControlUserInfo();
  const googleNotice = useGoogleSignInNotice();

  return {
    [SocketEvent.FORCE_LOGOUT_SOCKET](userId: string) {
      if (userId === signedInUserId()) {
        handleSignOut();
        AlertService.show({ title: 'Alert', content: 'Session Expired!' });
      }
    },
    [SocketEvent.USER_LOGOUT]() {
      // A pending Google notice has its own button for signing out, so this event must not sign
      // the user out before it.
      if (signedInUserId() && !googleNotice.isPending) {
        ModalSessionExpireService.show();
        handleSignOut();
      }
    },
    [SocketEvent.DE_ACTIVE_USER_ACCOUNT](userId: string) {
      if (userId === signedInUserId()) showAccountDeactivated();
    },
    [SocketEvent.ENABLE_GOOGLE_SIGN_IN_SUCCESS]: googleNotice.announce,
  };
}

type SessionEvent = keyof ReturnType<typeof useSessionEvents>;

/**
 * Only the keys listed here get a listener, so a new handler above needs an entry too.
 */
const SESSION_EVENTS: SessionEvent[] = [
  SocketEvent.FORCE_LOGOUT_SOCKET,
  SocketEvent.USER_LOGOUT,
  SocketEvent.DE_ACTIVE_USER_ACCOUNT,
  SocketEvent.ENABLE_GOOGLE_SIGN_IN_SUCCESS,
];

/** Reconnects whenever the session has changed and is verified. */
export function useSocket() {
  const accessToken = useAppSelector(getAccessToken);
  const refreshToken = useAppSelector(getRefreshTokenState);
  const userId = useAppSelector(getCurrentUserId);
  const isVerified = useAppSelector(getFetchTokenSuccessState);
  const sessionEvents = useSessionEvents();
  const latest = useRef(sessionEvents);
  const checkedFor = useRef<string>(undefined);
  useEffect(() => {
    latest.current = sessionEvents;
  });

  // In the background the session counts as unverified. What the server says about it then must not get lost.
  useEffect(() => {
    if (!userId) return;
    dispatch(addSocketsOn(SESSION_EVENTS.map((key) => ({ key, callBack: (id) => latest.current[key](id) }))));
    return () => {
      dispatch(removeSockets(SESSION_EVENTS));
    };
  }, [userId]);

  useEffect(() => {
    // Losing the verified state ends here and leaves a running connection alone. When it returns,
    // the effect connects again.
    if (!accessToken || !refreshToken || !userId || !isVerified) {
      return;
    }
    socket.onRejected = () => {
      // Only once per session, because a successful check reconnects and might be rejected again.
      if (checkedFor.current !== refreshToken) dispatch(verifyToken());
      // If token A is rejected twice, only the first rejection dispatches `verifyToken`. After a
      // change to token B, the next one does so again.
      checkedFor.current = refreshToken;
    };
    socket.startConnectionWithQuery();
    // The previous connection's listeners are gone.
    dispatch(reconnectAllSockets());
  }, [accessToken, refreshToken, userId, isVerified]);
}
