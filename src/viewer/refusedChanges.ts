import { redoMarkupSymbol } from '@/comments/commentMarkup';
import { unfinishedComments, unfinishedReplies, unsavedTexts } from '@/comments/unfinishedComment';
import { PDFCore } from '@/xfdf/pdfCore';
import { AnnotationEvent, AnnotationNodeName } from '@/xfdf/xfdfVocabulary';
import { firstByName, readXml } from '@/xfdf/xmlDocument';
import { showStored } from './catchUp';
import { type AnnotationChange, followRefusals, isLasting, whenDelivered } from './changeDelivery';
import { offerUnfinishedWriting } from './newComment';
import { reopenDocument } from './reopen';
import { openedDocument, type ViewerSession } from './ViewerSession';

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
  const earlier = unsavedTexts.take(documentId);
  unsavedTexts.keep(documentId, earlier ? `${earlier}\n\n${text}` : text);
}

/** What somebody has written is offered to them again, to be sent once more or copied. */
function keepWriting(documentId: string, { annotationAction, annotationId, xfdf }: AnnotationChange, stored?: string) {
  const written = PDFCore.getCommentContent(xfdf);
  // Resolving a thread leaves a reply that nobody has written.
  const isByHand = PDFCore.isCommentAnnotation(xfdf) && PDFCore.getAttributeFromXfdf(xfdf, 'statemodel') !== 'Marked';
  const isNew = annotationAction === AnnotationEvent.ADD;
  const isKept = stored ? written === PDFCore.getCommentContent(stored) : !isNew;
  if (!written || !isByHand || isKept) return;
  const text = redoMarkupSymbol(written);
  const answered = PDFCore.getAttributeFromXfdf(xfdf, 'inreplyto');
  if (isNew && !answered) unfinishedComments.keep(documentId, { xfdfCommand: xfdf, text });
  else {
    const editedId = isNew ? undefined : annotationId;
    unfinishedReplies.keep(documentId, { annotationId: answered || annotationId, editedId, text });
  }
}

/** What the service refuses is on the screen already: there it becomes again what is stored. */
export function takeBackRefused(session: ViewerSession) {
  let refused: AnnotationChange[] = [];

  const takeBack = async (documentId: string) => {
    // A later change of the same mark may hold, also one whose picture is still being stored.
    await Promise.all(refused.map(({ annotationId }) => session.awaitingPicture.get(annotationId)));
    await whenDelivered();
    const changes = refused;
    refused = [];
    const ids = changes.map(({ annotationId }) => annotationId);
    // After a change of access, the document is opened anew in any case.
    const stored = session.hasAccessChanged
      ? (openedDocument().newAnnotations ?? [])
      : await showStored(session, documentId, ids);
    for (const change of changes) {
      const before = stored.find(({ annotationId }) => annotationId === change.annotationId)?.xfdf;
      keepWriting(documentId, change, before);
      keepTyped(documentId, change, before);
    }
    if (!session.hasAccessChanged) await offerUnfinishedWriting(session, documentId);
  };

  return followRefusals((change) => {
    const { _id: documentId } = openedDocument();
    if (!documentId || change.roomId !== documentId) return false;
    if (isLasting(change)) {
      if (refused.push(change) === 1) void takeBack(documentId);
      if (session.awaitingPicture.has(change.annotationId)) return true;
    } else if (!session.isOutdated) {
      // Marks on pages that nobody else has would end up in the wrong place.
      session.isOutdated = true;
      reopenDocument(session);
    }
    return session.hasAccessChanged;
  });
}
