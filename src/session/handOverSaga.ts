import type { PayloadAction } from '@reduxjs/toolkit';
import { delay, put } from 'redux-saga/effects';
import { extractError } from '@/services/extractError';
import { setLoadingApp } from '@/state/app/appSlice';
import {
  authenticationFail,
  type autoSignInWithCredentialsFromOpenGoogle,
  Flow,
  setAuthenticationState,
  startAuthentication,
  verifyToken,
} from '@/state/authentication/authenticationSlice';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { typedCall } from '@/state/typedEffects';
import { queryVerifyToken } from './authenticationApi';
import { checkDomainBlocked } from './checkDomainBlocked';
import { getHashKeyFromBcrypt } from './getHashKeyFromBcrypt';
import { chooseWorkspace, SESSION_PAUSE, trackSignIn } from './signInSaga';

type HandOver = ReturnType<typeof autoSignInWithCredentialsFromOpenGoogle>['payload'];

/** Signs in with what the cloud drive's page handed over, and opens the document that was chosen there. */
export function* autoSignInWithCredentialsFromOpenGoogleSaga({ payload }: PayloadAction<HandOver>) {
  try {
    yield put(setLoadingApp(true));
    yield put(startAuthentication());
    yield delay(SESSION_PAUSE);
    const xmb = yield* typedCall(getHashKeyFromBcrypt, payload.userId);
    yield put(
      setAuthenticationState({
        accessToken: payload.token,
        fetchTokenSuccess: true,
        refreshToken: payload.refreshToken,
        googleAccessToken: payload.googleAccessToken,
        googleEmail: payload.email,
        xmb,
      }),
    );
    yield delay(SESSION_PAUSE);
    const answer = yield* typedCall(queryVerifyToken);
    if (!answer) throw new Error('The session was answered without a person');
    const { user } = answer.verifyToken;
    yield put(setLoadingApp(false));
    yield put(setAuthenticationState({ currentUser: user }));
    yield delay(SESSION_PAUSE);
    yield put(chooseWorkspace(user));
    NavigationService.navigate(RouteName.DOCUMENT_LOADING, { documentId: payload.documentId, fromGoogle: true });
    checkDomainBlocked(payload.email);
    yield* typedCall(trackSignIn, user, Flow.Google);
  } catch (error) {
    yield put(setLoadingApp(false));
    yield put(authenticationFail(extractError(error)));
    // The handed-over session is stored: checked again, it either holds or ends.
    yield put(verifyToken());
  }
}
