import { call, delay, put } from 'redux-saga/effects';
import { ModalSessionExpireService } from '@/services/dialogs/modalSessionExpireService';
import { extractError } from '@/services/errors/extractError';
import { withAppLoading } from '@/services/requests/sagaDecorators';
import { Flow } from '@/state/authentication/authenticationEnums';
import {
  authenticationFail,
  type autoSignInWithCredentialsFromOpenGoogle,
  setAuthenticationState,
  startAuthentication,
  verifyToken,
} from '@/state/authentication/authenticationSlice';
import { RouteName } from '@/state/navigation/routeName';
import type { UserData } from '@/state/records';
import { type SagaGenerator, typedCall } from '@/state/typedEffects';
import { openFromOutside } from '@/ui/openFromOutside';
import { queryVerifyToken } from './authenticationApi';
import { checkDomainBlocked } from './checkDomainBlocked';
import { getHashKeyFromBcrypt } from './getHashKeyFromBcrypt';
import { chooseWorkspace, SESSION_RENDER_DELAY_MS, trackSignIn } from './signInSaga';

type DriveCredentials = ReturnType<typeof autoSignInWithCredentialsFromOpenGoogle>['payload'];

const signInWithDriveCredentials = withAppLoading(function* takeUpUnderOverlay(
  handOver: DriveCredentials,
): SagaGenerator<UserData> {
  yield put(startAuthentication());
  yield delay(SESSION_RENDER_DELAY_MS);
  const xmb = yield* typedCall(getHashKeyFromBcrypt, handOver.userId);
  yield put(
    setAuthenticationState({
      accessToken: handOver.token,
      fetchTokenSuccess: true,
      refreshToken: handOver.refreshToken,
      googleAccessToken: handOver.googleAccessToken,
      googleEmail: handOver.email,
      xmb,
    }),
  );
  yield delay(SESSION_RENDER_DELAY_MS);
  return (yield* typedCall(queryVerifyToken)).verifyToken.user;
});

/** Signs in with the credentials from Google Drive and opens the document that the user has chosen there. */
export function* autoSignInWithCredentialsFromOpenGoogleSaga({
  payload,
}: ReturnType<typeof autoSignInWithCredentialsFromOpenGoogle>) {
  try {
    const user: UserData = yield call(signInWithDriveCredentials, payload);
    yield put(setAuthenticationState({ currentUser: user }));
    ModalSessionExpireService.hide();
    yield delay(SESSION_RENDER_DELAY_MS);
    yield put(chooseWorkspace(user));
    void openFromOutside(RouteName.DOCUMENT_LOADING, { documentId: payload.documentId, fromGoogle: true });
    checkDomainBlocked(payload.email);
    yield* typedCall(trackSignIn, user, Flow.Google);
  } catch (error) {
    yield put(authenticationFail(extractError(error)));
    // The new session may already be stored, so check whether it is valid.
    yield put(verifyToken());
  }
}
