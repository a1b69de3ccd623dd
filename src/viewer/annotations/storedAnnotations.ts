import { extractError } from '@/services/extractError';
import { delay } from '@/services/requestHelpers';
import { dispatch } from '@/services/storeAccess';
import { setDocumentDetailAnnotations } from '@/state/document/documentSlice';
import { openedDocument } from '../ViewerSession';
import { getNewAnnotationsByDocumentIdApi } from '../viewerApi';

/** All else may pass: a lost answer, a session that is being renewed, a service that is starting. */
const isFinal = (error: unknown) => [400, 403, 404].includes(extractError(error).statusCode);

/** Asks again, each time a little later, unless the service refuses. */
export async function fetchStoredAnnotations(documentId: string, attempts = 3) {
  for (let attempt = 1; ; attempt += 1) {
    try {
      const { data, pageRevision } = await getNewAnnotationsByDocumentIdApi(documentId);
      return { annotations: data?.getAnnotations ?? [], pageRevision };
    } catch (error) {
      if (isFinal(error) || attempt === attempts) throw error;
    }
    await delay(attempt * 1000);
  }
}

/** The comment panels get them, too, while their document is the open one. */
export async function loadStoredAnnotations(documentId: string) {
  const stored = await fetchStoredAnnotations(documentId);
  if (openedDocument()._id === documentId) dispatch(setDocumentDetailAnnotations(stored.annotations));
  return stored;
}
