import { ModalCommentsCenter } from '@/comments/panel/ModalCommentsCenter';
import { useObservable } from '@/platform/observableValue';
import type { ViewerSession } from '../ViewerSession';
import type { CreateViewerFeature } from '../viewerFeature';

function ThreadsPanel({ session: { requestedThread } }: { session: ViewerSession }) {
  return (
    <ModalCommentsCenter requested={useObservable(requestedThread)} close={() => requestedThread.set(undefined)} />
  );
}

export const threadsPanel: CreateViewerFeature = () => ({ Overlay: ThreadsPanel });
