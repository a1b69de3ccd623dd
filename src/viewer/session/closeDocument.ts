import { dispatch, getState } from '@/services/storeAccess';
import { closeViewerDocument } from '@/state/document/documentSlice';
import { clearAnnotationsInViewer } from '@/state/viewer/viewerSlice';

/** Removes a viewer's document from the store. The comment panels may already belong to the next viewer. */
export function closeDocument(viewerId: string) {
  dispatch(closeViewerDocument(viewerId));
  if (Object.keys(getState().document.viewerDocuments).length === 0) dispatch(clearAnnotationsInViewer());
}
