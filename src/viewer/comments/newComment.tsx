import { useEffect, useRef } from 'react';
import { type CommentDraft, commentDrafts, replyDrafts, unsavedTexts } from '@/comments/commentDrafts';
import { plainComment } from '@/comments/commentMarkup';
import { type CreateCommentHandle, ModalCreateComment } from '@/comments/ModalCreateComment';
import { useObservable } from '@/platform/observableValue';
import { ToastService } from '@/services/dialogs/toastService';
import { RoleOfDocument } from '@/state/document/documentEnums';
import { pageIndexAfterAll } from '@/xfdf/pageSteps';
import { PDFCore } from '@/xfdf/pdfCore';
import { hasViewerPermission } from '@/xfdf/viewerPermissions';
import { withNewPageNumber } from '@/xfdf/withNewPageNumber';
import { AnnotationEvent } from '@/xfdf/xfdfVocabulary';
import { joinRoom } from '../collaboration/documentRoom';
import { openedDocument, type ViewerSession } from '../ViewerSession';
import type { CreateViewerFeature } from '../viewerFeature';
import { openThread } from './commentThreads';
import { offerToCopyDrafts, offerToCopyUnsavedText } from './unsavedText';

function CommentDialog({ session }: { session: ViewerSession }) {
  const dialog = useRef<CreateCommentHandle>(null);
  const drawn = useObservable(session.drawnComment);
  useEffect(() => {
    if (drawn) dialog.current?.open();
  }, [drawn]);
  return <ModalCreateComment ref={dialog} onEnd={() => session.drawnComment.set(undefined)} />;
}

/** The command with the present number of its page, or nothing where that is gone. */
async function withCurrentPageNumber(documentId: string, { xfdfCommand, pageRevision }: CommentDraft) {
  const isOld = pageRevision !== undefined && pageRevision !== openedDocument().pageRevision;
  const { pageChanges = [] } = isOld ? await joinRoom(documentId, pageRevision) : {};
  return withNewPageNumber(xfdfCommand, (page) => pageIndexAfterAll(pageChanges, page));
}

/** Goes on with what a reload of the document interrupted. What its writer may no longer say there can be copied. */
export async function resumeDrafts(session: ViewerSession, documentId: string) {
  const madeOfFile = session.params.fromShareExtension ? documentId : undefined;
  for (const writings of [commentDrafts, replyDrafts, unsavedTexts]) writings.moveFileDraft(madeOfFile);
  const { roleOfDocument, shareSetting } = openedDocument();
  if (!hasViewerPermission(roleOfDocument || RoleOfDocument.OWNER, 'mark', shareSetting?.permission)) {
    offerToCopyDrafts(documentId);
    return;
  }
  const comment = commentDrafts.take(documentId);
  // The next one may be half written by now.
  const isFree = !session.drawnComment.get();
  const xfdfCommand = comment && isFree && (await withCurrentPageNumber(documentId, comment));
  if (xfdfCommand) {
    const { pageRevision } = openedDocument();
    // In the viewer it follows its page while its text is written.
    await session.viewer.current?.importAnnotationCommand([PDFCore.formatDataAfterAddToViewer(xfdfCommand)]);
    session.drawnComment.set({ action: AnnotationEvent.ADD, ...comment, xfdfCommand, pageRevision });
  } else if (comment) unsavedTexts.add(documentId, plainComment(comment.text));
  const reply = replyDrafts.all(documentId).find(({ isInterrupted }) => isInterrupted);
  if (reply && !(await openThread(session, { id: reply.annotationId }))) {
    ToastService.error({ msg: 'This comment has been deleted' });
    replyDrafts.discard(documentId, reply);
    unsavedTexts.add(documentId, plainComment(reply.text));
  }
  offerToCopyUnsavedText(documentId);
}

/** Asks for the text of a comment that was drawn. */
export const newComment: CreateViewerFeature = () => ({ Overlay: CommentDialog });
