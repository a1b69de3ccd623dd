import { fork, takeEvery, takeLatest } from 'redux-saga/effects';
import { answering, covered, told } from '@/services/requests/workers';
import { isSignedIn } from '@/services/storeAccess';
import { setLoadingApp } from '@/state/app/appSlice';
import * as triggers from '@/state/authentication/authenticationSlice';
import { latestInSession } from '@/state/authentication/latestInSession';
import { safely } from '@/state/rootWorker';
import { autoSignInWithCredentialsFromOpenGoogleSaga } from './handOverSaga';
import { followInvitationSaga } from './invitationSaga';
import { verifyTokenSaga } from './sessionCheckSaga';
import { getRefreshTokenSaga } from './sessionRenewalSaga';
import { sharedSessionSagas } from './sharedSessionSaga';
import { getMeSaga, setAuthenticationStateSaga, signInWithTavixSaga } from './signInSaga';
import { signOutAllServicesSaga, signOutSaga } from './signOutSaga';
import { selectWorkspaceBeforeUploadSaga } from './uploadWorkspaceSaga';
import {
  deleteDefaultSignaturesSaga,
  getUserSignatureSignedUrlsSaga,
  setOrgSelectSaga,
  updateAnnouncementBarSaga,
  updateDefaultWorkspaceSaga,
} from './userRecordSaga';

export function* authenticationSagas() {
  yield takeLatest(triggers.signOutAllServices.type, safely(covered(setLoadingApp, signOutAllServicesSaga)));
  yield takeLatest(triggers.verifyToken.type, safely(verifyTokenSaga));
  yield takeEvery(triggers.getRefreshToken.type, safely(getRefreshTokenSaga));
  yield latestInSession(triggers.updateAnnouncementBar, told(updateAnnouncementBarSaga));
  const deleteSignatures = answering(deleteDefaultSignaturesSaga, ({ payload }) => payload.callBackFailure?.());
  yield latestInSession(triggers.deleteDefaultSignatures, told(deleteSignatures));
  yield takeLatest(triggers.setOrgSelect.type, safely(setOrgSelectSaga));
  yield latestInSession(triggers.getUserSignatureSignedUrls, getUserSignatureSignedUrlsSaga);
  yield takeLatest(triggers.signInWithTavix.type, safely(signInWithTavixSaga));
  yield latestInSession(triggers.getMe, getMeSaga);
  yield latestInSession(triggers.followInvitation, followInvitationSaga);
  yield takeLatest(
    triggers.autoSignInWithCredentialsFromOpenGoogle.type,
    safely(autoSignInWithCredentialsFromOpenGoogleSaga),
  );
  yield takeLatest(triggers.setAuthenticationState.type, safely(setAuthenticationStateSaga));
  yield takeLatest(triggers.signOut.type, safely(signOutSaga));
  yield takeLatest(triggers.updateDefaultWorkspace.type, safely(told(updateDefaultWorkspaceSaga)));
  const selectWorkspace = answering(selectWorkspaceBeforeUploadSaga, ({ payload }) => {
    if (!isSignedIn()) payload.callbackSignedOut?.();
  });
  yield latestInSession(triggers.selectWorkspaceBeforeUpload, covered(setLoadingApp, selectWorkspace));
  yield fork(sharedSessionSagas);
}
