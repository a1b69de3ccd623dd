import { call, put } from 'redux-saga/effects';
import { refreshSelectedOrganization } from '@/organizations/workspaceChoiceSaga';
import {
  reopenWorkspaceChoice,
  setAuthenticationState,
  setFinishedSetZurava,
} from '@/state/authentication/authenticationSlice';
import type { AuthenticationState } from '@/state/authentication/authenticationState';
import { isUserInNewAuthenTestingScope } from '@/state/authentication/newSignUpRule';
import type { UserData } from '@/state/records';
import { typedCall, typedSelect } from '@/state/typedEffects';
import { getHashKeyFromBcrypt } from './getHashKeyFromBcrypt';
import { getSession } from './sharedSessionSaga';
import { chooseWorkspace } from './signInSaga';

export function* storeSession(tokens: Partial<AuthenticationState>, user: UserData) {
  const { xmb, currentUser, organizationSelect } = yield* typedSelect(getSession);
  // The user has joined a Zurava or was accepted into one, but hasn't opened it yet.
  if (user.hasJoinedOrg && !organizationSelect && isUserInNewAuthenTestingScope(currentUser)) {
    yield put(reopenWorkspaceChoice());
  }
  yield put(
    setAuthenticationState({
      ...tokens,
      fetchTokenSuccess: true,
      currentUser: user,
      // Computed only once per session.
      xmb: xmb || (yield* typedCall(getHashKeyFromBcrypt, user._id)),
    }),
  );
}

/** Chooses a workspace after sign-in. Later session checks keep the current one. */
export function* restoreWorkspace(user: UserData) {
  const { hasChosenWorkspace } = yield* typedSelect(getSession);
  if (!hasChosenWorkspace) {
    yield put(chooseWorkspace(user));
    return;
  }
  yield put(setFinishedSetZurava(true));
  yield call(refreshSelectedOrganization);
}
