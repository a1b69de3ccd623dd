/*
 * Uploads the edited file of a document and then marks the open document as stored with us.
 * `store` does the transfer and returns the resulting document or throws, so everything after it
 * in the saga runs only on success. The wrappers at the end add the failure callback, the error
 * message and the loading flag.
 */
import { put } from 'redux-saga/effects';
import { isResponseLost } from '@/services/requests/runMutation';
import { withErrorMessage, withFailureCallback, withLoading } from '@/services/requests/sagaDecorators';
import { socket } from '@/services/socket/socketClient';
import { SocketEvent } from '@/services/socket/socketEvent';
import { convertMimeType } from '@/services/texts/fileNames';
import { takeLatestInSession } from '@/state/authentication/sessionEffects';
import { DocService } from '@/state/document/documentEnums';
import * as slice from '@/state/document/documentSlice';
import type { DocumentDetail } from '@/state/document/documentState';
import { typedCall, typedSelect } from '@/state/typedEffects';
import { UPLOAD_FAILED_MESSAGE } from '@/upload/uploadConstants';
import { uploadToServer } from '@/upload/uploadToServer';
import { queryGetDocumentDetail } from './documentsApi';

const withScheme = (uri: string) => (/(file|content):\/\//.test(uri) ? uri : `file://${uri}`);

/** Resolves to the document if its file is in our storage by now. */
const findStored = ({ _id = '' }: DocumentDetail) =>
  queryGetDocumentDetail(_id).then(
    ({ data }) => (data?.document.service === DocService.LOCAL ? data.document : undefined),
    () => undefined,
  );

/** Returns the document with its new file. */
function* store(document: DocumentDetail, options: Parameters<typeof uploadToServer>[0]) {
  try {
    const { status, data } = yield* typedCall(uploadToServer, options);
    // Checked before the status, because a rejected mutation can arrive with status 200. The error
    // keeps the server's list in `errors`.
    if (data.errors?.length) throw Object.assign(new Error(data.errors[0].message), { errors: data.errors });
    if (status !== 200 && status !== 201) throw new Error(UPLOAD_FAILED_MESSAGE);
    // Only the mutation that was sent has a result, so the first one present is taken. Without
    // any, the document passed in is returned.
    const { uploadDocumentToPersonal, uploadDocumentToOrgTeam, uploadDocumentToOrganization } = data.data ?? {};
    return uploadDocumentToOrganization ?? uploadDocumentToOrgTeam ?? uploadDocumentToPersonal ?? document;
  } catch (error) {
    // A lost response doesn't tell whether the file arrived, so the server is asked. `findStored`
    // never rejects: if that query fails too, the original error is thrown.
    const stored = isResponseLost(error) ? yield* typedCall(findStored, document) : undefined;
    if (!stored) throw error;
    return stored;
  }
}

function* uploadFileToServerSaga({ payload }: ReturnType<typeof slice.uploadFileToServer>) {
  // The callbacks and `clientId` are taken out here, so that `destination` holds just what is
  // passed on to the upload. The current user's id is sent as `clientId` instead.
  const {
    document,
    uri,
    onProgress,
    callbackSuccess,
    callbackFailure: _,
    clientId: _clientId,
    ...destination
  } = payload;
  const userId = (yield* typedSelect((state) => state.authentication.currentUser._id)) ?? '';
  const url = withScheme(uri);
  const uploaded = yield* store(document, {
    ...destination,
    file: {
      uri: url,
      fileCopyUri: url,
      name: document.name ?? '',
      size: document.size,
      type: convertMimeType(document.mimeType),
    },
    clientId: userId,
    documentId: document._id,
    onUploadProgress: onProgress,
  });
  // Comes after `store`, so nothing is announced for a failed upload.
  socket.emit(SocketEvent.UPDATE_DOCUMENT, { roomId: document._id, type: 'updateService' });
  // What the viewer has loaded with the document stays.
  const { imageSignedUrls: _urls, newAnnotations: _annotations, ...fields } = uploaded as DocumentDetail;
  // The id and service come after the spread and override the server's fields, so the result is
  // right even if the answer contains no service.
  yield put(slice.updateDocumentDetail({ ...fields, _id: document._id ?? '', service: DocService.LOCAL }));
  callbackSuccess?.();
}

export function* uploadEditedFileSagas() {
  // The failure callback is the innermost wrapper and the loading flag the outermost.
  const upload = withFailureCallback(uploadFileToServerSaga, ({ payload }) => payload.callbackFailure?.());
  // The callers show that the upload has failed.
  const uploadWithErrors = withErrorMessage(upload, { showsLostResponse: false });
  yield takeLatestInSession(slice.uploadFileToServer, withLoading(slice.setLoadingDocument, uploadWithErrors));
}
