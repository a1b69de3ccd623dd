import { dispatch } from '@/services/storeAccess';
import { setDocumentDetailAnnotations } from '@/state/document/documentSlice';
import { openedDocument } from './ViewerSession';
import { getNewAnnotationsByDocumentIdApi } from './viewerApi';

export const fetchStoredAnnotations = async (documentId: string) =>
  (await getNewAnnotationsByDocumentIdApi(documentId)).data?.getAnnotations ?? [];

/** The comment panels get them, too, while their document is the open one. */
export async function loadStoredAnnotations(documentId: string) {
  const annotations = await fetchStoredAnnotations(documentId);
  if (openedDocument()._id === documentId) dispatch(setDocumentDetailAnnotations(annotations));
  return annotations;
}
