import { put } from 'redux-saga/effects';
import { ERROR_CODE } from '@/services/errorTables';
import { extractError } from '@/services/extractError';
import { convertMimeType } from '@/services/fileNames';
import { handleError } from '@/services/handleError';
import { isDone, tellRefusal } from '@/services/requests/refusal';
import { socket } from '@/services/socketClient';
import { SocketEvent } from '@/services/socketEvent';
import { latestInSession } from '@/state/authentication/latestInSession';
import { DocService, DocType } from '@/state/document/documentEnums';
import { getDocumentDetailState } from '@/state/document/documentSelectors';
import * as slice from '@/state/document/documentSlice';
import { NavigationService } from '@/state/navigation/navigationService';
import { RouteName } from '@/state/navigation/routeName';
import { typedCall, typedSelect } from '@/state/typedEffects';
import { setCommentObjects } from '@/state/viewer/viewerSlice';
import { uploadToServer } from '@/upload/uploadToServer';
import type { AnnotationItem } from '@/xfdf/annotationDetail';
import { PDFCore } from '@/xfdf/pdfCore';
import { AnnotationNodeName } from '@/xfdf/xfdfVocabulary';
import { parseXml } from '@/xfdf/xmlDocument';
import * as api from './documentsApi';

const GONE: string[] = [ERROR_CODE.BAD_REQUEST, ERROR_CODE.DOCUMENT_HAS_BEEN_DELETED, ERROR_CODE.INVALID_INPUT];
const CLOSED: string[] = [ERROR_CODE.DOCUMENT_NOT_FOUND, ERROR_CODE.FORBIDDEN_RESOURCE];

const LISTS = [DocType.MyDocs, DocType.SharedDocs, DocType.ZuravaDocs, DocType.TeamDocs];

/** Leaves the screen of a document that isn't there any more. */
export function leaveForNotFound() {
  NavigationService.goBack();
  if (!NavigationService.checkMatchScreen(RouteName.HOME)) NavigationService.navigate(RouteName.DOCUMENT_NOT_FOUND);
}

function* getDocumentDetailSaga({ payload }: ReturnType<typeof slice.getDocumentDetail>) {
  const { documentId, withoutAnnotations, callBackPermissionSuccess, callBackPermissionFail, callBackFailure } =
    payload;
  yield put(slice.setLoadingDocument(true));
  try {
    const { data } = yield* typedCall(api.queryGetDocumentDetail, documentId);
    if (!data?.document) throw new Error('No document');
    const { document } = data;
    yield put(slice.setDocumentDetail(document));
    const tellSuccess = () => callBackPermissionSuccess?.(document);
    if (withoutAnnotations) tellSuccess();
    else yield put(slice.getNewAnnotationsByDocumentId({ documentId, callbackSuccess: tellSuccess }));
  } catch (error) {
    const { code } = extractError(error);
    if (GONE.includes(code)) {
      leaveForNotFound();
      // A list that missed the deletion, as without a connection, would offer it again.
      for (const docType of LISTS) yield put(slice.removeDocumentsFromList({ documentIds: [documentId], docType }));
    } else if (CLOSED.includes(code)) {
      callBackPermissionFail?.();
    } else {
      if (NavigationService.checkMatchScreen(RouteName.DOCUMENT_LOADING)) NavigationService.goBack();
      handleError({ error });
    }
    callBackFailure?.();
  } finally {
    yield put(slice.setLoadingDocument(false));
  }
}

/** Sorts annotations into comments, replies and the others; removals are nobody's. */
function sortAnnotations(items: AnnotationItem[]) {
  const sorted = { comments: [] as AnnotationItem[], replies: [] as AnnotationItem[], others: [] as AnnotationItem[] };
  for (const item of items) {
    const element = PDFCore.getAnnotationNode(parseXml(item.xfdf));
    if (!element) continue;
    if (PDFCore.isReplyAnnotNode(element)) sorted.replies.push(item);
    else if (PDFCore.isCommentAnnotationElement(element)) sorted.comments.push(item);
    else if (element.tagName !== AnnotationNodeName.Comment && !PDFCore.isDeleteXfdfCommand(item.xfdf)) {
      sorted.others.push(item);
    }
  }
  return sorted;
}

function* setDocumentDetailAnnotationsSaga({ payload }: ReturnType<typeof slice.setDocumentDetailAnnotations>) {
  const { comments, replies, others } = sortAnnotations(payload);
  // A reply finds its root in one of the two and is dropped from the other.
  yield put(
    setCommentObjects({
      commentsObject: PDFCore.mergeAnnotationList({}, [...comments, ...replies]),
      normalAnnotationsObject: PDFCore.mergeAnnotationList({}, [...others, ...replies]),
    }),
  );
}

function* getNewAnnotationsByDocumentIdSaga({ payload }: ReturnType<typeof slice.getNewAnnotationsByDocumentId>) {
  const { documentId, callbackSuccess, callbackFailure } = payload;
  try {
    const { data } = yield* typedCall(api.getNewAnnotationsByDocumentIdApi, documentId);
    const annotations = data?.getAnnotations ?? [];
    const { _id: openDocument } = yield* typedSelect(getDocumentDetailState);
    if (openDocument === documentId) yield put(slice.setDocumentDetailAnnotations(annotations));
    callbackSuccess?.(annotations);
  } catch {
    callbackFailure?.();
  }
}

const withScheme = (uri: string) => (/(file|content):\/\//.test(uri) ? uri : `file://${uri}`);

function* uploadFileToServerSaga({ payload }: ReturnType<typeof slice.uploadFileToServer>) {
  const { uri, onProgress, callbackSuccess, callbackFailure, clientId: _clientId, ...destination } = payload;
  const detail = yield* typedSelect(getDocumentDetailState);
  const userId = (yield* typedSelect((state) => state.authentication.currentUser._id)) ?? '';
  const address = withScheme(uri);
  try {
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
    if (data.errors?.length) throw Object.assign(new Error(data.errors[0].message), { errors: data.errors });
    if (status !== 200 && status !== 201) {
      callbackFailure?.();
      return;
    }
    socket.emit(SocketEvent.UPDATE_DOCUMENT, { roomId: detail._id, type: 'updateService' });
    const { uploadDocumentToPersonal, uploadDocumentToOrgTeam, uploadDocumentToOrganization } = data.data ?? {};
    const uploaded = uploadDocumentToOrganization ?? uploadDocumentToOrgTeam ?? uploadDocumentToPersonal ?? detail;
    const stored = yield* typedSelect(getDocumentDetailState);
    // Another document may have been opened meanwhile.
    if (stored._id === detail._id) {
      const { imageSignedUrls, newAnnotations } = stored;
      yield put(
        slice.setDocumentDetail({ ...stored, ...uploaded, service: DocService.LOCAL, imageSignedUrls, newAnnotations }),
      );
    }
    callbackSuccess?.();
  } catch (error) {
    callbackFailure?.();
    handleError({ error });
  } finally {
    yield put(slice.setLoadingDocument(false));
  }
}

function* updateBookmarksSaga({ payload }: ReturnType<typeof slice.updateBookmarks>) {
  const { documentId, bookmarks, callBackSuccess, callBackFailure } = payload;
  try {
    // The service takes the author from the session.
    const changes = bookmarks.map(({ page, message }) => ({ page, message }));
    const { data } = yield* typedCall(api.updateBookmarksApi, { documentId, bookmarks: changes });
    if (isDone(data?.updateBookmarks)) {
      callBackSuccess?.();
      return;
    }
    yield put(slice.restoreBookmarks({ documentId }));
    callBackFailure?.();
    tellRefusal(data?.updateBookmarks?.message);
  } catch (error) {
    yield put(slice.restoreBookmarks({ documentId }));
    callBackFailure?.();
    handleError({ error });
  }
}

export function* documentDetailSagas() {
  yield latestInSession(slice.getDocumentDetail, getDocumentDetailSaga);
  yield latestInSession(slice.setDocumentDetailAnnotations, setDocumentDetailAnnotationsSaga);
  yield latestInSession(slice.getNewAnnotationsByDocumentId, getNewAnnotationsByDocumentIdSaga);
  yield latestInSession(slice.uploadFileToServer, uploadFileToServerSaga);
  yield latestInSession(slice.updateBookmarks, updateBookmarksSaga);
}
