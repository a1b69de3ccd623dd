import { useEffect } from 'react';
import { commentDrafts, replyDrafts, unsavedTexts } from '@/comments/commentDrafts';
import { redoMarkupSymbol } from '@/comments/commentMarkup';
import { Listeners } from '@/platform/basics/listeners';
import { ToastService } from '@/services/dialogs/toastService';
import { PDFCore } from '@/xfdf/pdfCore';
import { plainComment } from '@/xfdf/plainComment';
import { AnnotationEvent, AnnotationNodeName } from '@/xfdf/xfdfVocabulary';
import { firstByName, readXml } from '@/xfdf/xmlDocument';
import { restoreStoredAnnotations } from '../collaboration/syncAfterReconnect';
import { type AnnotationChange, changeOutbox } from '../outbox/changeOutbox';
import type { ViewerSession } from '../session/ViewerSession';
import { resumeDrafts } from './newComment';

/** Returns the text of a text annotation or form field. Checkbox values are ignored. */
function typedText(xfdf = '') {
  const command = readXml(xfdf);
  const value = command && firstByName(command, 'value')?.textContent;
  if (value) return ['Yes', 'Off'].includes(value) ? '' : value;
  return PDFCore.getAnnotationNameTag(xfdf) === AnnotationNodeName.Freetext ? PDFCore.getCommentContent(xfdf) : '';
}

function saveRejectedInput(documentId: string, { xfdf }: AnnotationChange, stored?: string) {
  const text = typedText(xfdf);
  if (!text || text === typedText(stored)) return;
  unsavedTexts.add(documentId, text);
}

/** Saves the text of a rejected comment as a draft, so that the user can send it again or copy it. */
function saveRejectedComment(documentId: string, change: AnnotationChange, stored?: string) {
  const { annotationAction, annotationId, isPageLost, pageRevision, xfdf } = change;
  const written = PDFCore.getCommentContent(xfdf);
  // Ignore the automatic reply of a resolved thread.
  const isByHand = PDFCore.isCommentAnnotation(xfdf) && PDFCore.getAttributeFromXfdf(xfdf, 'statemodel') !== 'Marked';
  const isNew = annotationAction === AnnotationEvent.ADD;
  const isKept = stored ? written === PDFCore.getCommentContent(stored) : !isNew;
  if (!written || !isByHand || isKept) return;
  const text = redoMarkupSymbol(written);
  const answered = PDFCore.getAttributeFromXfdf(xfdf, 'inreplyto');
  if (isNew && !answered && isPageLost) unsavedTexts.add(documentId, plainComment(text));
  else if (isNew && !answered) {
    // Only one draft can be reopened. The text of others can be copied.
    const earlier = commentDrafts.take(documentId);
    if (earlier) unsavedTexts.add(documentId, plainComment(earlier.text));
    commentDrafts.save(documentId, { xfdfCommand: xfdf, text, pageRevision });
  } else {
    const target = { annotationId: answered || annotationId, editedId: isNew ? undefined : annotationId };
    // The user may already be writing another reply there.
    if (replyDrafts.find(documentId, target)) unsavedTexts.add(documentId, plainComment(text));
    else replyDrafts.add(documentId, { ...target, text, isInterrupted: true });
  }
}

function saveRejectedText(change: AnnotationChange, stored?: string) {
  const { roomId = '' } = change;
  saveRejectedComment(roomId, change, stored);
  saveRejectedInput(roomId, change, stored);
}

/**
 * Handlers of open documents. They return undefined for changes of other documents, and true if the user already knows
 * the reason.
 */
const rejectionHandlers = new Listeners<[AnnotationChange], boolean | undefined>();

let isRejectionPending = false;

/** After an outage, many changes may be rejected at once. One message is enough. */
async function showRejection() {
  if (isRejectionPending) return;
  isRejectionPending = true;
  await changeOutbox.settled();
  isRejectionPending = false;
  ToastService.error({ msg: 'Your last changes could not be saved.' });
}

/** Sends changes left by earlier app sessions, and notifies the user of rejected ones. */
export function startOutbox() {
  const stops = [
    changeOutbox.start(),
    changeOutbox.onRejected((change) => {
      const results = rejectionHandlers.emit(change).filter((answer) => answer !== undefined);
      // The document isn't open, so the text is saved until the user opens it.
      if (results.length === 0) saveRejectedText(change);
      if (!results.includes(true)) void showRejection();
    }),
  ];
  return () => {
    for (const stop of stops) stop();
  };
}

export function useChangeOutbox() {
  useEffect(startOutbox, []);
}

/** Resets annotations whose change was rejected by the server to their stored state. */
export function revertRejectedChanges(session: ViewerSession) {
  const { annotations, hasAccessChanged } = session;
  const { pendingImageUploads, viewer } = annotations;
  let rejected: AnnotationChange[] = [];

  const takeBack = async () => {
    // A later change of the same annotation may be accepted, even if its image is still uploading.
    await Promise.all(rejected.map(({ annotationId }) => pendingImageUploads.get(annotationId)));
    await changeOutbox.settled(viewer.documentId);
    const changes = rejected;
    rejected = [];
    const ids = changes.map(({ annotationId }) => annotationId);
    // If the user's access has changed, the document is reopened anyway.
    const stored = hasAccessChanged.get()
      ? (viewer.document.newAnnotations ?? [])
      : await restoreStoredAnnotations(annotations, ids);
    for (const change of changes) {
      saveRejectedText(change, stored.find(({ annotationId }) => annotationId === change.annotationId)?.xfdf);
    }
    await resumeDrafts(session);
  };

  const take = (change: AnnotationChange) => {
    const { documentId } = viewer;
    if (!documentId || change.roomId !== documentId) return undefined;
    if (rejected.push(change) === 1) void takeBack();
    return pendingImageUploads.has(change.annotationId) || hasAccessChanged.get();
  };
  return rejectionHandlers.add(take);
}
