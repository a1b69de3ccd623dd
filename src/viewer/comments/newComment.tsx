import { useEffect, useRef } from 'react';
import { type CommentDraft, commentDrafts, replyDrafts, unsavedTexts } from '@/comments/commentDrafts';
import { type CreateCommentHandle, ModalCreateComment } from '@/comments/ModalCreateComment';
import { useObservable } from '@/platform/basics/observableValue';
import { ToastService } from '@/services/dialogs/toastService';
import { pageIndexAfterAll } from '@/xfdf/pageSteps';
import { PDFCore } from '@/xfdf/pdfCore';
import { plainComment } from '@/xfdf/plainComment';
import { withNewPageNumber } from '@/xfdf/withNewPageNumber';
import { AnnotationEvent } from '@/xfdf/xfdfVocabulary';
import { joinRoom } from '../collaboration/documentRoom';
import type { CommentDialogs } from '../session/CommentDialogs';
import type { OpenViewer } from '../session/OpenViewer';
import { hasPermission } from '../session/permissions';
import type { ViewerSession } from '../session/ViewerSession';
import type { CreateViewerFeature } from '../session/viewerFeature';
import { openThread } from './commentThreads';
import { offerToCopyDrafts, offerToCopyUnsavedText } from './unsavedText';

function CommentDialog({ comments: { drawnComment } }: { comments: CommentDialogs }) {
  const dialog = useRef<CreateCommentHandle>(null);
  const drawn = useObservable(drawnComment);
  useEffect(() => {
    if (drawn) dialog.current?.open();
  }, [drawn]);
  return <ModalCreateComment ref={dialog} onEnd={() => drawnComment.set(undefined)} />;
}

async function findLaterChanges({ document }: OpenViewer, { changesSince, pageRevision }: CommentDraft) {
  if (pageRevision === undefined) return changesSince?.() ?? [];
  if (pageRevision === document.pageRevision) return [];
  return (await joinRoom(document._id ?? '', pageRevision)).pageChanges ?? [];
}

/** Returns the command with the current page number, or undefined if the page was deleted. */
async function withCurrentPageNumber(viewer: OpenViewer, draft: CommentDraft) {
  const changes = await findLaterChanges(viewer, draft);
  return withNewPageNumber(draft.xfdfCommand, (page) => pageIndexAfterAll(changes, page));
}

/** Moves drafts of a local file to the document that was created from it, or discards them. */
export function moveFileDrafts(madeOfFile?: string) {
  for (const drafts of [commentDrafts, replyDrafts, unsavedTexts]) drafts.moveFileDraft(madeOfFile);
}

/** Restores drafts after a reload. If the user can no longer comment, the text can be copied instead. */
export async function resumeDrafts({ comments, hasAccessChanged, pages, viewer }: ViewerSession) {
  // The document has to be reloaded. The drafts are restored after that.
  if (hasAccessChanged.get() || pages.isOutdated) return;
  const { documentId } = viewer;
  if (!hasPermission(viewer.document, 'annotate')) {
    offerToCopyDrafts(documentId);
    return;
  }
  const comment = commentDrafts.take(documentId);
  // The user may already be writing another comment.
  const isFree = !comments.drawnComment.get();
  const xfdfCommand = comment && isFree && (await withCurrentPageNumber(viewer, comment));
  if (xfdfCommand) {
    const position = { pageRevision: viewer.document.pageRevision, changesSince: pages.changesFromNow() };
    // Import it into the viewer, so that it moves with its page while the user writes.
    await viewer.current?.importAnnotationCommand([PDFCore.formatDataAfterAddToViewer(xfdfCommand)]);
    comments.drawnComment.set({ action: AnnotationEvent.ADD, ...comment, ...position, xfdfCommand });
  } else if (comment) unsavedTexts.add(documentId, plainComment(comment.text));
  const reply = replyDrafts.all(documentId).find(({ isInterrupted }) => isInterrupted);
  if (reply && !(await openThread(viewer, comments, { id: reply.annotationId }))) {
    ToastService.error({ msg: 'This comment has been deleted' });
    replyDrafts.discard(documentId, reply);
    unsavedTexts.add(documentId, plainComment(reply.text));
  }
  offerToCopyUnsavedText(documentId);
}

/** Prompts for the text of a new comment annotation. */
export const newComment: CreateViewerFeature = ({ comments }) => ({ overlay: <CommentDialog comments={comments} /> });
