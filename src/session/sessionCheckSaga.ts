import { call, put, race, take } from 'redux-saga/effects';
import { AccessRestrictionService } from '@/services/dialogs/accessRestrictionService';
import { ERROR_CODE, STATUS_CODE } from '@/services/errors/errorTables';
import { LoadingGetLastAccessedOrgState } from '@/state/authentication/authenticationEnums';
import {
  getRefreshToken,
  setLoadingGetLastAccessedOrg,
  signOut,
  signOutAllServices,
  startAuthentication,
} from '@/state/authentication/authenticationSlice';
import type { ExtractedError } from '@/state/records';
import { typedSelect } from '@/state/typedEffects';
import { showAccountDeleted } from './accountAlerts';
import { queryVerifyToken } from './authenticationApi';
import { checkDomainBlocked } from './checkDomainBlocked';
import { retryUntilReached, waitForConnection } from './retryUntilReached';
import { getSession } from './sharedSessionSaga';
import { restoreWorkspace, storeSession } from './storeSession';

const ACCOUNT_GONE: string[] = [ERROR_CODE.USER_NOT_FOUND, ERROR_CODE.UNAUTHORIZED, ERROR_CODE.NOT_FOUND];

function* handleRejection({ code, statusCode }: ExtractedError) {
  const { currentUser } = yield* typedSelect(getSession);
  if (code === ERROR_CODE.INVALID_IP_ADDRESS) {
    AccessRestrictionService.show();
  } else if (statusCode === STATUS_CODE.UNPROCESSABLE_ENTITY) {
    yield put(signOutAllServices({ logOutOrySession: false }));
  } else if (ACCOUNT_GONE.includes(code) && currentUser.deletedAt) {
    yield put(signOutAllServices({ logOutOrySession: true }));
    showAccountDeleted();
  } else {
    yield put(getRefreshToken());
  }
}

/** Returns the error if the server rejects the session. */
function* checkSession() {
  const { currentUser: userBefore } = yield* typedSelect(getSession);
  const { response, failure } = yield* retryUntilReached(queryVerifyToken);
  if (failure) return failure;
  const { token, user } = response.verifyToken;
  const { currentUser } = yield* typedSelect(getSession);
  // The user may have joined their first Zurava after the server had read their record.
  const hasJustJoined = !userBefore.hasJoinedOrg && currentUser.hasJoinedOrg;
  yield* storeSession({ accessToken: token }, hasJustJoined ? { ...user, hasJoinedOrg: true } : user);
  yield put(setLoadingGetLastAccessedOrg(LoadingGetLastAccessedOrgState.INPROGRESS));
  checkDomainBlocked(user.email);
  yield* restoreWorkspace(user);
  return undefined;
}

export function* verifyTokenSaga() {
  yield* waitForConnection();
  yield put(startAuthentication());
  const { rejection }: { rejection?: ExtractedError } = yield race({
    rejection: call(checkSession),
    signedOut: take(signOut.type),
  });
  if (rejection) yield* handleRejection(rejection);
}
