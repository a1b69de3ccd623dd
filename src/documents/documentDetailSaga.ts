/*
 * Loads a document for the viewer and tells the caller how it went. The document is stored first,
 * and its annotations are then requested by a separate action, which takes over the callbacks. An
 * error leads to the screen for missing documents, to the permission callback or to the general
 * error handling, depending on its code.
 */
import { put } from 'redux-saga/effects';
import { ERROR_CODE } from '@/services/errors/errorTables';
import { extractError } from '@/services/errors/extractError';
import { handleError } from '@/services/errors/handleError';
import { reapplyOptimisticUpdates } from '@/services/requests/optimisticUpdate';
import { retryBriefly } from '@/services/requests/runMutation';
import { withLoading } from '@/services/requests/sagaDecorators';
import { takeEveryInSession, takeLatestInSession } from '@/state/authentication/sessionEffects';
import { DocType } from '@/state/document/documentEnums';
import * as slice from '@/state/document/documentSlice';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { typedCall } from '@/state/typedEffects';
import * as api from './documentsApi';

/**
 * A bad request and invalid input are treated like a deletion: they too open the missing-document
 * screen and clear the lists.
 */
const DELETED_CODES: string[] = [
  ERROR_CODE.BAD_REQUEST,
  ERROR_CODE.DOCUMENT_HAS_BEEN_DELETED,
  ERROR_CODE.INVALID_INPUT,
];
const NO_ACCESS_CODES: string[] = [ERROR_CODE.DOCUMENT_NOT_FOUND, ERROR_CODE.FORBIDDEN_RESOURCE];

const LISTS = [DocType.MyDocs, DocType.SharedDocs, DocType.ZuravaDocs, DocType.TeamDocs];

function* getDocumentDetailSaga({ payload }: ReturnType<typeof slice.getDocumentDetail>) {
  const { documentId, withoutAnnotations, callBackPermissionSuccess, callBackPermissionFail, callBackFailure, signal } =
    payload;
  // Set once the document is in the store. From then on the annotations action reports failures,
  // so `finally` must not report one as well.
  let isLoaded = false;
  try {
    const { data } = yield* retryBriefly(() => typedCall(api.queryGetDocumentDetail, documentId));
    // An answer without a document takes the same path as a failed request.
    if (!data?.document) throw new Error('No document');
    const { document } = data;
    yield put(slice.setDocumentDetail(document));
    isLoaded = true;
    const tellSuccess = () => callBackPermissionSuccess?.(document);
    if (withoutAnnotations) tellSuccess();
    else {
      const callbacks = { callbackSuccess: tellSuccess, callbackFailure: callBackFailure };
      // `put` doesn't wait for the annotations, so this saga ends, and its loading state with it,
      // before the caller hears of success.
      yield put(slice.getNewAnnotationsByDocumentId({ documentId, ...callbacks }));
    }
  } catch (error) {
    const { code } = extractError(error);
    if (DELETED_CODES.includes(code)) {
      NavigationService.navigate(RouteName.DOCUMENT_NOT_FOUND);
      // The lists may have missed the deletion, for example while offline.
      for (const docType of LISTS) yield put(slice.removeDocumentsFromList({ documentIds: [documentId], docType }));
    } else if (NO_ACCESS_CODES.includes(code)) {
      callBackPermissionFail?.();
    } else {
      // Shows no alert if the caller has aborted the request itself.
      handleError({ error, displayAlert: !signal?.aborted });
    }
  } finally {
    // Runs even if a newer request or a sign-out has cancelled this saga: the caller is still waiting.
    if (!isLoaded) callBackFailure?.();
  }
}

export function* documentDetailSagas() {
  yield takeLatestInSession(slice.getDocumentDetail, withLoading(slice.setLoadingDocument, getDocumentDetailSaga));
  // Stored data may lack changes that the server hasn't confirmed yet, so these are applied again
  // on top of it.
  yield takeEveryInSession(slice.showStoredDocument, reapplyOptimisticUpdates);
}
