import { fork, takeEvery, takeLatest } from 'redux-saga/effects';
import { withAppLoading, withErrorMessage, withFailureCallback, withLoading } from '@/services/requests/sagaDecorators';
import { setLoadingApp } from '@/state/app/appSlice';
import * as triggers from '@/state/authentication/authenticationSlice';
import { takeLatestInSession } from '@/state/authentication/sessionEffects';
import { safely } from '@/state/rootSaga';
import { openInvitationSaga } from './invitationSaga';
import { autoSignInWithCredentialsFromOpenGoogleSaga } from './openFromDriveSaga';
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
  // No time limit: on phones, the user may have to respond to the identity provider's page.
  yield takeLatest(triggers.signOutAllServices.type, safely(withLoading(setLoadingApp, signOutAllServicesSaga)));
  yield takeLatest(triggers.verifyToken.type, safely(verifyTokenSaga));
  yield takeEvery(triggers.getRefreshToken.type, safely(getRefreshTokenSaga));
  yield takeLatestInSession(triggers.updateAnnouncementBar, withErrorMessage(updateAnnouncementBarSaga));
  const deleteSignatures = withFailureCallback(deleteDefaultSignaturesSaga, ({ payload }) =>
    payload.callBackFailure?.(),
  );
  yield takeLatestInSession(
    triggers.deleteDefaultSignatures,
    withErrorMessage(deleteSignatures, { displayAlert: false }),
  );
  yield takeLatest(triggers.setOrgSelect.type, safely(setOrgSelectSaga));
  yield takeLatestInSession(triggers.getUserSignatureSignedUrls, getUserSignatureSignedUrlsSaga);
  yield takeLatest(triggers.signInWithTavix.type, safely(signInWithTavixSaga));
  yield takeLatestInSession(triggers.getMe, getMeSaga);
  yield takeLatestInSession(triggers.openInvitation, openInvitationSaga);
  yield takeLatestInSession(
    triggers.autoSignInWithCredentialsFromOpenGoogle,
    autoSignInWithCredentialsFromOpenGoogleSaga,
  );
  yield takeLatest(triggers.setAuthenticationState.type, safely(setAuthenticationStateSaga));
  yield takeLatest(triggers.signOut.type, safely(signOutSaga));
  const updateDefaultWorkspace = withErrorMessage(updateDefaultWorkspaceSaga, { showsLostResponse: false });
  yield takeLatest(triggers.updateDefaultWorkspace.type, safely(updateDefaultWorkspace));
  const selectWorkspace = withFailureCallback(selectWorkspaceBeforeUploadSaga, ({ payload }) =>
    payload.callbackCancelled?.(),
  );
  yield takeLatestInSession(triggers.selectWorkspaceBeforeUpload, withAppLoading(selectWorkspace));
  yield fork(sharedSessionSagas);
}
