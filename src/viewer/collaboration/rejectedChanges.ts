import { useEffect } from 'react';
import { commentDrafts, replyDrafts, unsavedTexts } from '@/comments/commentDrafts';
import { plainComment, redoMarkupSymbol } from '@/comments/commentMarkup';
import { Listeners } from '@/platform/listeners';
import { ToastService } from '@/services/dialogs/toastService';
import { PDFCore } from '@/xfdf/pdfCore';
import { AnnotationEvent, AnnotationNodeName } from '@/xfdf/xfdfVocabulary';
import { firstByName, readXml } from '@/xfdf/xmlDocument';
import { offerUnfinishedWriting } from '../comments/newComment';
import { openedDocument, type ViewerSession } from '../ViewerSession';
import { showStored } from './catchUp';
import { type AnnotationChange, changeOutbox } from './changeOutbox';

/** Typed on a page or into a form field; a box that was ticked says nothing. */
function typedText(xfdf = '') {
  const command = readXml(xfdf);
  const value = command && firstByName(command, 'value')?.textContent;
  if (value) return ['Yes', 'Off'].includes(value) ? '' : value;
  return PDFCore.getAnnotationNameTag(xfdf) === AnnotationNodeName.Freetext ? PDFCore.getCommentContent(xfdf) : '';
}

function keepTyped(documentId: string, { xfdf }: AnnotationChange, stored?: string) {
  const text = typedText(xfdf);
  if (!text || text === typedText(stored)) return;
  unsavedTexts.add(documentId, text);
}

/** What somebody has written is offered to them again, to be sent once more or copied. */
function keepWriting(documentId: string, change: AnnotationChange, stored?: string) {
  const { annotationAction, annotationId, pageRevision, xfdf } = change;
  const written = PDFCore.getCommentContent(xfdf);
  // Resolving a thread leaves a reply that nobody has written.
  const isByHand = PDFCore.isCommentAnnotation(xfdf) && PDFCore.getAttributeFromXfdf(xfdf, 'statemodel') !== 'Marked';
  const isNew = annotationAction === AnnotationEvent.ADD;
  const isKept = stored ? written === PDFCore.getCommentContent(stored) : !isNew;
  if (!written || !isByHand || isKept) return;
  const text = redoMarkupSymbol(written);
  const answered = PDFCore.getAttributeFromXfdf(xfdf, 'inreplyto');
  if (isNew && !answered) {
    // One comes back to be sent; the words of others can be copied.
    const earlier = commentDrafts.take(documentId);
    if (earlier) unsavedTexts.add(documentId, plainComment(earlier.text));
    commentDrafts.keep(documentId, { xfdfCommand: xfdf, text, pageRevision });
  } else {
    const place = { annotationId: answered || annotationId, editedId: isNew ? undefined : annotationId };
    // The next one may be half written there by now.
    if (replyDrafts.find(documentId, place)) unsavedTexts.add(documentId, plainComment(text));
    else replyDrafts.add(documentId, { ...place, text, isInterrupted: true });
  }
}

function keepWords(change: AnnotationChange, stored?: string) {
  const { roomId = '' } = change;
  keepWriting(roomId, change, stored);
  keepTyped(roomId, change, stored);
}

/** Of open documents. Undefined: the change belongs to another one. True: the user knows already what is wrong. */
const takers = new Listeners<[AnnotationChange], boolean | undefined>();

let isUntold = false;

/** After an outage a whole row may be refused: one word is enough. */
async function tellRefusal() {
  if (isUntold) return;
  isUntold = true;
  await changeOutbox.settled();
  isUntold = false;
  ToastService.error({ msg: 'Your last changes could not be saved.' });
}

/** Lets everything go out that was left unsent, and nothing be refused without a word. */
export function deliverUnsent() {
  const stops = [
    changeOutbox.start(),
    changeOutbox.followRefusals((change) => {
      const answers = takers.emit(change).filter((answer) => answer !== undefined);
      // Nobody looks at the document: the words wait there.
      if (answers.length === 0) keepWords(change);
      if (!answers.includes(true)) void tellRefusal();
    }),
  ];
  return () => {
    for (const stop of stops) stop();
  };
}

export function useUnsentChanges() {
  useEffect(deliverUnsent, []);
}

/** What the service refuses is on the screen already: there it becomes again what is stored. */
export function revertRejectedChanges(session: ViewerSession) {
  let refused: AnnotationChange[] = [];

  const takeBack = async (documentId: string) => {
    // A later change of the same mark may hold, also one whose picture is still being stored.
    await Promise.all(refused.map(({ annotationId }) => session.awaitingPicture.get(annotationId)));
    await changeOutbox.settled(documentId);
    const changes = refused;
    refused = [];
    const ids = changes.map(({ annotationId }) => annotationId);
    // After a change of access, the document is opened anew in any case.
    const stored = session.hasAccessChanged
      ? (openedDocument().newAnnotations ?? [])
      : await showStored(session, documentId, ids);
    for (const change of changes) {
      keepWords(change, stored.find(({ annotationId }) => annotationId === change.annotationId)?.xfdf);
    }
    if (!session.hasAccessChanged) await offerUnfinishedWriting(session, documentId);
  };

  const take = (change: AnnotationChange) => {
    const { _id: documentId } = openedDocument();
    if (!documentId || change.roomId !== documentId) return undefined;
    if (refused.push(change) === 1) void takeBack(documentId);
    return session.awaitingPicture.has(change.annotationId) || session.hasAccessChanged;
  };
  return takers.add(take);
}
