import { CRASH_LOG_EVENT } from '@/services/crashlog';
import { whileLoading } from '@/services/requests/loading';
import { socket } from '@/services/socketClient';
import { dispatch } from '@/services/storeAccess';
import { setLoadingApp } from '@/state/app/appSlice';
import { setDocumentDetailAnnotations } from '@/state/document/documentSlice';
import type { AnnotationItem } from '@/xfdf/annotationDetail';
import { PDFCore } from '@/xfdf/pdfCore';
import { importAnnotationItems, importFirstAnnotations } from '../annotations/annotationImport';
import { readViewerAnnotations } from '../annotations/fileAnnotations';
import type { LastChange } from '../annotations/LastChanges';
import { fetchStoredAnnotations } from '../annotations/storedAnnotations';
import { openedDocument, signedInUser } from '../openedDocument';
import { type AnnotationChange, changeOutbox } from '../outbox/changeOutbox';
import type { ViewerSession } from '../ViewerSession';
import { applyMissedPageChanges } from './pageChanges';
import { readAtPageRevision } from './readAtPageRevision';

/** Resolves to undefined on errors, so that the annotations on screen stay. */
const fetchStored = (documentId: string, attempts = 5) =>
  fetchStoredAnnotations(documentId, attempts).catch(() => undefined);

interface StoredAnnotations {
  valid: AnnotationItem[];
  /** Changed by this or another user since the request was sent. */
  newer: AnnotationItem[];
}

const dateOf = (xfdf: string) => PDFCore.getDateFromXfdf(xfdf)?.getTime() || 0;

/** True if the server doesn't know a local change. Deletions have no date, so the time of the change is used. */
function isMissing({ xfdf, at }: { xfdf: string; at: number }, stored?: string) {
  const isDeletion = PDFCore.isDeleteXfdfCommand(xfdf);
  if (stored === undefined || PDFCore.isDeleteXfdfCommand(stored)) return stored === undefined && !isDeletion;
  return dateOf(stored) < (isDeletion ? at : dateOf(xfdf));
}

/** It can take this long until a lost connection is noticed. */
const MAX_UNNOTICED_OUTAGE_MS = 45_000;

/**
 * Finds changes that were sent on a dying connection to a server without acknowledgements. Older ones have arrived,
 * even if they were overwritten since.
 */
function findLostChanges(changes: LastChange[], annotations: AnnotationItem[]) {
  if (socket.sendsAcknowledgements !== false) return [];
  const stored = new Map(annotations.map(({ annotationId, xfdf }) => [annotationId, xfdf]));
  return changes.filter(
    (change) =>
      change.isOwn &&
      change.at > socket.lostAt - MAX_UNNOTICED_OUTAGE_MS &&
      isMissing(change, stored.get(change.annotationId)),
  );
}

function toOutgoingChange({ annotationId, xfdf }: LastChange, roomId: string): AnnotationChange {
  const { _id: userId = '', email } = signedInUser();
  return { roomId, userId, email, annotationId, annotationAction: PDFCore.getActionFromXfdf(xfdf), xfdf };
}

/** The pages are outdated, so only changes that don't refer to a page can be sent again. */
async function resendLostChanges(session: ViewerSession, documentId: string) {
  const stored = await fetchStored(documentId);
  const lost = stored ? findLostChanges(session.lastChanges.all(), stored.annotations) : [];
  changeOutbox.deliverWithoutPages(lost.map((change) => toOutgoingChange(change, documentId)));
}

/** Fetches the stored annotations, and calls `take` while the pages match their page revision. */
async function withStoredAnnotations(
  session: ViewerSession,
  documentId: string,
  take: (fresh: StoredAnnotations) => unknown,
  fetch = () => fetchStored(documentId),
) {
  let known = new Set<LastChange>();
  const read = async () => {
    await changeOutbox.settled(documentId);
    known = new Set(session.lastChanges.all());
    return fetch();
  };
  await readAtPageRevision(session, read, ({ annotations }) => {
    const isNewer = (change: LastChange) => !known.has(change) || changeOutbox.isPending(change.annotationId);
    const changes = session.lastChanges.all();
    const newer = changes.filter(isNewer);
    const lost = findLostChanges(
      changes.filter((change) => !isNewer(change)),
      annotations,
    );
    for (const change of lost) void changeOutbox.deliver(toOutgoingChange(change, documentId));
    newer.push(...lost);
    const overtaken = new Set(newer.map(({ annotationId }) => annotationId));
    return take({ valid: annotations.filter(({ annotationId }) => !overtaken.has(annotationId)), newer });
  });
}

/** Imports stored annotations that aren't on the screen yet. */
export async function importMissedAnnotations(session: ViewerSession, documentId: string) {
  await withStoredAnnotations(session, documentId, async ({ newer, valid }) => {
    const known = new Map(
      (openedDocument().newAnnotations ?? []).map(({ annotationId, xfdf }) => [annotationId, xfdf]),
    );
    const missed = valid.filter(
      ({ annotationId, xfdf }) => known.get(annotationId) !== xfdf || session.lastChanges.get(annotationId),
    );
    dispatch(setDocumentDetailAnnotations([...valid, ...newer]));
    if (missed.length > 0) await importAnnotationItems(session, missed);
  });
}

/** Fetches what other users changed while this client was offline: first the pages, then the annotations on them. */
export async function syncAfterReconnect(session: ViewerSession, documentId: string) {
  // Another user's saving may have ended meanwhile, and the event isn't sent again.
  void session.runExclusive(() => session.isCollaboratorSyncing.set(false));
  const pages = applyMissedPageChanges(session, documentId);
  const { hasImportedAnnotations } = session;
  await pages;
  // We can't map these pages to those of the new file.
  if (session.pages.isOutdated) changeOutbox.moveHeld(documentId, () => undefined);
  changeOutbox.sendHeld(documentId);
  if (!hasImportedAnnotations) return;
  if (session.pages.isOutdated) await resendLostChanges(session, documentId);
  else await importMissedAnnotations(session, documentId);
}

/**
 * Records local changes, so that older remote ones don't overwrite them. If an image finishes uploading after the
 * document was reopened, the server sends its annotation only to other users, so we fetch it. Returns the unsubscribe
 * function.
 */
export function trackLocalChanges(session: ViewerSession, documentId: string) {
  const stops = [
    changeOutbox.onDeliver(({ annotationId, imageRemoteId, roomId, xfdf }) => {
      if (roomId !== documentId) return;
      if (imageRemoteId && !session.lastChanges.get(annotationId)) void importMissedAnnotations(session, documentId);
      else session.lastChanges.record(annotationId, xfdf, true);
    }),
  ];
  if (openedDocument().pageRevision === undefined) stops.push(changeOutbox.holdUntilSynced(documentId));
  return () => {
    for (const stop of stops) stop();
  };
}

/**
 * Resets the given annotations to their stored state, discarding local changes. Resolves to the restored annotations.
 */
export async function restoreStoredAnnotations(session: ViewerSession, documentId: string, annotationIds: string[]) {
  let shown: AnnotationItem[] = [];
  await withStoredAnnotations(session, documentId, async ({ newer, valid }) => {
    const ids = annotationIds.filter((id) => !newer.some(({ annotationId }) => annotationId === id));
    // Includes replies, which contain the ID of their parent comment.
    const isAbout = ({ annotationId, xfdf }: AnnotationItem) =>
      ids.some((id) => annotationId === id || xfdf.includes(id));
    const stored = valid.filter(isAbout);
    const storedIds = new Set(valid.map(({ annotationId }) => annotationId));

    await session.viewer.current?.resetAnnotations(ids);
    for (const id of ids) session.lastChanges.forget(id);
    const inFile = await readViewerAnnotations(session, (id) => !storedIds.has(id));
    session.merges.schedule([...ids.map((annotationId) => ({ annotationId, xfdf: '' })), ...inFile.filter(isAbout)]);
    if (stored.length > 0) await importAnnotationItems(session, stored);
    shown = [...stored, ...inFile];
  });
  return shown;
}

const importAll = (session: ViewerSession, eventName?: string) => async (fresh: StoredAnnotations) => {
  dispatch(setDocumentDetailAnnotations([...fresh.valid, ...fresh.newer]));
  await importFirstAnnotations(session, eventName);
};

/** After the viewer has restarted or loaded another file, the list fetched on opening is out of date. */
export const reimportAnnotations = (session: ViewerSession, documentId: string) =>
  withStoredAnnotations(session, documentId, importAll(session));

/** Updates the document after the app was in the background. */
export async function reloadAnnotationsSilently(session: ViewerSession) {
  const { _id: documentId } = openedDocument();
  if (!documentId || !session.isReloadPending) return;
  session.isReloadPending = false;
  const covered = <Value>(work: () => Promise<Value>) => whileLoading(setLoadingApp, work);
  const take = importAll(session, CRASH_LOG_EVENT.RELOAD_DOCUMENT_SILENT);
  // Shows no loading overlay while local changes are being sent. Offline, that would never end.
  await withStoredAnnotations(
    session,
    documentId,
    (fresh) => covered(() => take(fresh)),
    () => covered(() => fetchStored(documentId, 1)),
  );
}
