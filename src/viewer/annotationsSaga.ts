/*
 * Loads annotations from the server, sorts them into the two comment maps of the viewer state, and
 * sends confirmations about annotations of others. A load puts setDocumentDetailAnnotations only
 * if its document is the open one by then, and this action starts the saga that replaces both
 * maps. The caller's callback gets the list in either case.
 */
import { call, put } from 'redux-saga/effects';
import { handleError } from '@/services/handleError';
import { latestInSession } from '@/state/authentication/latestInSession';
import { getDocumentDetailState } from '@/state/document/documentSelectors';
import * as slice from '@/state/document/documentSlice';
import { typedCall, typedSelect } from '@/state/typedEffects';
import { setCommentObjects } from '@/state/viewer/viewerSlice';
import type { AnnotationItem } from '@/xfdf/annotationDetail';
import { PDFCore } from '@/xfdf/pdfCore';
import { AnnotationNodeName } from '@/xfdf/xfdfVocabulary';
import { readXml } from '@/xfdf/xmlDocument';
import * as api from './viewerApi';

/** Sorts annotations into comments, replies and the others; removals are nobody's. */
function sortAnnotations(items: AnnotationItem[]) {
  const sorted = { comments: [] as AnnotationItem[], replies: [] as AnnotationItem[], others: [] as AnnotationItem[] };
  for (const item of items) {
    const element = PDFCore.getAnnotationNode(readXml(item.xfdf));
    // Items without an annotation node can't be classified and are left out.
    if (!element) continue;
    // Tested before the comments, so that a node which passes both checks is merged as a reply.
    if (PDFCore.isReplyAnnotNode(element)) sorted.replies.push(item);
    else if (PDFCore.isCommentAnnotationElement(element)) sorted.comments.push(item);
    else if (element.tagName !== AnnotationNodeName.Comment && !PDFCore.isDeleteXfdfCommand(item.xfdf)) {
      // Delete commands don't get here, nor do Comment elements that both checks above turned
      // down.
      sorted.others.push(item);
    }
  }
  return sorted;
}

function* setDocumentDetailAnnotationsSaga({ payload }: ReturnType<typeof slice.setDocumentDetailAnnotations>) {
  // Both merges below start from an empty map, so annotations that are missing from this list
  // disappear from the state.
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
    // A response without annotations counts as an empty list, not as a failure.
    const annotations = data?.getAnnotations ?? [];
    // Read after the request, since the user may have opened another document while it was
    // running.
    const { _id: openDocument } = yield* typedSelect(getDocumentDetailState);
    if (openDocument === documentId) yield put(slice.setDocumentDetailAnnotations(annotations));
    callbackSuccess?.(annotations);
  } catch {
    // Covers the whole try block: an error thrown by callbackSuccess leads here too.
    callbackFailure?.();
  }
}

function* confirmUpdatingAnnotationOfAnotherSaga({
  payload,
}: ReturnType<typeof slice.confirmUpdatingAnnotationOfAnother>) {
  try {
    yield call(api.confirmUpdatingAnnotationOfAnotherApi, payload);
  } catch (error) {
    // Caught here so that a failed confirmation doesn't end in an uncaught saga error; no alert is
    // requested.
    handleError({ error, displayAlert: false });
  }
}

export function* annotationsSagas() {
  // Loads rely on this watcher: the next one only puts the action, and the maps are written here.
  yield latestInSession(slice.setDocumentDetailAnnotations, setDocumentDetailAnnotationsSaga);
  yield latestInSession(slice.getNewAnnotationsByDocumentId, getNewAnnotationsByDocumentIdSaga);
  yield latestInSession(slice.confirmUpdatingAnnotationOfAnother, confirmUpdatingAnnotationOfAnotherSaga);
}
