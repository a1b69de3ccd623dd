import { useEffect, useRef } from 'react';
import { type CreateCommentHandle, ModalCreateComment } from '@/comments/ModalCreateComment';
import type { ViewerSession } from './ViewerSession';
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

/** Asks for the text of a comment that was drawn. */
export const newComment: CreateViewerFeature = () => ({ Layer: CommentDialog });
