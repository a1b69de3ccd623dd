import { buffers, eventChannel } from 'redux-saga';
import { put, takeLatest } from 'redux-saga/effects';
import { ModalSessionExpireService } from '@/services/dialogs/modalSessionExpireService';
import {
  reassertSession,
  setAuthenticationState,
  signOut,
  verifyToken,
} from '@/state/authentication/authenticationSlice';
import type { AuthenticationState } from '@/state/authentication/authenticationState';
import { runSignOutCleanups } from '@/state/authentication/beforeSignOut';
import {
  compareSessions,
  onSavedSessionChange,
  readSavedSession,
  type SavedSession,
  saveNow,
} from '@/state/authentication/savedSession';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import type { RootState } from '@/state/rootReducer';
import { safely } from '@/state/rootSaga';
import { typedCall, typedSelect } from '@/state/typedEffects';

export const getSession = (state: RootState): AuthenticationState => state.authentication;

/** Ends the session of a user whose place another one takes. */
export function* leaveSession(endedAt?: string) {
  yield* typedCall(runSignOutCleanups);
  // Close all screens: an open document would survive the sign-out, and other screens a change of user.
  NavigationService.reset(RouteName.HOME);
  yield put(signOut(endedAt));
}

function* applySavedSession({
  accessToken,
  refreshToken,
  idToken,
  currentUser,
  xmb,
  lastTimeGetNewRefreshToken,
}: SavedSession) {
  const own = yield* typedSelect(getSession);
  const isOtherPerson = own.currentUser._id !== currentUser?._id;
  if (!refreshToken || (isOtherPerson && own.refreshToken)) yield* leaveSession(lastTimeGetNewRefreshToken);
  if (!refreshToken) return;
  yield put(
    setAuthenticationState({ accessToken, refreshToken, idToken, currentUser, xmb, lastTimeGetNewRefreshToken }),
  );
  ModalSessionExpireService.hide();
  if (isOtherPerson) yield put(verifyToken());
}

/** Syncs the session with the one saved by other browser tabs. Returns true if a newer one was applied here. */
export function* syncSavedSession() {
  const saved = yield* typedCall(readSavedSession);
  const verdict = compareSessions(yield* typedSelect(getSession), saved);
  if (verdict === 'saved') yield* applySavedSession(saved);
  if (verdict === 'own') {
    yield put(reassertSession());
    yield put(saveNow());
  }
  return verdict === 'saved';
}

export function* sharedSessionSagas() {
  const changes = eventChannel<true>((emit) => onSavedSessionChange(() => emit(true)), buffers.sliding(1));
  yield takeLatest(changes, safely(syncSavedSession));
}
