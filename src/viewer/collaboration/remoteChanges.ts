import { ToastService } from '@/services/dialogs/toastService';
import { Crashlog } from '@/services/errors/crashlog';
import { viewerPlatform } from '@/viewer-bridge/viewerPlatform';
import type { AnnotationItem } from '@/xfdf/annotationDetail';
import { getDateFromXfdf } from '@/xfdf/commandReading';
import { type AtPageRevision, pageIndexAfterAll } from '@/xfdf/pageSteps';
import { withNewPageNumber } from '@/xfdf/withNewPageNumber';
import { importAnnotationItems } from '../annotations/annotationImport';
import { changeOutbox } from '../outbox/changeOutbox';
import type { LastChanges } from '../session/LastChanges';
import type { SharedAnnotations } from '../session/SharedAnnotations';
import type { SharedPages } from '../session/SharedPages';
import type { ViewerSession } from '../session/ViewerSession';
import { eventBuffer, roomEvents } from './documentRoom';
import { applyPageEvent } from './pageChanges';
import { recordStoredFile } from './recordedSteps';
import { promptToReload } from './reopen';

function isOverriddenHere(lastChanges: LastChanges, change: AnnotationItem) {
  // Without a date, as from older apps, the last to reach the server wins. A pending local one arrives after this one.
  const isEarlier = !getDateFromXfdf(change.xfdf) && changeOutbox.isPending(change.annotationId);
  return isEarlier || lastChanges.hasNewer(change);
}

/** True if the change belongs to a page revision that is already open here. */
const isKnown = ({ viewer }: SharedPages, { pageRevision }: AtPageRevision) => {
  const { pageRevision: present } = viewer.document;
  return pageRevision !== undefined && present !== undefined && pageRevision <= present;
};

type IncomingChange = AnnotationItem & AtPageRevision & { documentId?: string; changeId?: string };

/**
 * Returns the command with current page numbers, since the pages may have changed while it was queued. Returns
 * undefined if its annotation was deleted with a page, or if the change was already loaded with the document.
 */
function forCurrentPages({ changes, viewer }: SharedPages, { annotationId, pageRevision, xfdf }: IncomingChange) {
  const { pageRevision: present } = viewer.document;
  if (pageRevision === undefined || present === undefined) return xfdf;
  const later = changes.filter((change) => (change.pageRevision ?? 0) > pageRevision);
  const wasRead = pageRevision + later.length < present;
  if (wasRead || later.some(({ deletedAnnotIds }) => deletedAnnotIds?.includes(annotationId))) return undefined;
  return withNewPageNumber(xfdf, (page) => pageIndexAfterAll(later, page));
}

async function applyRemoteAnnotation(annotations: SharedAnnotations, change: IncomingChange) {
  const { lastChanges, pages, viewer } = annotations;
  // After a reconnect, the server may send back changes from this client's old connection.
  const isOwn = changeOutbox.isOwn(change.changeId);
  if (change.documentId !== viewer.documentId || pages.isOutdated || isOwn || isOverriddenHere(lastChanges, change))
    return;
  const xfdf = forCurrentPages(pages, change);
  if (!xfdf) return;
  lastChanges.record(change.annotationId, xfdf, false);
  await importAnnotationItems(annotations, [{ ...change, xfdf }]);
}

interface SyncStatus {
  isSyncing: boolean;
  /** True if the file could not be stored. The document is unchanged. */
  isFailed?: boolean;
}

function applySyncStatus(pages: SharedPages, { isSyncing, isFailed }: SyncStatus) {
  pages.isCollaboratorSyncing.set(isSyncing);
  if (isSyncing) return;
  if (!isFailed && pages.viewer.document.pageRevision === undefined) {
    recordStoredFile(pages);
  }
  if (viewerPlatform.waitsForStoredFile) void pages.viewer.current?.onFinishSyncFileS3(true);
  if (!isFailed) ToastService.success({ msg: 'Document has been updated' });
}

/** If another user has merged a file into the document, it has more pages than the viewer. */
async function applyMerge(pages: SharedPages, merge: AtPageRevision & { totalPages: number }) {
  const pageCount = await pages.viewer.current?.getPageCount();
  if (pageCount && pageCount < merge.totalPages && !isKnown(pages, merge)) promptToReload(pages);
}

const REPETITION_MS = 200;

/** Detects events that the server has sent twice. */
function createRepetitionCheck() {
  let last = { text: '', at: 0 };
  return (at: number, ...event: unknown[]) => {
    const before = last;
    last = { text: JSON.stringify(event), at };
    return last.text === before.text && at - before.at < REPETITION_MS;
  };
}

/**
 * Applies the changes of other users in order, starting with the events buffered while the document was opening.
 * Returns whether these were complete.
 */
export function subscribeToRoom({ annotations, listen, pages, viewer }: ViewerSession) {
  const { documentId } = viewer;
  const inThisRoom =
    <Payload extends { roomId?: string }, Arrival extends unknown[]>(
      take: (pages: SharedPages, payload: Payload, ...arrival: Arrival) => unknown,
    ) =>
    (payload: Payload, ...arrival: Arrival) =>
      !payload.roomId || payload.roomId === documentId ? take(pages, payload, ...arrival) : undefined;
  const events = roomEvents(documentId);
  const handlers: Record<string, (payload: never, at: number, isRepeated: boolean) => unknown> = {
    [events.annotation]: (change: IncomingChange) => applyRemoteAnnotation(annotations, change),
    [events.pages]: inThisRoom(applyPageEvent),
    [events.storing]: inThisRoom<SyncStatus & { roomId?: string }, []>(applySyncStatus),
    [events.content]: (news: AtPageRevision) => isKnown(pages, news) || promptToReload(pages),
    // The event that reports the end of the saving would be missed.
    disconnect: () => pages.isCollaboratorSyncing.set(false),
    [events.merge]: (merge: AtPageRevision & { totalPages: number }) => applyMerge(pages, merge),
  };
  const isRepetition = createRepetitionCheck();
  const handleEvent = (key: string, payload: unknown, at = performance.now()) => {
    // Applying an annotation twice does no harm. Two equal page steps may both be intended, such as two rotations.
    const isRepeated = key !== events.annotation && isRepetition(at, key, payload);
    if (isRepeated && key !== events.pages) return;
    // The document may have closed while the event was waiting.
    const handle = () => pages.viewer.current && handlers[key]?.(payload as never, at, isRepeated);
    pages.runExclusive(handle).catch(Crashlog.reportError);
  };

  const { events: bufferedEvents, areComplete } = eventBuffer.flush();
  for (const { key, payload, at } of bufferedEvents) handleEvent(key, payload, at);
  listen(Object.keys(handlers).map((key) => ({ key, callBack: (payload: unknown) => handleEvent(key, payload) })));
  return areComplete;
}
