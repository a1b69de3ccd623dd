import { put } from 'redux-saga/effects';
import { isDownloading } from '@/cloud/enqueueCloudFile';
import { GoogleService } from '@/cloud/googleService';
import { isPackagedFile } from '@/platform/files/copyPackagedImage';
import { fileStore } from '@/platform/files/fileStore';
import { findFoldersOfOtherTabs } from '@/platform/files/temporaryFolder';
import { END_SESSION_FAILED, type EndSessionError } from '@/platform/signIn/authBrowser.types';
import { Crashlog, Crashlytics, RNSentry } from '@/services/errors/crashlog';
import { extractError } from '@/services/errors/extractError';
import { handleError } from '@/services/errors/handleError';
import { stopAllLoading } from '@/services/requests/loading';
import { socket } from '@/services/socket/socketClient';
import { TRACKING_EVENT } from '@/services/tracking/trackingConstants';
import { TrackingEvent } from '@/services/tracking/trackingEvent';
import { setLoadingApp } from '@/state/app/appSlice';
import {
  getCurrentUser,
  getCurrentUserId,
  getGoogleDriveToken,
  getIdTokenState,
} from '@/state/authentication/authenticationSelectors';
import { signOut, type signOutAllServices } from '@/state/authentication/authenticationSlice';
import { runSignOutCleanups } from '@/state/authentication/beforeSignOut';
import { saveNow } from '@/state/authentication/savedSession';
import { LocalStorageService } from '@/state/localStorageService';
import { typedCall, typedSelect } from '@/state/typedEffects';
import { UploadComponentRef } from '@/upload/uploadComponentRef';
import { unsubscribeFirebaseMessage } from './authenticationApi';
import { TavixAuthService } from './tavixAuthService';

/** Signs out of third-party services. If one fails, the others still run. */
async function signOutOfExternalServices(userId?: string, googleToken?: string) {
  const cleanUps = [
    userId && unsubscribeFirebaseMessage(userId),
    googleToken && GoogleService.signOutGoogle(googleToken),
  ];
  for (const result of await Promise.allSettled(cleanUps)) {
    if (result.status === 'rejected') Crashlog.reportError(result.reason);
  }
}

function* endProviderSession(idToken: string) {
  try {
    yield* typedCall(TavixAuthService.signOut, idToken);
    return true;
  } catch (error) {
    const { deletedAt } = yield* typedSelect(getCurrentUser);
    // The provider can't sign anyone in to a deleted account.
    if (deletedAt || extractError(error).code !== END_SESSION_FAILED) return true;
    if (!(error as EndSessionError).wasCancelled) {
      handleError({ error, customMessage: 'You could not be signed out. Please try again!' });
    }
    return false;
  }
}

export function* signOutAllServicesSaga({ payload }: ReturnType<typeof signOutAllServices>) {
  const idToken = payload.idToken || (yield* typedSelect(getIdTokenState));
  const userId = yield* typedSelect(getCurrentUserId);
  const googleToken = yield* typedSelect(getGoogleDriveToken);
  // Stop if the provider's session is still open: it would sign in the next user of this device as this one.
  if (payload.logOutOrySession && idToken && !(yield* endProviderSession(idToken))) return;
  yield* typedCall(runSignOutCleanups);
  yield put(signOut());
  // Not awaited: if one hangs, the callback below could run after another user has signed in.
  signOutOfExternalServices(userId, googleToken);
  payload.callBackSuccess?.();
}

/** Deletes cached files, except the app's own and those needed by paused uploads, running downloads or other tabs. */
async function clearCache() {
  const files = await fileStore.list(fileStore.cacheDirectory);
  const foreign = await findFoldersOfOtherTabs();
  const needed = new Set(UploadComponentRef.current?.getLocalCopies());
  const isNeeded = (uri: string) =>
    isPackagedFile(uri) || needed.has(uri) || isDownloading(uri) || foreign.some((folder) => uri.startsWith(folder));
  await Promise.all(files.filter(({ uri }) => !isNeeded(uri)).map(({ uri }) => fileStore.remove(uri)));
}

/** Removes the user's data that is stored outside the Redux state. */
export function* signOutSaga() {
  stopAllLoading(setLoadingApp);
  yield put(saveNow());
  clearCache().catch(Crashlog.reportError);
  // Reconnect, because the current connection is still authenticated as this user.
  socket.startConnectionWithQuery();
  LocalStorageService.removeAllKeyWhenSignOut();
  RNSentry.setUser(null);
  yield* typedCall(() => TrackingEvent.logEvent(TRACKING_EVENT.USER_SIGN_OUT));
  Crashlytics.logOut();
}
