import { useEffect } from 'react';
import { commentDrafts, replyDrafts, unsavedTexts } from '@/comments/commentDrafts';
import { plainComment, redoMarkupSymbol } from '@/comments/commentMarkup';
import { Listeners } from '@/platform/listeners';
import { ToastService } from '@/services/dialogs/toastService';
import { PDFCore } from '@/xfdf/pdfCore';
import { AnnotationEvent, AnnotationNodeName } from '@/xfdf/xfdfVocabulary';
import { firstByName, readXml } from '@/xfdf/xmlDocument';
import { restoreStoredAnnotations } from '../collaboration/syncAfterReconnect';
import { type AnnotationChange, changeOutbox } from '../outbox/changeOutbox';
import { openedDocument, type ViewerSession } from '../ViewerSession';
import { resumeDrafts } from './newComment';

/** Typed on a page or into a form field; a box that was ticked says nothing. */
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

/** What somebody has written is offered to them again, to be sent once more or copied. */
function saveRejectedComment(documentId: string, change: AnnotationChange, stored?: string) {
  const { annotationAction, annotationId, isPageLost, pageRevision, xfdf } = change;
  const written = PDFCore.getCommentContent(xfdf);
  // Resolving a thread leaves a reply that nobody has written.
  const isByHand = PDFCore.isCommentAnnotation(xfdf) && PDFCore.getAttributeFromXfdf(xfdf, 'statemodel') !== 'Marked';
  const isNew = annotationAction === AnnotationEvent.ADD;
  const isKept = stored ? written === PDFCore.getCommentContent(stored) : !isNew;
  if (!written || !isByHand || isKept) return;
  const text = redoMarkupSymbol(written);
  const answered = PDFCore.getAttributeFromXfdf(xfdf, 'inreplyto');
  if (isNew && !answered && isPageLost) unsavedTexts.add(documentId, plainComment(text));
  else if (isNew && !answered) {
    // One comes back to be sent; the words of others can be copied.
    const earlier = commentDrafts.take(documentId);
    if (earlier) unsavedTexts.add(documentId, plainComment(earlier.text));
    commentDrafts.save(documentId, { xfdfCommand: xfdf, text, pageRevision });
  } else {
    const place = { annotationId: answered || annotationId, editedId: isNew ? undefined : annotationId };
    // The next one may be half written there by now.
    if (replyDrafts.find(documentId, place)) unsavedTexts.add(documentId, plainComment(text));
    else replyDrafts.add(documentId, { ...place, text, isInterrupted: true });
  }
}

function saveRejectedText(change: AnnotationChange, stored?: string) {
  const { roomId = '' } = change;
  saveRejectedComment(roomId, change, stored);
  saveRejectedInput(roomId, change, stored);
}

/** Of open documents. Undefined: the change belongs to another one. True: the user knows already what is wrong. */
const rejectionHandlers = new Listeners<[AnnotationChange], boolean | undefined>();

let isRejectionPending = false;

/** After an outage a whole row may be refused: one word is enough. */
async function showRejection() {
  if (isRejectionPending) return;
  isRejectionPending = true;
  await changeOutbox.settled();
  isRejectionPending = false;
  ToastService.error({ msg: 'Your last changes could not be saved.' });
}

/** Lets everything go out that was left unsent, and nothing be refused without a word. */
export function startOutbox() {
  const stops = [
    changeOutbox.start(),
    changeOutbox.onRejected((change) => {
      const results = rejectionHandlers.emit(change).filter((answer) => answer !== undefined);
      // Nobody looks at the document: the words wait there.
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

/** What the service refuses is on the screen already: there it becomes again what is stored. */
export function revertRejectedChanges(session: ViewerSession) {
  let rejected: AnnotationChange[] = [];

  const takeBack = async (documentId: string) => {
    // A later change of the same mark may hold, also one whose picture is still being stored.
    await Promise.all(rejected.map(({ annotationId }) => session.pendingImageUploads.get(annotationId)));
    await changeOutbox.settled(documentId);
    const changes = rejected;
    rejected = [];
    const ids = changes.map(({ annotationId }) => annotationId);
    // After a change of access, the document is opened anew in any case.
    const stored = session.hasAccessChanged
      ? (openedDocument().newAnnotations ?? [])
      : await restoreStoredAnnotations(session, documentId, ids);
    for (const change of changes) {
      saveRejectedText(change, stored.find(({ annotationId }) => annotationId === change.annotationId)?.xfdf);
    }
    // A document that is to be reloaded offers them afterwards.
    if (!session.hasAccessChanged && !session.pages.isOutdated) await resumeDrafts(session, documentId);
  };

  const take = (change: AnnotationChange) => {
    const { _id: documentId } = openedDocument();
    if (!documentId || change.roomId !== documentId) return undefined;
    if (rejected.push(change) === 1) void takeBack(documentId);
    return session.pendingImageUploads.has(change.annotationId) || session.hasAccessChanged;
  };
  return rejectionHandlers.add(take);
}
