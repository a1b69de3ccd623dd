import { useEffect, useRef } from 'react';
import { plainComment } from '@/comments/commentMarkup';
import { type CreateCommentHandle, ModalCreateComment } from '@/comments/ModalCreateComment';
import {
  type UnfinishedComment,
  unfinishedComments,
  unfinishedReplies,
  unsavedTexts,
} from '@/comments/unfinishedComment';
import { useWatched } from '@/platform/watchedValue';
import { ToastService } from '@/services/dialogs/toastService';
import { RoleOfDocument } from '@/state/document/documentEnums';
import { mayWithDocument } from '@/xfdf/documentRights';
import { placeAfterAll } from '@/xfdf/pageSteps';
import { PDFCore } from '@/xfdf/pdfCore';
import { repaged } from '@/xfdf/repaged';
import { AnnotationEvent } from '@/xfdf/xfdfVocabulary';
import { openThread } from './commentThreads';
import { joinRoom } from './documentRoom';
import { offerUnsavedTexts, offerUnsavedWords } from './unsavedWords';
import { openedDocument, type ViewerSession } from './ViewerSession';
import type { CreateViewerFeature } from './viewerFeature';

function CommentDialog({ session }: { session: ViewerSession }) {
  const dialog = useRef<CreateCommentHandle>(null);
  const drawn = useWatched(session.drawnComment);
  useEffect(() => {
    if (drawn) dialog.current?.open();
  }, [drawn]);
  return <ModalCreateComment ref={dialog} onEnd={() => session.drawnComment.set(undefined)} />;
}

/** The command with the present number of its page, or nothing where that is gone. */
async function onPageNow(documentId: string, { xfdfCommand, pageRevision }: UnfinishedComment) {
  const isOld = pageRevision !== undefined && pageRevision !== openedDocument().pageRevision;
  const { pageChanges = [] } = isOld ? await joinRoom(documentId, pageRevision) : {};
  return repaged(xfdfCommand, (page) => placeAfterAll(pageChanges, page));
}

/** Goes on with what a reload of the document interrupted. What its writer may no longer say there can be copied. */
export async function offerUnfinishedWriting(session: ViewerSession, documentId: string) {
  const madeOfFile = session.params.fromShareExtension ? documentId : undefined;
  for (const writings of [unfinishedComments, unfinishedReplies, unsavedTexts]) writings.leaveFile(madeOfFile);
  const { roleOfDocument, shareSetting } = openedDocument();
  if (!mayWithDocument(roleOfDocument || RoleOfDocument.OWNER, 'mark', shareSetting?.permission)) {
    offerUnsavedWords(documentId);
    return;
  }
  const comment = unfinishedComments.take(documentId);
  // The next one may be half written by now.
  const isFree = !session.drawnComment.get();
  const xfdfCommand = comment && isFree && (await onPageNow(documentId, comment));
  if (xfdfCommand) {
    const { pageRevision } = openedDocument();
    // In the viewer it follows its page while its text is written.
    await session.viewer.current?.importAnnotationCommand([PDFCore.formatDataAfterAddToViewer(xfdfCommand)]);
    session.drawnComment.set({ action: AnnotationEvent.ADD, ...comment, xfdfCommand, pageRevision });
  } else if (comment) unsavedTexts.add(documentId, plainComment(comment.text));
  const reply = unfinishedReplies.all(documentId).find(({ isInterrupted }) => isInterrupted);
  if (reply && !(await openThread(session, { id: reply.annotationId }))) {
    ToastService.error({ msg: 'This comment has been deleted' });
    unfinishedReplies.drop(documentId, reply);
    unsavedTexts.add(documentId, plainComment(reply.text));
  }
  offerUnsavedTexts(documentId);
}

/** Asks for the text of a comment that was drawn. */
export const newComment: CreateViewerFeature = () => ({ Layer: CommentDialog });
