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
import { openedDocument } from '../openedDocument';
import type { ViewerSession } from '../ViewerSession';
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

/** Returns the command with the current page number, or undefined if the page was deleted. */
async function withCurrentPageNumber(documentId: string, { xfdfCommand, pageRevision }: CommentDraft) {
  const isOld = pageRevision !== undefined && pageRevision !== openedDocument().pageRevision;
  const { pageChanges = [] } = isOld ? await joinRoom(documentId, pageRevision) : {};
  return withNewPageNumber(xfdfCommand, (page) => pageIndexAfterAll(pageChanges, page));
}

/** Restores drafts after a reload. If the user can no longer comment, the text can be copied instead. */
export async function resumeDrafts(session: ViewerSession, documentId: string) {
  const madeOfFile = session.params.fromShareExtension ? documentId : undefined;
  for (const writings of [commentDrafts, replyDrafts, unsavedTexts]) writings.moveFileDraft(madeOfFile);
  const { roleOfDocument, shareSetting } = openedDocument();
  if (!hasViewerPermission(roleOfDocument || RoleOfDocument.OWNER, 'mark', shareSetting?.permission)) {
    offerToCopyDrafts(documentId);
    return;
  }
  const comment = commentDrafts.take(documentId);
  // The user may already be writing another comment.
  const isFree = !session.drawnComment.get();
  const xfdfCommand = comment && isFree && (await withCurrentPageNumber(documentId, comment));
  if (xfdfCommand) {
    const { pageRevision } = openedDocument();
    // Import it into the viewer, so that it moves with its page while the user writes.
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

/** Prompts for the text of a new comment annotation. */
export const newComment: CreateViewerFeature = () => ({ Overlay: CommentDialog });
