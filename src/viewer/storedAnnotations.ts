/*
 * Fetches a document's annotations with their page revision and shares the annotations through the
 * store if the document is still open.
 */
import { dispatch } from '@/services/storeAccess';
import { setDocumentDetailAnnotations } from '@/state/document/documentSlice';
import { openedDocument } from './ViewerSession';
import { getNewAnnotationsByDocumentIdApi } from './viewerApi';

export async function fetchStoredAnnotations(documentId: string) {
  const { data, pageRevision } = await getNewAnnotationsByDocumentIdApi(documentId);
  return { annotations: data?.getAnnotations ?? [], pageRevision };
}

/** The comment panels get them, too, while their document is the open one. */
export async function loadStoredAnnotations(documentId: string) {
  const stored = await fetchStoredAnnotations(documentId);
  // Checked after the fetch, because another document may have been opened in the meantime.
  if (openedDocument()._id === documentId) dispatch(setDocumentDetailAnnotations(stored.annotations));
  return stored;
}
