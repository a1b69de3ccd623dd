import { all, call, put, takeEvery } from 'redux-saga/effects';
import { ToastService } from '@/services/dialogs/toastService';
import { handleError, handleErrorLimitAndOverSize } from '@/services/handleError';
import { readUploadAnswer } from '@/services/requests/clientUpload';
import { isDone, tellRefusal } from '@/services/requests/refusal';
import { socket } from '@/services/socketClient';
import { SocketEvent } from '@/services/socketEvent';
import { TrackingEvent } from '@/services/trackingEvent';
import { TRACKING_EVENT } from '@/services/trackingVocabulary';
import { setLoadingApp } from '@/state/app/appSlice';
import { latestInSession } from '@/state/authentication/latestInSession';
import { untilSignOut } from '@/state/authentication/untilSignOut';
import { DeleteDocsType } from '@/state/document/documentEnums';
import * as slice from '@/state/document/documentSlice';
import { getFilenameWithExtension } from '@/state/document/fileNameExtension';
import { renameDocumentFolderStart } from '@/state/folder/folderSlice';
import { NavigationService } from '@/state/navigation/navigationService';
import type { BasicResponse } from '@/state/records';
import { safely } from '@/state/rootWorker';
import { typedCall } from '@/state/typedEffects';
import * as api from './documentsApi';

type StarToggle = (star: slice.DocumentStarChange) => { type: string };

/** Shows the star at once. Each toggle, done a second time, undoes itself. */
export function* changeStar(star: slice.DocumentStarChange, toggles: StarToggle[]) {
  const toggleAll = all(toggles.map((toggle) => put(toggle(star))));
  yield toggleAll;
  try {
    const { data } = yield* typedCall(api.updateDocumentStarApi, star);
    socket.emit(SocketEvent.UPDATE_DOCUMENT, { type: 'star', roomId: star.documentId });
    if (isDone(data?.starDocument)) return;
    yield toggleAll;
    tellRefusal(data?.starDocument?.message);
  } catch (error) {
    yield toggleAll;
    handleError({ error });
  }
}

function* updateDocumentStarSaga({ payload }: ReturnType<typeof slice.updateDocumentStar>) {
  yield* changeStar(payload, [slice.updateDocumentStarLocal]);
}

function* updateDocumentStarInViewerSaga({ payload }: ReturnType<typeof slice.updateDocumentStarInViewer>) {
  yield* changeStar(payload, [slice.updateDocumentStarInViewerLocal, slice.updateDocumentStarLocal]);
}

function* renameDocumentSaga({ payload }: ReturnType<typeof slice.renameDocument>) {
  const { oldName = '', callBackSuccess, ...rename } = payload;
  const { documentId, newDocumentName, mimeType } = rename;
  const nameIt = (name: string) =>
    all([
      put(slice.renameDocumentStart({ ...rename, newDocumentName: name })),
      put(renameDocumentFolderStart({ ...rename, newDocumentName: name })),
    ]);
  yield nameIt(newDocumentName);
  try {
    const fullName = getFilenameWithExtension(newDocumentName, mimeType);
    const { data } = yield* typedCall(api.renameDocumentApi, { documentId, newDocumentName: fullName });
    if (isDone(data?.renameDocument)) {
      socket.emit(SocketEvent.UPDATE_DOCUMENT, { roomId: documentId, name: newDocumentName, type: 'rename' });
      callBackSuccess?.();
      return;
    }
    yield nameIt(oldName);
    yield put(setLoadingApp(false));
    tellRefusal();
  } catch (error) {
    yield nameIt(oldName);
    yield put(setLoadingApp(false));
    handleError({ error });
  }
}

type Deletion = ReturnType<typeof slice.deleteDocumentList>['payload'];

async function deleteDocuments({ listDocIds, clientId, isNotify }: Deletion): Promise<BasicResponse | undefined> {
  if (listDocIds.length > 1) {
    return (await api.deleteDocumentsApi({ listDocIds, clientId, isNotify })).data?.deleteMultipleDocument;
  }
  return (await api.deleteDocumentApi({ documentId: listDocIds[0], clientId, isNotify })).data?.deleteDocument;
}

function* deleteDocumentListSaga({ payload }: ReturnType<typeof slice.deleteDocumentList>) {
  const { listDocIds, docType, orgName = '', callbackSuccess } = payload;
  yield put(setLoadingApp(true));
  try {
    const answer = yield* typedCall(deleteDocuments, payload);
    if (!isDone(answer)) {
      tellRefusal(answer?.message);
      return;
    }
    for (const docId of listDocIds) {
      if (docType) yield put(slice.updateDocsList({ docId, docType, type: 'delete', behavior: 'delete' }));
      TrackingEvent.logEvent(TRACKING_EVENT.DELETE_DOCUMENT, { TavixFileId: docId });
    }
    const kind = orgName ? DeleteDocsType.OrgDoc : DeleteDocsType.PersonalDoc;
    callbackSuccess?.(kind, orgName, listDocIds.length > 1);
  } catch (error) {
    handleError({ error });
  } finally {
    yield put(setLoadingApp(false));
  }
}

/** The documents leave the lists by live update. */
function* deleteSharedDocumentSaga({ payload }: ReturnType<typeof slice.deleteSharedDocument>) {
  yield put(setLoadingApp(true));
  try {
    const { data } = yield* typedCall(api.deleteSharedDocumentsApi, payload);
    if (!isDone(data?.deleteSharedDocuments)) tellRefusal(data?.deleteSharedDocuments?.message);
  } catch (error) {
    handleError({ error });
  } finally {
    yield put(setLoadingApp(false));
  }
}

interface CopyOutcome {
  customComponentToastMessage?: Parameters<typeof slice.duplicateDocument>[0]['customComponentToastMessage'];
  onFail?: (message: string) => void;
  closeAction?: () => void;
}

/** Runs a copy and tells how it went; the copy itself reaches the lists by live update. */
export function* copyDocument(
  copy: () => Promise<unknown>,
  { customComponentToastMessage, onFail, closeAction }: CopyOutcome,
) {
  yield put(slice.setLoadingDocument(true));
  try {
    yield call(copy);
    NavigationService.goBack();
    if (customComponentToastMessage) ToastService.success({ renderContent: () => customComponentToastMessage });
  } catch (error) {
    handleErrorLimitAndOverSize({ error, onFail });
  } finally {
    closeAction?.();
    yield put(slice.setLoadingDocument(false));
  }
}

function* duplicateDocumentSaga({ payload }: ReturnType<typeof slice.duplicateDocument>) {
  const { params, file, ...outcome } = payload;
  const copy = async () =>
    file
      ? readUploadAnswer(await api.duplicateDocumentApi({ params, file }))
      : api.duplicateDocumentTavixApi({ params });
  yield* copyDocument(copy, outcome);
}

interface MoveOutcome {
  callBackSuccess?: () => void;
  callBackFailure?: () => void;
}

function* moveSaga(move: () => Promise<BasicResponse | undefined>, { callBackSuccess, callBackFailure }: MoveOutcome) {
  try {
    const answer = yield* typedCall(move);
    if (isDone(answer)) {
      callBackSuccess?.();
      return;
    }
    callBackFailure?.();
    tellRefusal(answer?.message);
  } catch (error) {
    callBackFailure?.();
    handleError({ error });
  }
}

function* moveDocumentsSaga({ payload }: ReturnType<typeof slice.moveDocuments>) {
  const { input, file } = payload;
  const move = async () =>
    (file
      ? readUploadAnswer(await api.moveDocumentsWithFileApi({ input, file }))
      : (await api.moveDocumentsApi({ input })).data
    )?.moveDocuments;
  yield* moveSaga(move, payload);
}

function* moveDocumentToFolderSaga({ payload }: ReturnType<typeof slice.moveDocumentToFolder>) {
  const { input, file } = payload;
  const move = async () =>
    (file
      ? readUploadAnswer(await api.moveDocumentToFolderWithFileApi({ input, file }))
      : (await api.moveDocumentsToFolderApi({ input })).data
    )?.moveDocumentsToFolder;
  yield* moveSaga(move, payload);
}

function* checkThirdPartyStorageSaga({ payload }: ReturnType<typeof slice.checkThirdPartyStorage>) {
  try {
    const { data } = yield* typedCall(api.checkThirdPartyStorageApi, payload);
    payload.callbackSuccess?.(data?.checkThirdPartyStorage ?? []);
  } catch (error) {
    payload.callbackFailure?.();
    handleError({ error });
  }
}

function* createDocumentByTemplateIdSaga({ payload }: ReturnType<typeof slice.createDocumentByTemplateId>) {
  const { remoteId, from, source, callbackSuccess, callbackFailure } = payload;
  try {
    const { createPDFForm } = yield* typedCall(api.createPDFFormApi, { remoteId, formStaticPath: from, source });
    callbackSuccess?.(createPDFForm.documentId);
  } catch (error) {
    callbackFailure?.();
    handleError({ error });
  }
}

export function* documentChangeSagas() {
  // Each star has an answer of its own: given up for the next one, a refused star would stay shown.
  yield takeEvery(slice.updateDocumentStar.type, safely(untilSignOut(updateDocumentStarSaga)));
  yield takeEvery(slice.updateDocumentStarInViewer.type, safely(untilSignOut(updateDocumentStarInViewerSaga)));
  yield latestInSession(slice.renameDocument, renameDocumentSaga);
  yield latestInSession(slice.deleteDocumentList, deleteDocumentListSaga);
  yield latestInSession(slice.deleteSharedDocument, deleteSharedDocumentSaga);
  yield latestInSession(slice.duplicateDocument, duplicateDocumentSaga);
  yield latestInSession(slice.moveDocuments, moveDocumentsSaga);
  yield latestInSession(slice.moveDocumentToFolder, moveDocumentToFolderSaga);
  yield latestInSession(slice.checkThirdPartyStorage, checkThirdPartyStorageSaga);
  yield latestInSession(slice.createDocumentByTemplateId, createDocumentByTemplateIdSaga);
}
