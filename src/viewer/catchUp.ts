import { Crashlog } from '@/services/crashlog';
import { delay } from '@/services/requestHelpers';
import { dispatch } from '@/services/storeAccess';
import { setDocumentDetailAnnotations } from '@/state/document/documentSlice';
import type { AnnotationItem } from '@/xfdf/annotationDetail';
import { importAnnotationItems } from './annotationImport';
import { isOnItsWay, whenDelivered } from './changeDelivery';
import { openedDocument, type ViewerSession } from './ViewerSession';
import { getNewAnnotationsByDocumentIdApi } from './viewerApi';

const ATTEMPTS = 5;

async function fetchStored(documentId: string): Promise<AnnotationItem[] | undefined> {
  for (let attempt = 1; attempt <= ATTEMPTS; attempt += 1) {
    try {
      return (await getNewAnnotationsByDocumentIdApi(documentId)).data?.getAnnotations ?? [];
    } catch (error) {
      if (attempt === ATTEMPTS) Crashlog.reportError(error);
      else await delay(attempt * 1000);
    }
  }
  return undefined;
}

/**
 * What others did while the connection was lost was told to nobody here: the stored annotations bring it. Whatever changed
 * since they were asked for is newer than they are.
 */
export async function catchUp(session: ViewerSession, documentId: string) {
  await whenDelivered();
  if (!session.hasFirstImport) return;
  const askedAt = Date.now();
  const stored = await fetchStored(documentId);
  if (!stored || !session.viewer.current || openedDocument()._id !== documentId) return;

  const known = new Map((openedDocument().newAnnotations ?? []).map(({ annotationId, xfdf }) => [annotationId, xfdf]));
  const newer = session.allChanges().filter(({ annotationId, at }) => at >= askedAt || isOnItsWay(annotationId));
  const overtaken = new Set(newer.map(({ annotationId }) => annotationId));
  const valid = stored.filter(({ annotationId }) => !overtaken.has(annotationId));
  const missed = valid.filter(
    ({ annotationId, xfdf }) => known.get(annotationId) !== xfdf || session.lastChange(annotationId),
  );
  dispatch(setDocumentDetailAnnotations([...valid, ...newer]));
  if (missed.length > 0) await importAnnotationItems(session, missed);
}
