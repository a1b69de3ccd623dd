import { useObservable } from '@/platform/observableValue';
import type { ViewerSession } from './ViewerSession';
import type { CreateViewerFeature } from './viewerFeature';

function OpenDialog({ session }: { session: ViewerSession }) {
  const Dialog = useObservable(session.dialog);
  return Dialog && <Dialog session={session} onClosed={() => session.dialog.set(undefined)} />;
}

/** Draws what the menu and its entries open. */
export const openDialog: CreateViewerFeature = () => ({ Overlay: OpenDialog });
