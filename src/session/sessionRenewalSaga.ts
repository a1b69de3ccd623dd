import { call, delay, put, race, take } from 'redux-saga/effects';
import { acquireLock } from '@/platform/basics/lock';
import { ModalSessionExpireService } from '@/services/dialogs/modalSessionExpireService';
import { ERROR_CODE } from '@/services/errors/errorTables';
import { RejectedError } from '@/services/requests/rejection';
import { dispatch } from '@/services/storeAccess';
import {
  authenticationFail,
  signOut,
  signOutAllServices,
  verifyToken,
} from '@/state/authentication/authenticationSlice';
import type { ExtractedError, UserData } from '@/state/records';
import { type SagaGenerator, typedCall, typedSelect } from '@/state/typedEffects';
import { showAccountDeleted } from './accountAlerts';
import { getRefreshTokenApi } from './authenticationApi';
import { retryUntilReached } from './retryUntilReached';
import { getSession, syncSavedSession } from './sharedSessionSaga';
import { SESSION_RENDER_DELAY_MS } from './signInSaga';
import { restoreWorkspace, storeSession } from './storeSession';

async function requestRenewal(spentToken: string) {
  const { accessToken, refreshToken, userData } = (await getRefreshTokenApi(spentToken)).data;
  if (!accessToken || !refreshToken || !userData) throw new RejectedError();
  return { accessToken, refreshToken, userData };
}

interface Renewal {
  /** Set if the session was renewed. */
  user?: UserData;
  rejection?: ExtractedError;
}

function* renew(spentToken: string): SagaGenerator<Renewal> {
  const { response, failure } = yield* retryUntilReached(() => requestRenewal(spentToken));
  if (failure) return { rejection: failure };
  const { userData, ...tokens } = response;
  yield* storeSession(tokens, userData);
  return { user: userData };
}

function* endSession(refusal: ExtractedError) {
  // Wait for the sign-out: it resets the error, and a reload before it has finished would restore the old session.
  const callBackSuccess = () => {
    dispatch(authenticationFail(refusal));
    if (refusal.code === ERROR_CODE.USER_NOT_FOUND) showAccountDeleted();
    else ModalSessionExpireService.show();
  };
  yield put(signOutAllServices({ logOutOrySession: false, callBackSuccess }));
}

/** Returns true if another browser tab has renewed the session. The renewed session is then checked here. */
function* hasRenewalOfOtherTab() {
  const isRenewed = yield* syncSavedSession();
  if (isRenewed) yield put(verifyToken());
  return isRenewed;
}

/** Renews the session under a lock shared by all browser tabs, because a refresh token can only be used once. */
function* renewExclusively() {
  const asked = (yield* typedSelect(getSession)).refreshToken;
  const release = yield* typedCall(acquireLock, 'session-renewal');
  try {
    const { refreshToken } = yield* typedSelect(getSession);
    if (refreshToken !== asked || (yield* hasRenewalOfOtherTab())) return undefined;
    if (!refreshToken) {
      yield put(signOutAllServices({ logOutOrySession: false }));
      return undefined;
    }
    const { renewal }: { renewal?: Renewal } = yield race({
      renewal: call(renew, refreshToken),
      signedOut: take(signOut.type),
    });
    if (renewal?.rejection && !(yield* hasRenewalOfOtherTab())) yield* endSession(renewal.rejection);
    return renewal?.user;
  } finally {
    release();
  }
}

export function* getRefreshTokenSaga() {
  const user = yield* renewExclusively();
  if (!user) return;
  yield delay(SESSION_RENDER_DELAY_MS);
  yield* restoreWorkspace(user);
}
