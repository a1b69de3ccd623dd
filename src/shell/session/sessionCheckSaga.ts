/*
 * Checks the session with the service and renews it when the check is refused. Both requests wait
 * for a connection, are repeated while the service can't be reached, and are dropped when a
 * sign-out arrives. A passed check stores the token and user and then settles the workspace; a
 * refused one ends in a notice, a sign-out or a dispatched `getRefreshToken`. Renewal runs under a
 * named lock, and one that is refused signs out and shows the expired-session notice, unless a
 * saved session can be followed. Check and renewal hand over to each other through actions.
 */
import { call, delay, put, race, take } from 'redux-saga/effects';
import { renewSelectedOrganization } from '@/organizations/workspaceChoiceSaga';
import { openExternalLink } from '@/platform/externalLinks';
import { CONTACT_SUPPORT } from '@/platform/externalPages';
import { acquireLock } from '@/platform/lock';
import { AccessRestrictionService } from '@/services/dialogs/accessRestrictionService';
import { AlertService } from '@/services/dialogs/alertService';
import { ModalInternalErrorService } from '@/services/dialogs/modalInternalErrorService';
import { ModalSessionExpireService } from '@/services/dialogs/modalSessionExpireService';
import { ERROR_CODE, STATUS_CODE } from '@/services/errorTables';
import { extractError } from '@/services/extractError';
import { getRefreshTokenApi, queryVerifyToken } from '@/services/session/authenticationApi';
import { checkDomainBlocked } from '@/services/session/checkDomainBlocked';
import { getHashKeyFromBcrypt } from '@/services/session/getHashKeyFromBcrypt';
import { getIsConnectInternet, getShowInternalErrorState } from '@/state/app/appSelectors';
import { changeStatusConnected } from '@/state/app/appSlice';
import {
  authenticationFail,
  getRefreshToken,
  LoadingGetLastAccessedOrgState,
  setAuthenticationState,
  setFinishedSetZurava,
  setLoadingGetLastAccessedOrg,
  signOut,
  signOutAllServices,
  startAuthentication,
  verifyToken,
} from '@/state/authentication/authenticationSlice';
import type { ExtractedError, UserData } from '@/state/records';
import { typedCall, typedSelect } from '@/state/typedEffects';
import { ImageAssets } from '@/ui/images/imageAssets';
import { followSavedSession, getSession } from './sharedSessionSaga';
import { chooseWorkspace, SESSION_PAUSE } from './signInSaga';

const FIRST_PAUSE = 1000;
const LONGEST_PAUSE = 30_000;
/** How long the internal-error notice stays before the session is tried again, in milliseconds. */
const NOTICE_PAUSE = 3000;

/**
 * Either an answer or a failure. The unused key is typed `undefined`, so testing `failure` tells
 * TypeScript which one it holds.
 */
type Outcome<Answer> = { answer: Answer; failure?: undefined } | { answer?: undefined; failure: ExtractedError };

/**
 * Looks at the state before waiting, or a connection that is already up would go unnoticed. The
 * state is read again after each action, since the action alone doesn't prove a connection.
 */
function* untilConnected() {
  while (!(yield* typedSelect(getIsConnectInternet))) yield take(changeStatusConnected.type);
}

/**
 * Repeats a request that didn't reach the service, ever more slowly. The lists wait for a checked session, so giving up
 * would leave their placeholders up for good.
 */
function* reachService<Answer>(request: () => Promise<Answer>): Generator<unknown, Outcome<Answer>, never> {
  // The pauses are 1, 2, 4, 8 and 16 seconds; the next would be 32 and is held at 30, as are the
  // later ones.
  for (let pause = FIRST_PAUSE; ; pause = Math.min(2 * pause, LONGEST_PAUSE)) {
    yield* untilConnected();
    try {
      return { answer: yield* typedCall(request) };
    } catch (error) {
      const failure = extractError(error);
      // Only status 0 is repeated, and a blocked IP address ends the loop even with that status.
      // Other failures go back to the caller, who decides what they mean.
      if (failure.statusCode !== 0 || failure.code === ERROR_CODE.INVALID_IP_ADDRESS) return { failure };
    }
    yield delay(pause);
  }
}

/** One value serves the whole session, so a new one is only computed while there is none. */
function* findXmb(user: UserData) {
  const { xmb } = yield* typedSelect(getSession);
  // The empty object adds nothing when spread, so the stored `xmb` isn't overwritten.
  return xmb ? {} : { xmb: yield* typedCall(getHashKeyFromBcrypt, user._id) };
}

/** A session that is merely checked again keeps the workspace that the person is in. */
function* settleWorkspace(user: UserData) {
  const { hasChosenWorkspace } = yield* typedSelect(getSession);
  if (!hasChosenWorkspace) {
    yield put(chooseWorkspace(user));
    return;
  }
  yield put(setFinishedSetZurava(true));
  yield call(renewSelectedOrganization);
}

const tellDeletedAccount = () =>
  AlertService.show({
    image: ImageAssets.TOAST_WARNING,
    title: 'Oops, your access permission has been expired',
    content: 'Your account has been deleted. For details, ',
    textUnderline: 'Contact support.',
    onPressUnderLine: () => openExternalLink(CONTACT_SUPPORT),
    labelButtonNo: 'Ok',
  });

const ACCOUNT_GONE: string[] = [ERROR_CODE.USER_NOT_FOUND, ERROR_CODE.UNAUTHORIZED, ERROR_CODE.NOT_FOUND];

/**
 * The cases are tried in order, and whatever none of them claims leads to a renewal. An account
 * code alone isn't enough to report a deleted account: without `deletedAt` on the stored user,
 * `USER_NOT_FOUND` also ends in a renewal.
 */
function* reactToRefusal({ code, statusCode }: ExtractedError) {
  const { currentUser } = yield* typedSelect(getSession);
  if (code === ERROR_CODE.INVALID_IP_ADDRESS) {
    AccessRestrictionService.show();
  } else if (statusCode === STATUS_CODE.UNPROCESSABLE_ENTITY) {
    yield put(signOutAllServices({ logOutOrySession: false }));
    // Nothing checks the session of somebody signed out, and the notice has no way out of its own.
    yield delay(NOTICE_PAUSE);
    ModalInternalErrorService.hide();
  } else if (ACCOUNT_GONE.includes(code) && currentUser.deletedAt) {
    yield put(signOutAllServices({ logOutOrySession: true }));
    tellDeletedAccount();
  } else {
    yield put(getRefreshToken());
  }
}

export function* verifyTokenSaga() {
  yield* untilConnected();
  yield put(startAuthentication());
  // If the sign-out wins, `reachService` is cancelled and `outcome` is undefined, so no late
  // answer can store a session afterwards.
  const { outcome }: { outcome?: Outcome<Awaited<ReturnType<typeof queryVerifyToken>>> } = yield race({
    outcome: call(reachService, queryVerifyToken),
    signOut: take(signOut.type),
  });
  if (outcome?.failure) {
    yield* reactToRefusal(outcome.failure);
    return;
  }
  ModalInternalErrorService.hide();
  const session = outcome?.answer?.verifyToken;
  if (!session) return;
  const { token, user } = session;
  yield put(
    setAuthenticationState({
      accessToken: token,
      fetchTokenSuccess: true,
      currentUser: user,
      ...(yield* findXmb(user)),
    }),
  );
  yield put(setLoadingGetLastAccessedOrg(LoadingGetLastAccessedOrgState.INPROGRESS));
  checkDomainBlocked(user.email);
  yield* settleWorkspace(user);
}

async function renewSession(refreshToken: string) {
  const { accessToken, refreshToken: nextToken, userData } = (await getRefreshTokenApi(refreshToken)).data;
  // An incomplete answer becomes an error, so `reachService` handles it like a failed request and
  // no half session is stored.
  if (!accessToken || !nextToken || !userData) throw new Error('The renewal was answered without a session');
  return { accessToken, refreshToken: nextToken, userData };
}

function* renew(refreshToken: string) {
  const { outcome }: { outcome?: Outcome<Awaited<ReturnType<typeof renewSession>>> } = yield race({
    outcome: call(reachService, () => renewSession(refreshToken)),
    signOut: take(signOut.type),
  });
  if (!outcome) return undefined;
  if (outcome.failure) {
    // Tried before signing out: when it returns true, the session is checked again and nobody is
    // signed out here.
    if (yield* followSavedSession()) {
      yield put(verifyToken());
      return undefined;
    }
    yield put(signOutAllServices({ logOutOrySession: false }));
    yield put(authenticationFail(outcome.failure));
    ModalSessionExpireService.show();
    return undefined;
  }
  const { accessToken, refreshToken: nextToken, userData } = outcome.answer;
  yield put(
    setAuthenticationState({
      accessToken,
      fetchTokenSuccess: true,
      refreshToken: nextToken,
      currentUser: userData,
      ...(yield* findXmb(userData)),
    }),
  );
  return userData;
}

/** A refresh token renews a session once: two renewals, of this tab or of two, go one after the other. */
function* renewInTurn() {
  // Remembered before waiting for the lock. Suppose two renewals start with token A: the first
  // stores B, and the second, once it holds the lock, finds B instead of A and stops without
  // sending a request.
  const asked = (yield* typedSelect(getSession)).refreshToken;
  const release = yield* typedCall(acquireLock, 'session-renewal');
  try {
    const { refreshToken } = yield* typedSelect(getSession);
    if (refreshToken !== asked) return undefined;
    if (yield* followSavedSession()) {
      yield put(verifyToken());
      return undefined;
    }
    if (refreshToken) return yield* renew(refreshToken);
    yield put(signOutAllServices({ logOutOrySession: false }));
    return undefined;
  } finally {
    // In `finally`, so the lock is also freed when the saga fails or is cancelled; otherwise the
    // next renewal could be left waiting.
    release();
  }
}

/**
 * `renewInTurn` has released the lock by the time the workspace is settled, so the pauses here
 * hold up no other renewal. Without a user, nothing was renewed and there is nothing to settle.
 */
export function* getRefreshTokenSaga() {
  const user = yield* renewInTurn();
  if (!user) return;
  yield delay(SESSION_PAUSE);
  yield* settleWorkspace(user);
  if (!(yield* typedSelect(getShowInternalErrorState))) return;
  // The check itself had failed at the service: its notice goes with the next one that gets through.
  yield delay(NOTICE_PAUSE);
  yield put(verifyToken());
}
