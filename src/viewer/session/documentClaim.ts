import { dispatch } from '@/services/storeAccess';
import { resetDocumentDetail } from '@/state/document/documentSlice';
import { clearAnnotationsInViewer } from '@/state/viewer/viewerSlice';

let latestClaim = 0;

/**
 * The store holds only one open document. Opening or showing one claims it, so that a viewer that closes late doesn't
 * clear the data of the next.
 */
export function claimOpenDocument() {
  latestClaim += 1;
  return latestClaim;
}

export function releaseOpenDocument(claim: number) {
  if (claim !== latestClaim) return;
  dispatch(resetDocumentDetail());
  dispatch(clearAnnotationsInViewer());
}
