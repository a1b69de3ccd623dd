import { Crashlog } from '@/services/crashlog';
import { ToastService } from '@/services/dialogs/toastService';
import { viewerPlatform } from '@/viewer-bridge/viewerPlatform';
import type { AnnotationItem } from '@/xfdf/annotationDetail';
import { isFieldCommand } from '@/xfdf/commandReading';
import { isRecentChange, isSuperseded } from '@/xfdf/concurrentEdits';
import { type AtPageRevision, pageIndexAfterAll } from '@/xfdf/pageSteps';
import { withNewPageNumber } from '@/xfdf/withNewPageNumber';
import { importAnnotationItems } from '../annotations/annotationImport';
import { changeOutbox } from '../outbox/changeOutbox';
import { openedDocument, type ViewerSession } from '../ViewerSession';
import { eventBuffer, roomEvents } from './documentRoom';
import { applyPageEvent } from './pageChanges';
import { recordStoredFile } from './recordedSteps';
import { promptToReload } from './reopen';

function isOverriddenHere(session: ViewerSession, { annotationId, xfdf }: AnnotationItem) {
  // Values carry no date: the last that reaches the service holds, and what is still on its way comes after this one.
  if (isFieldCommand(xfdf)) return changeOutbox.isPending(annotationId);
  const last = session.lastChanges.get(annotationId);
  return !!last?.isOwn && isRecentChange(last.at) && isSuperseded(xfdf, last.xfdf);
}

/** Whether what is told of other pages than these is known here already, or comes with a reload. */
const isKnown = ({ pageRevision }: AtPageRevision) => {
  const { pageRevision: present } = openedDocument();
  return pageRevision !== undefined && present !== undefined && pageRevision <= present;
};

type IncomingChange = AnnotationItem & AtPageRevision & { documentId?: string; changeId?: string };

/**
 * The command for the pages of now: it may have waited while they changed. Undefined when the annotation is gone with
 * them, or is so old that it was read together with the pages.
 */
function forCurrentPages({ pages }: ViewerSession, { annotationId, pageRevision, xfdf }: IncomingChange) {
  const { pageRevision: present } = openedDocument();
  if (pageRevision === undefined || present === undefined) return xfdf;
  const later = pages.changes.filter((change) => (change.pageRevision ?? 0) > pageRevision);
  const wasRead = pageRevision + later.length < present;
  if (wasRead || later.some(({ deletedAnnotIds }) => deletedAnnotIds?.includes(annotationId))) return undefined;
  return withNewPageNumber(xfdf, (page) => pageIndexAfterAll(later, page));
}

async function applyRemoteAnnotation(session: ViewerSession, documentId: string, change: IncomingChange) {
  // One's own comes back from a connection that is gone.
  const isOwn = changeOutbox.isOwn(change.changeId);
  if (change.documentId !== documentId || session.pages.isOutdated || isOwn || isOverriddenHere(session, change))
    return;
  const xfdf = forCurrentPages(session, change);
  if (!xfdf) return;
  session.lastChanges.record(change.annotationId, xfdf, false);
  await importAnnotationItems(session, [{ ...change, xfdf }]);
}

interface SyncStatus {
  isSyncing: boolean;
  /** The file could not be stored: nothing is new. */
  isFailed?: boolean;
}

function applySyncStatus(session: ViewerSession, { isSyncing, isFailed }: SyncStatus) {
  session.isCollaboratorSyncing.set(isSyncing);
  if (isSyncing) return;
  if (!isFailed && openedDocument().pageRevision === undefined) {
    recordStoredFile(session);
  }
  if (viewerPlatform.waitsForStoredFile) void session.viewer.current?.onFinishSyncFileS3(true);
  if (!isFailed) ToastService.success({ msg: 'Document has been updated' });
}

/** A file that others merged in shows by there being more pages than here. */
async function applyMerge(session: ViewerSession, merge: AtPageRevision & { totalPages: number }) {
  const pageCount = await session.viewer.current?.getPageCount();
  if (pageCount && pageCount < merge.totalPages && !isKnown(merge)) promptToReload(session);
}

const REPETITION_MS = 200;

/** Finds what a service may have told twice. */
function createRepetitionCheck() {
  let last = { text: '', at: 0 };
  return (at: number, ...event: unknown[]) => {
    const before = last;
    last = { text: JSON.stringify(event), at };
    return last.text === before.text && at - before.at < REPETITION_MS;
  };
}

/** Does here what the others do to the document, in their order; first of all what was held while it opened. */
export function subscribeToRoom(session: ViewerSession, documentId: string) {
  const inThisRoom =
    <Payload extends { roomId?: string }, Arrival extends unknown[]>(
      take: (session: ViewerSession, payload: Payload, ...arrival: Arrival) => unknown,
    ) =>
    (payload: Payload, ...arrival: Arrival) =>
      !payload.roomId || payload.roomId === documentId ? take(session, payload, ...arrival) : undefined;
  const events = roomEvents(documentId);
  const handlers: Record<string, (payload: never, at: number, isRepeated: boolean) => unknown> = {
    [events.mark]: (change: IncomingChange) => applyRemoteAnnotation(session, documentId, change),
    [events.pages]: inThisRoom(applyPageEvent),
    [events.storing]: inThisRoom<SyncStatus & { roomId?: string }, []>(applySyncStatus),
    [events.content]: (news: AtPageRevision) => isKnown(news) || promptToReload(session),
    [events.merge]: (merge: AtPageRevision & { totalPages: number }) => applyMerge(session, merge),
  };
  const isRepetition = createRepetitionCheck();
  const handleEvent = (key: string, payload: unknown, at = Date.now()) => {
    // A mark is the same however often it comes. Two equal page steps may both be meant.
    const isRepeated = key !== events.mark && isRepetition(at, key, payload);
    if (isRepeated && key !== events.pages) return;
    session.runExclusive(() => handlers[key]?.(payload as never, at, isRepeated)).catch(Crashlog.reportError);
  };

  const { events: bufferedEvents, areComplete } = eventBuffer.flush();
  for (const { key, payload, at } of bufferedEvents) handleEvent(key, payload, at);
  session.listen(
    Object.keys(handlers).map((key) => ({ key, callBack: (payload: unknown) => handleEvent(key, payload) })),
  );
  return areComplete;
}
