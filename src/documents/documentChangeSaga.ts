/*
 * Carries out the changes a user makes to documents: stars, renames, deletions, storage checks and
 * forms made from templates. The generator at the end connects the slice actions to their sagas.
 * Stars and renames are shown in the store first and taken back if the server refuses, while
 * deletions leave the lists alone until the server has agreed. Apart from the stars, the sagas let
 * errors escape to the wrappers they are registered with, which handle loading, messages and
 * failure callbacks.
 */
import { all, put } from 'redux-saga/effects';
import { ERROR_CODE } from '@/services/errors/errorTables';
import { optimisticUpdate } from '@/services/requests/optimisticUpdate';
import { assertSuccessResponse, RejectedError } from '@/services/requests/rejection';
import { isResponseLost, retryDeletion, runMutation, runMutationWithRetry } from '@/services/requests/runMutation';
import { withAppLoading, withErrorMessage, withFailureCallback } from '@/services/requests/sagaDecorators';
import { socket } from '@/services/socket/socketClient';
import { SocketEvent } from '@/services/socket/socketEvent';
import { TRACKING_EVENT } from '@/services/tracking/trackingConstants';
import { TrackingEvent } from '@/services/tracking/trackingEvent';
import { takeEveryInSession, takeLatestInSession } from '@/state/authentication/sessionEffects';
import { DeleteDocsType } from '@/state/document/documentEnums';
import * as slice from '@/state/document/documentSlice';
import { getRenamedFilename } from '@/state/document/fileNameExtension';
import { renameDocumentFolderStart } from '@/state/folder/folderSlice';
import { typedCall } from '@/state/typedEffects';
import { changeStar } from './changeStar';
import * as api from './documentsApi';

/**
 * Creates the action that shows a star in one part of the store.
 */
type ShownStar = (star: slice.DocumentStarChange) => { type: string };

/**
 * Hands `changeStar` the three steps it needs: show a star, toggle it on the server, and look up
 * whether it is set there. `shownStars` must name each place that displays the document, or that
 * place keeps the old star.
 */
export function* changeDocumentStar(star: slice.DocumentStarChange, shownStars: ShownStar[]) {
  const { documentId, clientId, isStarred } = star;
  yield* changeStar({
    id: documentId,
    isStarred,
    // `shown` replaces the requested value because it can differ from it: if setting a star is
    // refused, this runs again with `false`.
    *show(shown) {
      yield all(shownStars.map((showStar) => put(showStar({ ...star, isStarred: shown }))));
    },
    *toggle() {
      const { data } = yield* typedCall(api.updateDocumentStarApi, star);
      // Sent before the status is checked, so other clients hear of a refused toggle too, but not
      // of a request that threw.
      socket.emit(SocketEvent.UPDATE_DOCUMENT, { type: 'star', roomId: documentId });
      // Turns a refusal inside a normal response into an error. A response without a status code
      // counts as refused as well.
      assertSuccessResponse(data?.starDocument, 'starDocument');
    },
    *isStarredOnServer() {
      const { data } = yield* typedCall(api.queryGetDocumentDetail, documentId);
      // Missing data or a missing list of stars counts as not starred.
      return !!data?.document.listUserStar?.includes(clientId);
    },
  });
}

function* updateDocumentStarSaga({ payload }: ReturnType<typeof slice.updateDocumentStar>) {
  yield* changeDocumentStar(payload, [slice.updateDocumentStarLocal]);
}

/**
 * The open document and its row in the list are stored separately, so both need the star.
 */
function* updateDocumentStarInViewerSaga({ payload }: ReturnType<typeof slice.updateDocumentStarInViewer>) {
  yield* changeDocumentStar(payload, [slice.updateDocumentStarInViewerLocal, slice.updateDocumentStarLocal]);
}

function* renameDocumentSaga({ payload }: ReturnType<typeof slice.renameDocument>) {
  // Keeps the old name and the callback out of `rename`, which is spread into the actions below.
  const { oldName = '', callBackSuccess, ...rename } = payload;
  const { documentId, newDocumentName, mimeType } = rename;
  yield* optimisticUpdate({
    item: `name of ${documentId}`,
    from: oldName,
    to: newDocumentName,
    // Runs with the new name at first and with `oldName` if the server refuses. The document lists
    // and the folder lists hold their own entries, so both are told.
    *show(name) {
      yield put(slice.renameDocumentStart({ ...rename, newDocumentName: name }));
      yield put(renameDocumentFolderStart({ ...rename, newDocumentName: name }));
    },
    // The server needs the name with its extension: `Plan 2.1` with `application/pdf` is sent as
    // `Plan 2.1.pdf`.
    mutate: () =>
      runMutationWithRetry(api.renameDocumentApi, {
        documentId,
        newDocumentName: getRenamedFilename(newDocumentName, mimeType),
      }),
  });
  // A refused rename throws above, so the event and the callback are reached only after success.
  socket.emit(SocketEvent.UPDATE_DOCUMENT, { roomId: documentId, name: newDocumentName, type: 'rename' });
  callBackSuccess?.();
}

type Deletion = ReturnType<typeof slice.deleteDocumentList>['payload'];

/**
 * Needs at least one id, as the single deletion takes the first entry.
 */
const deleteDocuments = ({ listDocIds, clientId, isNotify }: Deletion): Promise<{ data?: object | null }> =>
  listDocIds.length > 1
    ? api.deleteDocumentsApi({ listDocIds, clientId, isNotify })
    : api.deleteDocumentApi({ documentId: listDocIds[0], clientId, isNotify });

/** The server deletes several documents or none, so "already deleted" counts as success only for a single one. */
function* deleteThem(deletion: Deletion) {
  // A function and not a generator object, because a generator that has ended can't run again for
  // a retry.
  const askThem = () => runMutation(deleteDocuments, deletion);
  yield* deletion.listDocIds.length === 1 ? retryDeletion(ERROR_CODE.DOCUMENT_HAS_BEEN_DELETED, askThem) : askThem();
}

function* deleteDocumentListSaga({ payload }: ReturnType<typeof slice.deleteDocumentList>) {
  const { listDocIds, docType, orgName = '', callbackSuccess } = payload;
  // Throws if the server refuses, so the lists, the tracking and the callback below are skipped.
  yield* deleteThem(payload);
  for (const docId of listDocIds) {
    // Without a `docType` no list is updated here, but the deletion is still tracked.
    if (docType) yield put(slice.updateDocsList({ docId, docType, type: 'delete', behavior: 'delete' }));
    TrackingEvent.logEvent(TRACKING_EVENT.DELETE_DOCUMENT, { TavixFileId: docId });
  }
  const kind = orgName ? DeleteDocsType.OrgDoc : DeleteDocsType.PersonalDoc;
  callbackSuccess?.(kind, orgName, listDocIds.length > 1);
}

/** Doesn't change the lists: a live event does. */
function* deleteSharedDocumentSaga({ payload }: ReturnType<typeof slice.deleteSharedDocument>) {
  yield* runMutation(api.deleteSharedDocumentsApi, payload);
}

function* checkThirdPartyStorageSaga({ payload }: ReturnType<typeof slice.checkThirdPartyStorage>) {
  const { data } = yield* typedCall(api.checkThirdPartyStorageApi, payload);
  // The caller gets an empty list, not null, if the server has nothing to report.
  payload.callbackSuccess?.(data?.checkThirdPartyStorage ?? []);
}

const FORM_UNCERTAIN_MESSAGE =
  'The connection was lost, and your form may have been created all the same. Please look for it in your documents.';

/**
 * A lost response leaves open whether the form exists, so the user is told to look for it. Other
 * errors are passed on unchanged.
 */
function* createDocumentByTemplateIdSaga({ payload }: ReturnType<typeof slice.createDocumentByTemplateId>) {
  const { remoteId, from, source, callbackSuccess } = payload;
  try {
    const { createPDFForm } = yield* typedCall(api.createPDFFormApi, { remoteId, formStaticPath: from, source });
    callbackSuccess?.(createPDFForm.documentId);
  } catch (error) {
    // Don't retry: that could create the form twice.
    throw isResponseLost(error) ? new RejectedError(FORM_UNCERTAIN_MESSAGE) : error;
  }
}

/**
 * Stars and renames use `takeEvery`, so that a change to one document doesn't cancel one to
 * another. For the others, a newer action ends the saga that is still running for the same action.
 */
export function* documentChangeSagas() {
  yield takeEveryInSession(slice.updateDocumentStar, updateDocumentStarSaga);
  yield takeEveryInSession(slice.updateDocumentStarInViewer, updateDocumentStarInViewerSaga);
  yield takeEveryInSession(slice.renameDocument, withAppLoading(withErrorMessage(renameDocumentSaga)));
  yield takeLatestInSession(slice.deleteDocumentList, withAppLoading(withErrorMessage(deleteDocumentListSaga)));
  yield takeLatestInSession(slice.deleteSharedDocument, withAppLoading(withErrorMessage(deleteSharedDocumentSaga)));
  // The failure callback is the inner wrapper, so it sees the error before `withErrorMessage`
  // deals with it.
  const check = withFailureCallback(checkThirdPartyStorageSaga, ({ payload }) => payload.callbackFailure?.());
  yield takeLatestInSession(slice.checkThirdPartyStorage, withErrorMessage(check));
  const create = withFailureCallback(createDocumentByTemplateIdSaga, ({ payload }) => payload.callbackFailure?.());
  yield takeLatestInSession(slice.createDocumentByTemplateId, withAppLoading(withErrorMessage(create)));
}
