import { call, delay, put, race, take } from 'redux-saga/effects';
import { AccessRestrictionService } from '@/services/dialogs/accessRestrictionService';
import { ModalInternalErrorService } from '@/services/dialogs/modalInternalErrorService';
import { ERROR_CODE, STATUS_CODE } from '@/services/errorTables';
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
import { queryVerifyToken } from './authenticationApi';
import { checkDomainBlocked } from './checkDomainBlocked';
import { reachService, untilConnected } from './reachService';
import { getSession } from './sharedSessionSaga';
import { settleWorkspace, storeSession } from './takeUpSession';
import { tellDeletedAccount } from './tellDeactivated';

/** How long the internal-error notice stays when nothing else takes it away, in milliseconds. */
export const NOTICE_TIME = 3000;

const ACCOUNT_GONE: string[] = [ERROR_CODE.USER_NOT_FOUND, ERROR_CODE.UNAUTHORIZED, ERROR_CODE.NOT_FOUND];

function* reactToRefusal({ code, statusCode }: ExtractedError) {
  const { currentUser } = yield* typedSelect(getSession);
  if (code === ERROR_CODE.INVALID_IP_ADDRESS) {
    AccessRestrictionService.show();
  } else if (statusCode === STATUS_CODE.UNPROCESSABLE_ENTITY) {
    yield put(signOutAllServices({ logOutOrySession: false }));
    // Nothing checks the session of somebody signed out, and the notice has no way out of its own.
    yield delay(NOTICE_TIME);
    ModalInternalErrorService.hide();
  } else if (ACCOUNT_GONE.includes(code) && currentUser.deletedAt) {
    yield put(signOutAllServices({ logOutOrySession: true }));
    tellDeletedAccount();
  } else {
    yield put(getRefreshToken());
  }
}

/** Gives the refusal, if there is one. */
function* checkSession() {
  const { answer, failure } = yield* reachService(queryVerifyToken);
  if (failure) return failure;
  ModalInternalErrorService.hide();
  const { token, user } = answer.verifyToken;
  yield* storeSession({ accessToken: token }, user);
  yield put(setLoadingGetLastAccessedOrg(LoadingGetLastAccessedOrgState.INPROGRESS));
  checkDomainBlocked(user.email);
  yield* settleWorkspace(user);
  return undefined;
}

export function* verifyTokenSaga() {
  yield* untilConnected();
  yield put(startAuthentication());
  const { refusal, signedOut }: { refusal?: ExtractedError; signedOut?: object } = yield race({
    refusal: call(checkSession),
    signedOut: take(signOut.type),
  });
  if (signedOut) ModalInternalErrorService.hide();
  if (refusal) yield* reactToRefusal(refusal);
}
