import { dispatch } from '@/services/storeAccess';
import { resetDocumentDetail } from '@/state/document/documentSlice';
import { clearAnnotationsInViewer } from '@/state/viewer/viewerSlice';

let latestClaim = 0;

/**
 * The store holds one open document. Whoever opens or shows one claims it, so that a viewer that closes late doesn't
 * clear away what the next one has loaded.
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
