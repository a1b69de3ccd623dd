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
import { type AnnotationChange, changeOutbox } from '../outbox/changeOutbox';
import { openedDocument, signedInUser, type ViewerSession } from '../ViewerSession';
import { applyMissedPageChanges } from './pageChanges';
import { readAtPageRevision } from './readAtPageRevision';

/** What is shown stays when nothing can be had. */
const fetchStored = (documentId: string, attempts = 5) =>
  fetchStoredAnnotations(documentId, attempts).catch(() => undefined);

interface StoredAnnotations {
  valid: AnnotationItem[];
  /** Changed here, or by others, since the rest was asked for. */
  newer: AnnotationItem[];
}

const dateOf = (xfdf: string) => PDFCore.getDateFromXfdf(xfdf)?.getTime() || 0;

/** Whether what was done to a mark here never became known. Deletions carry no date. */
function isMissing({ xfdf, at }: { xfdf: string; at: number }, stored?: string) {
  const isDeletion = PDFCore.isDeleteXfdfCommand(xfdf);
  if (stored === undefined || PDFCore.isDeleteXfdfCommand(stored)) return stored === undefined && !isDeletion;
  return dateOf(stored) < (isDeletion ? at : dateOf(xfdf));
}

/** A connection may be dead for as long as this before anybody notices. */
const MAX_UNNOTICED_OUTAGE_MS = 45_000;

/** What went into a dying connection, to a service that confirms nothing. What is older arrived, whatever became of it. */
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

/** The pages here are outdated: only what names no page can still be sent. */
async function resendLostChanges(session: ViewerSession, documentId: string) {
  const stored = await fetchStored(documentId);
  const lost = stored ? findLostChanges(session.lastChanges.all(), stored.annotations) : [];
  changeOutbox.deliverWithoutPages(lost.map((change) => toOutgoingChange(change, documentId)));
}

/** Everything stored with the document as it is now; taken while the pages are those that it names. */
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

/** Takes up what is stored and isn't on the screen. */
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

/** What others did while the connection was lost was told to nobody here: first the pages, then the marks on them. */
export async function syncAfterReconnect(session: ViewerSession, documentId: string) {
  // A colleague's file may have been stored meanwhile: that isn't told again.
  void session.runExclusive(() => session.isCollaboratorSyncing.set(false));
  const pages = applyMissedPageChanges(session, documentId);
  const { hasImportedAnnotations } = session;
  await pages;
  // Nobody can tell where these pages are in the new file.
  if (session.pages.isOutdated) changeOutbox.moveHeld(documentId, () => undefined);
  changeOutbox.sendHeld(documentId);
  if (!hasImportedAnnotations) return;
  if (session.pages.isOutdated) await resendLostChanges(session, documentId);
  else await importMissedAnnotations(session, documentId);
}

/**
 * Knows whatever is sent from here, so that nothing older goes over it. A picture that was on its way while the document
 * was opened anew is told to everybody but its maker. Returns what ends that.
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

/** Brings the given annotations back to what is stored, whatever was done to them here, and hands that out. */
export async function restoreStoredAnnotations(session: ViewerSession, documentId: string, annotationIds: string[]) {
  let shown: AnnotationItem[] = [];
  await withStoredAnnotations(session, documentId, async ({ newer, valid }) => {
    const ids = annotationIds.filter((id) => !newer.some(({ annotationId }) => annotationId === id));
    // Replies go with what they answer.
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

/** The viewer started anew, or shows another file: the list of the opening knows nothing of what happened since. */
export const reimportAnnotations = (session: ViewerSession, documentId: string) =>
  withStoredAnnotations(session, documentId, importAll(session));

/** Brings the document up to date after a time away. */
export async function reloadAnnotationsSilently(session: ViewerSession) {
  const { _id: documentId } = openedDocument();
  if (!documentId || !session.isReloadPending) return;
  session.isReloadPending = false;
  const covered = <Value>(work: () => Promise<Value>) => whileLoading(setLoadingApp, work);
  const take = importAll(session, CRASH_LOG_EVENT.RELOAD_DOCUMENT_SILENT);
  // Not while it waits for what is on its way from here: without a connection that has no end.
  await withStoredAnnotations(
    session,
    documentId,
    (fresh) => covered(() => take(fresh)),
    () => covered(() => fetchStored(documentId, 1)),
  );
}
