import { ModalCommentsCenter } from '@/comments/panel/ModalCommentsCenter';
import { useWatched } from '@/platform/watchedValue';
import type { ViewerSession } from './ViewerSession';
import type { CreateViewerFeature } from './viewerFeature';

function ThreadsPanel({ session: { askedThread } }: { session: ViewerSession }) {
  return <ModalCommentsCenter asked={useWatched(askedThread)} close={() => askedThread.set(undefined)} />;
}

/** Shows the threads that the viewer's buttons and marks lead to. */
export const threadsPanel: CreateViewerFeature = () => ({ Layer: ThreadsPanel });
