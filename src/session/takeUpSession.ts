import { call, put } from 'redux-saga/effects';
import { renewSelectedOrganization } from '@/organizations/workspaceChoiceSaga';
import {
  type AuthenticationState,
  setAuthenticationState,
  setFinishedSetZurava,
} from '@/state/authentication/authenticationSlice';
import type { UserData } from '@/state/records';
import { typedCall, typedSelect } from '@/state/typedEffects';
import { getHashKeyFromBcrypt } from './getHashKeyFromBcrypt';
import { getSession } from './sharedSessionSaga';
import { chooseWorkspace } from './signInSaga';

/** Stores a session that the service has confirmed. */
export function* storeSession(tokens: Partial<AuthenticationState>, user: UserData) {
  const { xmb } = yield* typedSelect(getSession);
  yield put(
    setAuthenticationState({
      ...tokens,
      fetchTokenSuccess: true,
      currentUser: user,
      // One value serves the whole session.
      xmb: xmb || (yield* typedCall(getHashKeyFromBcrypt, user._id)),
    }),
  );
}

/** A session that is merely checked again keeps the workspace that the person is in. */
export function* settleWorkspace(user: UserData) {
  const { hasChosenWorkspace } = yield* typedSelect(getSession);
  if (!hasChosenWorkspace) {
    yield put(chooseWorkspace(user));
    return;
  }
  yield put(setFinishedSetZurava(true));
  yield call(renewSelectedOrganization);
}
