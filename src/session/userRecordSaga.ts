/*
 * Does the work behind several account actions: it calls the API and copies the answer to the
 * store where there is one to keep. Switching the workspace only clears lists, and saving the
 * default workspace only sends a request. The signature sagas also report back to the caller
 * through callbacks in the payload.
 */
import { put } from 'redux-saga/effects';
import { handleError } from '@/services/errors/handleError';
import { getCurrentUser } from '@/state/authentication/authenticationSelectors';
import {
  type deleteDefaultSignatures,
  type getUserSignatureSignedUrls,
  setUserSignatureSignedUrls,
  setUserSignatures,
  type updateDefaultWorkspace,
  updateMetaDataUser,
} from '@/state/authentication/authenticationSlice';
import { resetDocumentState } from '@/state/document/documentSlice';
import { resetFolderState } from '@/state/folder/folderSlice';
import { typedCall, typedSelect } from '@/state/typedEffects';
import {
  deleteDefaultSignatureApi,
  getUserSignatureSignedUrlsApi,
  updateAnnouncementBarApi,
  updateDefaultWorkspaceApi,
} from './authenticationApi';

/** Clears the document and folder lists, which belong to the previous workspace. */
export function* setOrgSelectSaga() {
  yield put(resetDocumentState());
  yield put(resetFolderState());
}

export function* updateDefaultWorkspaceSaga({ payload }: ReturnType<typeof updateDefaultWorkspace>) {
  if (payload.orgId) yield* typedCall(updateDefaultWorkspaceApi, payload.orgId);
}

export function* updateAnnouncementBarSaga() {
  // Read before the request, so the comparison below uses the value from before the call.
  const { metadata } = yield* typedSelect(getCurrentUser);
  const { data } = yield* typedCall(updateAnnouncementBarApi);
  const hasShown = data?.updateUserMobileFreeToolsBanner.metadata?.hasShownMobileFreeToolsBanner ?? false;
  // The comparison is strict. If the user has no metadata yet, undefined differs from false, and
  // false is written to the store.
  if (hasShown !== metadata?.hasShownMobileFreeToolsBanner) yield put(updateMetaDataUser(hasShown));
}

/**
 * The payload holds indexes, not signatures. For [0, 2, 1], the requests go out one at a time for
 * 2, 1 and 0. The sort works on a copy, so the array in the action stays unchanged.
 */
export function* deleteDefaultSignaturesSaga({ payload }: ReturnType<typeof deleteDefaultSignatures>) {
  // Start with the last one, because deleting a signature changes the indexes of those after it.
  for (const index of [...payload.signatures].sort((one, other) => other - one)) {
    const { data } = yield* typedCall(deleteDefaultSignatureApi, index);
    const remaining = data?.deleteSignatureByIndex.signatures;
    // An answer without a list leaves the stored signatures as they are, and the loop goes on.
    if (remaining) yield put(setUserSignatures(remaining));
  }
  // Called once after the loop, also if there was nothing to delete.
  payload.callBackSuccess?.();
}

export function* getUserSignatureSignedUrlsSaga({ payload }: ReturnType<typeof getUserSignatureSignedUrls>) {
  try {
    const { data } = yield* typedCall(getUserSignatureSignedUrlsApi);
    const signatures = data?.getUserSignatureSignedUrls ?? [];
    yield put(setUserSignatureSignedUrls(signatures));
    // The async wrapper lets the saga wait for a callback that returns a promise. If the callback
    // throws, the catch block reports a failure, although the URLs are already in the store.
    yield* typedCall(async () => payload.callBackSuccess?.(signatures));
  } catch (error) {
    handleError({ error });
    payload.callBackFailed?.(error);
  }
}
