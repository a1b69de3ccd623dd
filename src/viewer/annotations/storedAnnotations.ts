import { responseStatusOf } from '@/services/errors/responseStatus';
import { delay } from '@/services/requestHelpers';
import { dispatch } from '@/services/storeAccess';
import { setDocumentDetailAnnotations } from '@/state/document/documentSlice';
import type { AnnotationItem } from '@/xfdf/annotationDetail';
import { isSuperseded } from '@/xfdf/concurrentEdits';
import { changeOutbox } from '../outbox/changeOutbox';
import { getNewAnnotationsByDocumentIdApi } from '../session/viewerApi';

/** Other errors can be temporary: a lost response, an expired session, a restarting server. */
const isFinal = (error: unknown) => [400, 403, 404].includes(responseStatusOf(error));

/** Retries with increasing delays, unless the server rejects the request. */
export async function fetchStoredAnnotations(documentId: string, attempts = 3) {
  for (let attempt = 1; ; attempt += 1) {
    try {
      return await getNewAnnotationsByDocumentIdApi(documentId);
    } catch (error) {
      if (isFinal(error) || attempt === attempts) throw error;
    }
    await delay(attempt * 1000);
  }
}

/**
 * Adds the user's unsent changes, except those that are older than the stored ones, and those of other page revisions,
 * which could end up on the wrong page.
 */
function withPendingChanges(documentId: string, stored: AnnotationItem[], storedRevision = 0) {
  const items = new Map(stored.map((item) => [item.annotationId, item]));
  for (const { annotationId, xfdf, pageRevision = 0 } of changeOutbox.pendingChanges(documentId)) {
    const known = items.get(annotationId);
    const isOutdated = known !== undefined && isSuperseded(xfdf, known.xfdf);
    if (pageRevision === storedRevision && !isOutdated) items.set(annotationId, { annotationId, xfdf });
  }
  return [...items.values()];
}

export async function loadStoredAnnotations(documentId: string) {
  const { pageRevision, annotations: stored } = await fetchStoredAnnotations(documentId);
  const annotations = withPendingChanges(documentId, stored, pageRevision);
  dispatch(setDocumentDetailAnnotations({ documentId, newAnnotations: annotations }));
  return { pageRevision, annotations };
}
