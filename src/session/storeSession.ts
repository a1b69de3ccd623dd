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

/** Stores a session that the service has confirmed. */
export function* storeSession(tokens: Partial<AuthenticationState>, user: UserData) {
  const { xmb, currentUser, organizationSelect } = yield* typedSelect(getSession);
  // Joined, or let in by a colleague, without having entered yet.
  if (user.hasJoinedOrg && !organizationSelect && isUserInNewAuthenTestingScope(currentUser)) {
    yield put(reopenWorkspaceChoice());
  }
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
export function* restoreWorkspace(user: UserData) {
  const { hasChosenWorkspace } = yield* typedSelect(getSession);
  if (!hasChosenWorkspace) {
    yield put(chooseWorkspace(user));
    return;
  }
  yield put(setFinishedSetZurava(true));
  yield call(refreshSelectedOrganization);
}
