import { ModalCommentsCenter } from '@/comments/panel/ModalCommentsCenter';
import { useObservable } from '@/platform/observableValue';
import type { CommentDialogs } from '../CommentDialogs';
import type { CreateViewerFeature } from '../viewerFeature';

function ThreadsPanel({ comments: { requestedThread } }: { comments: CommentDialogs }) {
  return (
    <ModalCommentsCenter requested={useObservable(requestedThread)} close={() => requestedThread.set(undefined)} />
  );
}

export const threadsPanel: CreateViewerFeature = ({ comments }) => ({ overlay: <ThreadsPanel comments={comments} /> });
