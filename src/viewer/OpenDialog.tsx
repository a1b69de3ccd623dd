import { useObservable } from '@/platform/observableValue';
import type { ViewerSession } from './ViewerSession';
import type { CreateViewerFeature } from './viewerFeature';

function OpenDialog({ session }: { session: ViewerSession }) {
  // The value is a component, not an element, and JSX needs the capital letter to treat it as one.
  // Closing sets undefined, which unmounts the dialog and drops its local state.
  const Dialog = useObservable(session.dialog);
  return Dialog && <Dialog session={session} onClosed={() => session.dialog.set(undefined)} />;
}

/** Renders the dialog that is set in `session.dialog`. */
export const openDialog: CreateViewerFeature = () => ({ Overlay: OpenDialog });
