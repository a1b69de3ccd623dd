import type { PayloadAction } from '@reduxjs/toolkit';
import { put } from 'redux-saga/effects';
import { handleError } from '@/services/handleError';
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

/** Every list belongs to one workspace. */
export function* setOrgSelectSaga() {
  yield put(resetDocumentState());
  yield put(resetFolderState());
}

export function* updateDefaultWorkspaceSaga({
  payload,
}: PayloadAction<ReturnType<typeof updateDefaultWorkspace>['payload']>) {
  if (!payload.orgId) return;
  try {
    yield* typedCall(updateDefaultWorkspaceApi, payload.orgId);
  } catch (error) {
    handleError({ error });
  }
}

export function* updateAnnouncementBarSaga() {
  try {
    const { metadata } = yield* typedSelect(getCurrentUser);
    const { data } = yield* typedCall(updateAnnouncementBarApi);
    const hasShown = data?.updateUserMobileFreeToolsBanner.metadata?.hasShownMobileFreeToolsBanner ?? false;
    if (hasShown !== metadata?.hasShownMobileFreeToolsBanner) yield put(updateMetaDataUser(hasShown));
  } catch (error) {
    handleError({ error });
  }
}

export function* deleteDefaultSignaturesSaga({
  payload,
}: PayloadAction<ReturnType<typeof deleteDefaultSignatures>['payload']>) {
  const { signatures, callBackSuccess, callBackFailure } = payload;
  let remaining: string[] | undefined;
  try {
    // From the end: deleting one moves those behind it up.
    for (const index of [...signatures].sort((one, other) => other - one)) {
      const { data } = yield* typedCall(deleteDefaultSignatureApi, index);
      remaining = data?.deleteSignatureByIndex.signatures ?? remaining;
    }
    if (remaining) yield put(setUserSignatures(remaining));
    callBackSuccess?.();
  } catch (error) {
    if (remaining) yield put(setUserSignatures(remaining));
    callBackFailure?.();
    handleError({ error });
  }
}

export function* getUserSignatureSignedUrlsSaga({
  payload,
}: PayloadAction<ReturnType<typeof getUserSignatureSignedUrls>['payload']>) {
  try {
    const { data } = yield* typedCall(getUserSignatureSignedUrlsApi);
    const signatures = data?.getUserSignatureSignedUrls ?? [];
    yield put(setUserSignatureSignedUrls(signatures));
    yield* typedCall(async () => payload.callBackSuccess?.(signatures));
  } catch (error) {
    handleError({ error });
    payload.callBackFailed?.(error);
  }
}
