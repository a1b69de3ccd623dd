import { useEffect, useRef } from 'react';
import { type CreateCommentHandle, ModalCreateComment } from '@/comments/ModalCreateComment';
import { unfinishedComments, unfinishedReplies } from '@/comments/unfinishedComment';
import { ToastService } from '@/services/dialogs/toastService';
import { RoleOfDocument } from '@/state/document/documentEnums';
import { mayWithDocument } from '@/xfdf/documentRights';
import { AnnotationEvent } from '@/xfdf/xfdfVocabulary';
import { openThread } from './commentThreads';
import { offerUnsavedWords } from './unsavedWords';
import { openedDocument, type ViewerSession } from './ViewerSession';
import type { CreateViewerFeature } from './viewerFeature';
import { useWatched } from './watchedValue';

function CommentDialog({ session }: { session: ViewerSession }) {
  const dialog = useRef<CreateCommentHandle>(null);
  const drawn = useWatched(session.drawnComment);
  useEffect(() => {
    if (drawn) dialog.current?.open();
  }, [drawn]);
  return <ModalCreateComment ref={dialog} />;
}

/** Goes on with what a reload of the document interrupted. What its writer may no longer say there can be copied. */
export async function offerUnfinishedWriting(session: ViewerSession, documentId: string) {
  const { roleOfDocument, shareSetting } = openedDocument();
  if (!mayWithDocument(roleOfDocument || RoleOfDocument.OWNER, 'mark', shareSetting?.permission)) {
    offerUnsavedWords(documentId);
    return;
  }
  const comment = unfinishedComments.take(documentId);
  if (comment) session.drawnComment.set({ action: AnnotationEvent.ADD, ...comment });
  const reply = unfinishedReplies.take(documentId);
  if (reply && !(await openThread(session, { id: reply.annotationId }, reply))) {
    ToastService.error({ msg: 'This comment has been deleted' });
    unfinishedReplies.keep(documentId, reply);
  }
  offerUnsavedWords(documentId);
}

/** Asks for the text of a comment that was drawn. */
export const newComment: CreateViewerFeature = () => ({ Layer: CommentDialog });
