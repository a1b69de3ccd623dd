/*
 * Renders the function held in the observable, if any, and empties the observable once the dialog
 * reports that it has closed.
 */
import { useObservable } from '@/platform/basics/observableValue';
import type { OpenDialog } from './OpenDialog';
import type { CreateViewerFeature } from './viewerFeature';

function DialogLayer({ dialog }: { dialog: OpenDialog }) {
  return useObservable(dialog)?.(() => dialog.set(undefined));
}

/** Renders the dialog that is set in `session.dialog`. */
export const dialogLayer: CreateViewerFeature = ({ dialog }) => ({ overlay: <DialogLayer dialog={dialog} /> });
