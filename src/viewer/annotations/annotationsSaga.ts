/*
 * Connects the annotation actions of the document slice with the server and the comment maps. A
 * load goes through loadStoredAnnotations, which dispatches its result as
 * setDocumentDetailAnnotations. The saga for that action sorts the annotations and replaces both
 * maps, provided that their document is open in the viewer. The caller's callback gets the list
 * either way.
 */
import { call, put } from 'redux-saga/effects';
import { withErrorMessage, withFailureCallback } from '@/services/requests/sagaDecorators';
import { takeLatestInSession } from '@/state/authentication/sessionEffects';
import { isOpenInViewer } from '@/state/document/documentSelectors';
import * as slice from '@/state/document/documentSlice';
import { typedCall, typedSelect } from '@/state/typedEffects';
import { setCommentObjects } from '@/state/viewer/viewerSlice';
import type { AnnotationItem } from '@/xfdf/annotationDetail';
import { PDFCore } from '@/xfdf/pdfCore';
import { AnnotationNodeName } from '@/xfdf/xfdfVocabulary';
import { readXml } from '@/xfdf/xmlDocument';
import { confirmUpdatingAnnotationOfAnotherApi } from '../session/viewerApi';
import { loadStoredAnnotations } from './storedAnnotations';

const reported = { displayAlert: false };

/** Groups annotations into comments, replies and others. Deletions are left out. */
function sortAnnotations(items: AnnotationItem[]) {
  const sorted: Record<'comments' | 'replies' | 'others', AnnotationItem[]> = { comments: [], replies: [], others: [] };
  for (const item of items) {
    const element = PDFCore.getAnnotationNode(readXml(item.xfdf));
    // Without an annotation node there is nothing to classify, so the item ends up in no group.
    if (!element) continue;
    // Replies are tested first: a node that passes both checks counts as a reply, not as a
    // comment.
    if (PDFCore.isReplyAnnotNode(element)) sorted.replies.push(item);
    else if (PDFCore.isCommentAnnotationElement(element)) sorted.comments.push(item);
    else if (element.tagName !== AnnotationNodeName.Comment && !PDFCore.isDeleteXfdfCommand(item.xfdf)) {
      // A Comment element that failed both checks above doesn't get here either, so it is in no
      // group.
      sorted.others.push(item);
    }
  }
  return sorted;
}

function* setDocumentDetailAnnotationsSaga({ payload }: ReturnType<typeof slice.setDocumentDetailAnnotations>) {
  const isOpen = yield* typedSelect((state) => isOpenInViewer(state, payload.documentId));
  // A load can finish after the user has moved on to another document, whose comments would be
  // replaced here.
  if (!isOpen) return;
  const { comments, replies, others } = sortAnnotations(payload.newAnnotations);
  // Replies are merged into both maps. Each map ignores those without a root.
  yield put(
    setCommentObjects({
      commentsObject: PDFCore.mergeAnnotationList({}, [...comments, ...replies]),
      normalAnnotationsObject: PDFCore.mergeAnnotationList({}, [...others, ...replies]),
    }),
  );
}

function* getNewAnnotationsByDocumentIdSaga({ payload }: ReturnType<typeof slice.getNewAnnotationsByDocumentId>) {
  const { annotations } = yield* typedCall(loadStoredAnnotations, payload.documentId);
  // Not reached if the load throws; the wrapper for failures is added in annotationsSagas.
  payload.callbackSuccess?.(annotations);
}

function* confirmUpdatingAnnotationOfAnotherSaga({
  payload,
}: ReturnType<typeof slice.confirmUpdatingAnnotationOfAnother>) {
  yield call(confirmUpdatingAnnotationOfAnotherApi, payload);
}

export function* annotationsSagas() {
  yield takeLatestInSession(slice.setDocumentDetailAnnotations, setDocumentDetailAnnotationsSaga);
  const load = withFailureCallback(getNewAnnotationsByDocumentIdSaga, ({ payload }) => payload.callbackFailure?.());
  yield takeLatestInSession(slice.getNewAnnotationsByDocumentId, withErrorMessage(load, reported));
  yield takeLatestInSession(
    slice.confirmUpdatingAnnotationOfAnother,
    withErrorMessage(confirmUpdatingAnnotationOfAnotherSaga, reported),
  );
}
