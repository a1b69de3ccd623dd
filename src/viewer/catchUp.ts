import { Crashlog } from '@/services/crashlog';
import { delay } from '@/services/requestHelpers';
import { dispatch } from '@/services/storeAccess';
import { setDocumentDetailAnnotations } from '@/state/document/documentSlice';
import type { AnnotationItem } from '@/xfdf/annotationDetail';
import { importAnnotationItems, importFirstAnnotations } from './annotationImport';
import { isOnItsWay, whenDelivered } from './changeDelivery';
import { readFromViewer } from './fileAnnotations';
import { takeMissedPageSteps } from './missedPages';
import { fetchStoredAnnotations } from './storedAnnotations';
import { openedDocument, type ViewerSession } from './ViewerSession';

const ATTEMPTS = 5;

async function fetchStored(documentId: string): Promise<AnnotationItem[] | undefined> {
  for (let attempt = 1; attempt <= ATTEMPTS; attempt += 1) {
    try {
      return await fetchStoredAnnotations(documentId);
    } catch (error) {
      if (attempt === ATTEMPTS) Crashlog.reportError(error);
      else await delay(attempt * 1000);
    }
  }
  return undefined;
}

/**
 * Everything stored with the document as it is now. Whatever changed since it was asked for is newer. Nothing when it
 * can't be had, or when the document was left meanwhile.
 */
async function freshAnnotations(session: ViewerSession, documentId: string) {
  await whenDelivered();
  const askedAt = Date.now();
  const stored = await fetchStored(documentId);
  if (!stored || !session.viewer.current || openedDocument()._id !== documentId) return undefined;
  const newer = session.allChanges().filter(({ annotationId, at }) => at >= askedAt || isOnItsWay(annotationId));
  const overtaken = new Set(newer.map(({ annotationId }) => annotationId));
  return { valid: stored.filter(({ annotationId }) => !overtaken.has(annotationId)), newer };
}

/** What others did while the connection was lost was told to nobody here: the stored annotations bring it. */
export async function catchUp(session: ViewerSession, documentId: string) {
  if (!session.hasFirstImport) return;
  await whenDelivered();
  // First of all: the stored annotations are on the pages as they are now.
  await takeMissedPageSteps(session, documentId).catch(Crashlog.reportError);
  const fresh = await freshAnnotations(session, documentId);
  if (!fresh) return;
  const { newer, valid } = fresh;
  const known = new Map((openedDocument().newAnnotations ?? []).map(({ annotationId, xfdf }) => [annotationId, xfdf]));
  const missed = valid.filter(
    ({ annotationId, xfdf }) => known.get(annotationId) !== xfdf || session.lastChange(annotationId),
  );
  dispatch(setDocumentDetailAnnotations([...valid, ...newer]));
  if (missed.length > 0) await importAnnotationItems(session, missed);
}

/** Brings the given annotations back to what is stored, whatever was done to them here, and hands that out. */
export async function showStored(session: ViewerSession, documentId: string, annotationIds: string[]) {
  const fresh = await freshAnnotations(session, documentId);
  if (!session.viewer.current || openedDocument()._id !== documentId) return [];
  const { newer = [], valid = openedDocument().newAnnotations ?? [] } = fresh ?? {};
  const ids = annotationIds.filter((id) => !newer.some(({ annotationId }) => annotationId === id));
  // Replies go with what they answer.
  const isAbout = ({ annotationId, xfdf }: AnnotationItem) =>
    ids.some((id) => annotationId === id || xfdf.includes(id));
  const stored = valid.filter(isAbout);
  const storedIds = new Set(valid.map(({ annotationId }) => annotationId));

  await session.viewer.current.resetAnnotations(ids);
  ids.forEach(session.forgetChange, session);
  const inFile = await readFromViewer(session, (id) => !storedIds.has(id));
  session.scheduleMerge([...ids.map((annotationId) => ({ annotationId, xfdf: '' })), ...inFile.filter(isAbout)]);
  if (stored.length > 0) await importAnnotationItems(session, stored);
  return [...stored, ...inFile];
}

/** The viewer started anew, or shows another file: the list of the opening knows nothing of what happened since. */
export async function importAgain(session: ViewerSession, documentId: string) {
  const fresh = await freshAnnotations(session, documentId);
  if (fresh) dispatch(setDocumentDetailAnnotations([...fresh.valid, ...fresh.newer]));
  await importFirstAnnotations(session);
}
