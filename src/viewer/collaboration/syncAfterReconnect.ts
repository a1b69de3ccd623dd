import { CRASH_LOG_EVENT } from '@/services/errors/crashlog';
import { whileLoading } from '@/services/requests/loading';
import { socket } from '@/services/socket/socketClient';
import { dispatch } from '@/services/storeAccess';
import { setLoadingApp } from '@/state/app/appSlice';
import { setDocumentDetailAnnotations } from '@/state/document/documentSlice';
import type { AnnotationItem } from '@/xfdf/annotationDetail';
import { getDateFromXfdf } from '@/xfdf/commandReading';
import { isSuperseded } from '@/xfdf/concurrentEdits';
import { importAnnotationItems, importFirstAnnotations } from '../annotations/annotationImport';
import { readViewerAnnotations } from '../annotations/fileAnnotations';
import { fetchStoredAnnotations } from '../annotations/storedAnnotations';
import { changeOutbox, toOutgoingChange } from '../outbox/changeOutbox';
import type { LastChange } from '../session/LastChanges';
import type { SharedAnnotations } from '../session/SharedAnnotations';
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

/** It can take this long until a lost connection is noticed. */
const MAX_UNNOTICED_OUTAGE_MS = 45_000;

type StoredCommands = ReadonlyMap<string, string>;

const commandsById = (annotations: AnnotationItem[]): StoredCommands =>
  new Map(annotations.map(({ annotationId, xfdf }) => [annotationId, xfdf]));

/** True if the stored annotation is older than the known change. */
function isNewer({ annotationId, xfdf }: AnnotationItem, commands: StoredCommands) {
  const stored = commands.get(annotationId);
  return stored === undefined || isSuperseded(stored, xfdf);
}

/**
 * Finds changes that were sent on a dying connection to a server without acknowledgements. Older ones have arrived,
 * even if they were overwritten since.
 */
function findLostChanges(changes: LastChange[], commands: StoredCommands) {
  if (socket.sendsAcknowledgements !== false) return [];
  const sentLast = changes.filter(({ at, isOwn }) => isOwn && at > socket.lostAt - MAX_UNNOTICED_OUTAGE_MS);
  return sentLast.filter((change) => isNewer(change, commands));
}

/** The pages are outdated, so only changes that don't refer to a page can be sent again. */
async function resendLostChanges({ lastChanges, viewer: { documentId } }: SharedAnnotations) {
  const stored = await fetchStored(documentId);
  const lost = stored ? findLostChanges(lastChanges.all(), commandsById(stored.annotations)) : [];
  changeOutbox.deliverWithoutPages(lost.map((change) => toOutgoingChange(change, documentId)));
}

/** Fetches the stored annotations, and calls `take` while the pages match their page revision. */
async function withStoredAnnotations(
  { lastChanges, pages, viewer: { documentId } }: SharedAnnotations,
  take: (fresh: StoredAnnotations) => unknown,
  fetch = () => fetchStored(documentId),
) {
  let known = new Set<LastChange>();
  const read = () => {
    known = new Set(lastChanges.all());
    return fetch();
  };
  await readAtPageRevision(pages, read, ({ annotations }) => {
    const commands = commandsById(annotations);
    const changes = lastChanges.all();
    const lost = findLostChanges(
      changes.filter((change) => known.has(change)),
      commands,
    );
    for (const change of lost) void changeOutbox.deliver(toOutgoingChange(change, documentId));
    // Without dates, as from older apps, the order of arrival decides.
    const isLater = (change: LastChange) => !known.has(change) || changeOutbox.isPending(change.annotationId);
    const isDated = (xfdf = '') => getDateFromXfdf(xfdf) !== undefined;
    const newer = changes.filter((change) => {
      const areDated = isDated(change.xfdf) && isDated(commands.get(change.annotationId));
      return isNewer(change, commands) || (!areDated && isLater(change));
    });
    const overtaken = new Set(newer.map(({ annotationId }) => annotationId));
    return take({ valid: annotations.filter(({ annotationId }) => !overtaken.has(annotationId)), newer });
  });
}

const remember = ({ viewer: { documentId } }: SharedAnnotations, { newer, valid }: StoredAnnotations) =>
  dispatch(setDocumentDetailAnnotations({ documentId, newAnnotations: [...valid, ...newer] }));

/** Imports stored annotations that aren't on the screen yet. */
async function importMissedAnnotations(annotations: SharedAnnotations) {
  await withStoredAnnotations(annotations, async ({ newer, valid }) => {
    const { lastChanges, viewer } = annotations;
    const known = commandsById(viewer.document.newAnnotations ?? []);
    const missed = valid.filter(
      ({ annotationId, xfdf }) => (lastChanges.get(annotationId)?.xfdf ?? known.get(annotationId)) !== xfdf,
    );
    // Listing thousands of comments again would block the app for a moment.
    if (missed.length === 0) return;
    for (const { annotationId, xfdf } of missed) lastChanges.record(annotationId, xfdf, false);
    remember(annotations, { newer, valid });
    await importAnnotationItems(annotations, missed);
  });
}

/**
 * Imports changes that were made before the document was opened, but confirmed only now. The server sends them to other
 * users only.
 */
async function importConfirmedAnnotations(annotations: SharedAnnotations) {
  await changeOutbox.settled(annotations.viewer.documentId);
  await importMissedAnnotations(annotations);
}

/** Imports what was missed while the document was opening. */
export async function completeAnnotations(annotations: SharedAnnotations) {
  const hasPending = changeOutbox.hasPending(annotations.viewer.documentId);
  await importMissedAnnotations(annotations);
  if (hasPending) await importConfirmedAnnotations(annotations);
}

/**
 * Fetches what other users changed while this client was offline: first the pages, then the annotations on them.
 * `accessCheck` ends when the user's current access is known.
 */
export async function syncAfterReconnect(annotations: SharedAnnotations, accessCheck?: Promise<void>) {
  const { areImported, pages, viewer, withdrawnIds } = annotations;
  const { documentId } = viewer;
  // Another user's saving may have ended meanwhile, and the event isn't sent again.
  void pages.runExclusive(() => pages.isCollaboratorSyncing.set(false));
  await applyMissedPageChanges(pages);
  // Servers without page revisions may reject the held changes without a response.
  if (viewer.document.pageRevision === undefined) await accessCheck;
  await socket.acknowledges();
  // We can't map these pages to those of the new file.
  if (pages.isOutdated) changeOutbox.moveHeld(documentId, () => undefined);
  changeOutbox.sendHeld(documentId);
  if (!areImported) return;
  if (pages.isOutdated) return resendLostChanges(annotations);
  await importMissedAnnotations(annotations);
  const ids = [...withdrawnIds];
  withdrawnIds.clear();
  if (ids.length > 0) await restoreStoredAnnotations(annotations, ids);
}

/**
 * Records local changes, so that older remote ones don't overwrite them. If an image finishes uploading after the
 * document was reopened, the server sends its annotation only to other users, so we fetch it. Returns the unsubscribe
 * function.
 */
export function trackLocalChanges(annotations: SharedAnnotations) {
  const { document, documentId } = annotations.viewer;
  const stops = [
    changeOutbox.onDeliver(({ annotationId, imageRemoteId, roomId, xfdf }) => {
      if (roomId !== documentId) return;
      if (imageRemoteId && !annotations.lastChanges.get(annotationId)) void importConfirmedAnnotations(annotations);
      else annotations.lastChanges.record(annotationId, xfdf, true);
    }),
  ];
  if (document.pageRevision === undefined) stops.push(changeOutbox.holdUntilSynced(documentId));
  return () => {
    for (const stop of stops) stop();
  };
}

/**
 * Resets the given annotations to their stored state, discarding local changes. Resolves to the restored annotations.
 */
export async function restoreStoredAnnotations(annotations: SharedAnnotations, annotationIds: string[]) {
  const { lastChanges, merges, viewer } = annotations;
  let shown: AnnotationItem[] = [];
  // The server may still accept a later change.
  await changeOutbox.settled(viewer.documentId);
  for (const id of annotationIds) lastChanges.forget(id);
  await withStoredAnnotations(annotations, async ({ newer, valid }) => {
    // Also what others have changed since the request: the viewer has ignored it if the local change is dated later.
    const present = [...valid, ...newer];
    // Includes replies, which contain the ID of their parent comment.
    const isAbout = ({ annotationId, xfdf }: AnnotationItem) =>
      annotationIds.some((id) => annotationId === id || xfdf.includes(id));
    const stored = present.filter(isAbout);
    const presentIds = new Set(present.map(({ annotationId }) => annotationId));

    await viewer.current?.resetAnnotations(annotationIds);
    const inFile = await readViewerAnnotations(viewer, (id) => !presentIds.has(id));
    merges.schedule([...annotationIds.map((annotationId) => ({ annotationId, xfdf: '' })), ...inFile.filter(isAbout)]);
    if (stored.length > 0) await importAnnotationItems(annotations, stored);
    shown = [...stored, ...inFile];
  });
  return shown;
}

const importAll = (annotations: SharedAnnotations, eventName?: string) => async (fresh: StoredAnnotations) => {
  remember(annotations, fresh);
  await importFirstAnnotations(annotations, eventName);
};

/** After the viewer has restarted or loaded another file, the list fetched on opening is out of date. */
export const reimportAnnotations = (annotations: SharedAnnotations) =>
  withStoredAnnotations(annotations, importAll(annotations));

/** Updates the document after the app was in the background. */
export async function reloadAnnotationsSilently(annotations: SharedAnnotations) {
  const { documentId } = annotations.viewer;
  if (!documentId || !annotations.isReloadPending) return;
  annotations.isReloadPending = false;
  const covered = <Value>(work: () => Promise<Value>) => whileLoading(setLoadingApp, work);
  const take = importAll(annotations, CRASH_LOG_EVENT.RELOAD_DOCUMENT_SILENT);
  // Shows no loading overlay between the attempts. Offline, that would never end.
  await withStoredAnnotations(
    annotations,
    (fresh) => covered(() => take(fresh)),
    () => covered(() => fetchStored(documentId, 1)),
  );
}
