/*
 * Sends annotation changes to the server and tells the people concerned. `emitAnnotation` records
 * edits of files on the device, completes the author, sends mentions, splits the command into
 * single annotations and hands each to `changeOutbox`. The lookup helpers read the comment panels'
 * data from the store, so they find only what has been merged there.
 */
import { scheduleRatingPrompt } from '@/services/ratingPrompt';
import { socket } from '@/services/socket/socketClient';
import { SocketEvent } from '@/services/socket/socketEvent';
import { dispatch, getState, isSignedIn } from '@/services/storeAccess';
import { isEmailAddress } from '@/services/texts/textHelpers';
import { isOnDevice } from '@/state/document/documentEnums';
import { confirmUpdatingAnnotationOfAnother } from '@/state/document/documentSlice';
import type { DocumentDetail } from '@/state/document/documentState';
import { SourceRatingPrompt } from '@/state/rating/ratingSlice';
import type { CommentPayload, EmittedChange } from '@/viewer-bridge/ViewerContext';
import type { XfdfCommand } from '@/xfdf/annotationDetail';
import { createAnnotationMap } from '@/xfdf/annotationMap';
import { PDFCore } from '@/xfdf/pdfCore';
import { AnnotationEvent, DocumentEventNames } from '@/xfdf/xfdfVocabulary';
import { changeOutbox } from '../outbox/changeOutbox';
import { editsOf } from '../outbox/deviceEdits';
import type { EmittingViewer } from '../session/OpenViewer';
import { signedInUser } from '../session/signedInUser';

/** Finds an annotation, comment or reply in the data of the comment panels. */
export function findAnnotation(annotationId: string) {
  // Roots are looked up directly by ID. Only then are the reply lists searched, one level deep,
  // and the result is undefined if neither has the ID.
  const { commentsObject, normalAnnotationsObject } = getState().viewer;
  const roots = createAnnotationMap(normalAnnotationsObject, commentsObject);
  return (
    roots[annotationId] ??
    Object.values(roots).find(({ replyLists }) => replyLists[annotationId])?.replyLists[annotationId]
  );
}

export function authorOf(annotationId: string) {
  // The stored email comes first, and the XFDF is read only if it is empty. An unknown annotation
  // gives an empty string.
  const found = findAnnotation(annotationId);
  return found ? found.email || PDFCore.getAuthorEmailFromXfdf(found.xfdf) : '';
}

/** Notifies an author that another user has changed or deleted their annotation. */
export function notifyAuthor(author: string, action: string, document: DocumentDetail) {
  const { _id: documentId = '', remoteId = '' } = document;
  // Nobody is notified about changes to their own annotations, and authors such as 'Guest' have no
  // address to write to.
  if (!isSignedIn() || !isEmailAddress(author) || author === signedInUser().email) return;
  dispatch(confirmUpdatingAnnotationOfAnother({ authorEmails: [author], action, documentId, remoteId }));
}

function interactionOf(xfdf: XfdfCommand) {
  // Tested before the action, so a reply counts as a reply whatever the action is.
  if (PDFCore.isReplyXfdf(xfdf)) return DocumentEventNames.COMMENT_REPLIED;
  return PDFCore.getActionFromXfdf(xfdf) === AnnotationEvent.DELETE
    ? DocumentEventNames.COMMENT_DELETED
    : DocumentEventNames.DOCUMENT_COMMENTED;
}

function sendMentions(xfdf: XfdfCommand, taggedUsers: string[], documentId?: string) {
  const { _id: id, name } = signedInUser();
  // For a reply, `annotationId` is the annotation it answers, from `inreplyto`. Otherwise it is
  // the annotation's own `name`.
  socket.emit(SocketEvent.SEND_MENTION_EMAIL, {
    comment: PDFCore.getCommentContent(xfdf),
    commenter: { name, id },
    documentId,
    taggedUsers,
    annotationId: PDFCore.getAttributeFromXfdf(xfdf, 'inreplyto') || PDFCore.getAttributeFromXfdf(xfdf, 'name'),
  });
}

/** Sets the current user as the author of annotations made before signing in. */
export function withAuthor(xfdf: XfdfCommand) {
  const { email } = signedInUser();
  const author = PDFCore.getAuthorEmailFromXfdf(xfdf);
  // Only a missing author or 'Guest' is replaced. An annotation by another user keeps its author,
  // even if the current user has changed it.
  const isNobodys = !author || author === 'Guest';
  return email && isNobodys ? PDFCore.setAttributeForCommentNode(xfdf, 'title', email) : xfdf;
}

/**
 * Sends a change to the server and to everyone who has the document open, with one message per annotation. Resolves to
 * false if the server rejects any of them.
 */
export async function emitAnnotation(change: EmittedChange, viewer: EmittingViewer): Promise<boolean> {
  const { document } = viewer;
  const { action = '', annotationType, comment, imageRemoteId, xfdfCommand = '' } = change;
  // A caller can pass an empty list to send no mentions, for example for an edit that mentions
  // nobody new. Only when the field is missing do all mentioned emails count.
  const { newlyMentioned = comment?.mentionedEmails ?? [] } = change;
  // Must come before the sign-in check, because edits of a file on the device are recorded for
  // signed-out users too.
  if (isOnDevice(document)) editsOf(viewer).addChange(change);
  // Nothing has to be sent here, which counts as success: false is reserved for a rejection.
  if (!isSignedIn() || !document._id) return true;
  const author = PDFCore.getAuthorEmailFromXfdf(xfdfCommand);
  const xfdf = PDFCore.isCommentAnnotation(xfdfCommand) ? withAuthor(xfdfCommand) : xfdfCommand;
  if (!change.isSkipCheckRatingPrompt) scheduleRatingPrompt(SourceRatingPrompt.VIEWER);
  if (newlyMentioned.length > 0) sendMentions(xfdf, newlyMentioned, document._id);

  const items = PDFCore.parseXfdf(xfdf, action);
  // If parsing finds no single annotations in a command that isn't empty, the whole command is
  // sent as one item, so that the change isn't lost.
  if (items.length === 0 && !PDFCore.isEmptyAnnotation(xfdf)) {
    items.push({ xfdf, annotationId: PDFCore.getAttributeFromXfdf(xfdf, 'name') });
  }
  const payloadComment: CommentPayload = { ...comment, commentInteractionEvent: interactionOf(xfdf) };
  // A change made on an earlier page order carries its own revision. The document's current one is
  // only the fallback.
  const { pageRevision = document.pageRevision } = change;
  // All deliveries start without waiting for each other, and share the action, comment and page
  // revision. A command with three annotations gives three messages.
  const taken = items.map(({ annotationId }) => {
    if (action === AnnotationEvent.MODIFY) notifyAuthor(author, action, document);
    return changeOutbox.deliver({
      roomId: document._id,
      annotationAction: action,
      annotationType,
      userId: signedInUser()._id,
      email: signedInUser().email,
      xfdf,
      annotationId,
      imageRemoteId,
      comment: payloadComment,
      pageRevision,
    });
  });
  // Only an exact false counts as a rejection: true, false, true gives false, and an empty list
  // gives true. If a delivery throws, the returned promise rejects instead.
  return !(await Promise.all(taken)).includes(false);
}
