/*
 * Uploads the edited file of the open document and merges the server's answer into the stored
 * document detail. The uploadFileToServer action starts it and brings the path, the destination
 * and the callbacks. After a successful upload, a socket event goes out first, then the store is
 * updated and the success callback runs. Failures are thrown, and left to the wrappers at the end.
 */
import { put } from 'redux-saga/effects';
import { withErrorMessage, withFailureCallback, withLoading } from '@/services/requests/sagaDecorators';
import { socket } from '@/services/socket/socketClient';
import { SocketEvent } from '@/services/socket/socketEvent';
import { convertMimeType } from '@/services/texts/fileNames';
import { takeLatestInSession } from '@/state/authentication/sessionEffects';
import { DocService } from '@/state/document/documentEnums';
import { getDocumentDetailState } from '@/state/document/documentSelectors';
import * as slice from '@/state/document/documentSlice';
import { typedCall, typedSelect } from '@/state/typedEffects';
import { UPLOAD_FAILED_MESSAGE } from '@/upload/uploadConstants';
import { uploadToServer } from '@/upload/uploadToServer';

const withScheme = (uri: string) => (/(file|content):\/\//.test(uri) ? uri : `file://${uri}`);

function* uploadFileToServerSaga({ payload }: ReturnType<typeof slice.uploadFileToServer>) {
  // callbackFailure and clientId are taken out so that they don't slip into the upload with the
  // rest. The id of the signed-in user is sent as clientId.
  const { uri, onProgress, callbackSuccess, callbackFailure: _, clientId: _clientId, ...destination } = payload;
  const detail = yield* typedSelect(getDocumentDetailState);
  const userId = (yield* typedSelect((state) => state.authentication.currentUser._id)) ?? '';
  const address = withScheme(uri);
  const { status, data } = yield* typedCall(uploadToServer, {
    ...destination,
    file: {
      uri: address,
      fileCopyUri: address,
      name: detail.name ?? '',
      size: detail.size,
      type: convertMimeType(detail.mimeType),
    },
    clientId: userId,
    documentId: detail._id,
    onUploadProgress: onProgress,
  });
  // GraphQL can report errors with status 200, so they are checked before the status.
  if (data.errors?.length) throw Object.assign(new Error(data.errors[0].message), { errors: data.errors });
  if (status !== 200 && status !== 201) throw new Error(UPLOAD_FAILED_MESSAGE);
  socket.emit(SocketEvent.UPDATE_DOCUMENT, { roomId: detail._id, type: 'updateService' });
  const { uploadDocumentToPersonal, uploadDocumentToOrgTeam, uploadDocumentToOrganization } = data.data ?? {};
  // The answer holds the field of the mutation that ran. Without any, the old detail is merged,
  // which keeps its values.
  const uploaded = uploadDocumentToOrganization ?? uploadDocumentToOrgTeam ?? uploadDocumentToPersonal ?? detail;
  const stored = yield* typedSelect(getDocumentDetailState);
  // The user may have opened another document meanwhile.
  if (stored._id === detail._id) {
    // Spread last, so that the server's answer can't replace the values now in the store.
    const { imageSignedUrls, newAnnotations } = stored;
    yield put(
      slice.setDocumentDetail({ ...stored, ...uploaded, service: DocService.LOCAL, imageSignedUrls, newAnnotations }),
    );
  }
  callbackSuccess?.();
}

/**
 * The failure callback is the innermost wrapper, so an error reaches it before the message and
 * loading wrappers.
 */
export function* uploadEditedFileSagas() {
  const upload = withFailureCallback(uploadFileToServerSaga, ({ payload }) => payload.callbackFailure?.());
  yield takeLatestInSession(slice.uploadFileToServer, withLoading(slice.setLoadingDocument, withErrorMessage(upload)));
}
