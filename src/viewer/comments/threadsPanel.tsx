/*
 * Shows the comments modal over the viewer, driven by the session's observable request. Closing
 * writes undefined back to that observable, so the component keeps no state of its own.
 */
import { ModalCommentsCenter } from '@/comments/panel/ModalCommentsCenter';
import { useObservable } from '@/platform/basics/observableValue';
import type { CommentDialogs } from '../session/CommentDialogs';
import type { CreateViewerFeature } from '../session/viewerFeature';

function ThreadsPanel({ comments: { requestedThread } }: { comments: CommentDialogs }) {
  return (
    <ModalCommentsCenter requested={useObservable(requestedThread)} close={() => requestedThread.set(undefined)} />
  );
}

export const threadsPanel: CreateViewerFeature = ({ comments }) => ({ overlay: <ThreadsPanel comments={comments} /> });
