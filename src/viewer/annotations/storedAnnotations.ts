import { extractError } from '@/services/extractError';
import { delay } from '@/services/requestHelpers';
import { dispatch } from '@/services/storeAccess';
import { setDocumentDetailAnnotations } from '@/state/document/documentSlice';
import type { AnnotationItem } from '@/xfdf/annotationDetail';
import { changeOutbox } from '../outbox/changeOutbox';
import { openedDocument } from '../ViewerSession';
import { getNewAnnotationsByDocumentIdApi } from '../viewerApi';

/** All else may pass: a lost answer, a session that is being renewed, a service that is starting. */
const isFinal = (error: unknown) => [400, 403, 404].includes(extractError(error).statusCode);

/** Asks again, each time a little later, unless the service refuses. */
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

/** With what the user has drawn without a live connection. On other pages than these it would land in the wrong place. */
function withPendingChanges(documentId: string, stored: AnnotationItem[], storedRevision = 0) {
  const items = new Map(stored.map((item) => [item.annotationId, item]));
  for (const { annotationId, xfdf, pageRevision = 0 } of changeOutbox.pendingChanges(documentId)) {
    if (pageRevision === storedRevision) items.set(annotationId, { annotationId, xfdf });
  }
  return [...items.values()];
}

/** The comment panels get them, too, while their document is the open one. */
export async function loadStoredAnnotations(documentId: string) {
  const { pageRevision, annotations: stored } = await fetchStoredAnnotations(documentId);
  const annotations = withPendingChanges(documentId, stored, pageRevision);
  if (openedDocument()._id === documentId) dispatch(setDocumentDetailAnnotations(annotations));
  return { pageRevision, annotations };
}
