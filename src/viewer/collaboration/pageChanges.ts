import { randomId } from '@/platform/randomId';
import { Crashlog } from '@/services/crashlog';
import { delay } from '@/services/requestHelpers';
import { isSuccessResponse } from '@/services/requests/rejection';
import { socket } from '@/services/socketClient';
import { SocketEvent } from '@/services/socketEvent';
import { dispatch, getState } from '@/services/storeAccess';
import { changePagesOfDetail } from '@/state/document/documentSlice';
import type { BasicResponse } from '@/state/records';
import { setCommentObjects } from '@/state/viewer/viewerSlice';
import type { AnnotationMap } from '@/xfdf/annotationDetail';
import { createAnnotationMap } from '@/xfdf/annotationMap';
import {
  type AtPageRevision,
  MANIPULATION_TYPE,
  type MapPageIndex,
  mapPageIndexAfter,
  type PageChange,
  StoredFile,
} from '@/xfdf/pageSteps';
import { PDFCore } from '@/xfdf/pdfCore';
import { changeOutbox } from '../outbox/changeOutbox';
import { openedDocument, signedInUser, type ViewerSession } from '../ViewerSession';
import { joinRoom } from './documentRoom';
import { fetchMissedSteps } from './recordedSteps';
import { promptToReload, reopenDocument } from './reopen';
import type { PageChangeOutcome } from './SharedPages';

/*
 * The service alone puts page changes in order, and counts them. Nobody does one on their own screen before the service
 * has told it to everybody. A service that doesn't count tells the maker nothing: there it is done once it is sent.
 */

/** By which the service says that somebody else changed the pages first. */
export const PAGES_CHANGED = 'pages_changed';

/** A page step that hasn't been confirmed by then is looked for in the room's list of page changes. */
const CONFIRMATION_TIMEOUT_MS = 15_000;

/** Comments and marks follow their pages; those of a page that is gone go with it. */
function movePanelRecords(mapPageIndex: MapPageIndex, deletedIds: string[] = []) {
  const moved = (map: AnnotationMap) =>
    createAnnotationMap(
      Object.fromEntries(
        Object.entries(map).flatMap(([id, record]) => {
          if (deletedIds.includes(id)) return [];
          const { pageNumber } = record;
          const place = pageNumber === undefined ? undefined : mapPageIndex(pageNumber);
          if (place === pageNumber) return [[id, record]];
          if (place === undefined) return [];
          return [[id, PDFCore.setPageNumberOfAnnotationDetailWithAnnotationIdPageMapping(record, { [id]: place })]];
        }),
      ),
    );
  const { commentsObject, normalAnnotationsObject } = getState().viewer;
  dispatch(
    setCommentObjects({
      commentsObject: moved(commentsObject),
      normalAnnotationsObject: moved(normalAnnotationsObject),
    }),
  );
}

/** A bookmark that is being named goes where its page goes. */
function movePagesToName({ pagesToName }: ViewerSession, mapPageIndex: MapPageIndex) {
  const pages = (pagesToName.get() ?? []).flatMap((page) => {
    const place = mapPageIndex(page - 1);
    return place === undefined ? [] : place + 1;
  });
  pagesToName.set(pages.length > 0 ? pages : undefined);
}

/** Changes the pages here: first in the viewer, then at once everything that names them, together with their number. */
async function change(session: ViewerSession, pageChange: PageChange) {
  await session.viewer.current?.importManipulationSteps(JSON.stringify(pageChange));
  session.merges.write();
  const mapPageIndex = mapPageIndexAfter(pageChange);
  dispatch(changePagesOfDetail({ documentId: openedDocument()._id ?? '', pageChange }));
  movePanelRecords(mapPageIndex, pageChange.deletedAnnotIds);
  session.lastChanges.movePages(mapPageIndex);
  changeOutbox.moveHeld(openedDocument()._id ?? '', mapPageIndex);
  movePagesToName(session, mapPageIndex);
  session.pages.changes.push(pageChange);
}

const isNewContent = ({ type }: PageChange) => type === StoredFile.NEW_CONTENT || type === MANIPULATION_TYPE.MERGE_PAGE;

/** What the service tells of the pages, one's own changes among it. Belongs into a turn. */
export async function applyPageChange(session: ViewerSession, pageChange: PageChange): Promise<void> {
  const { _id: documentId = '', pageRevision: present } = openedDocument();
  const { changeId = '', pageRevision: next } = pageChange;
  if (!session.viewer.current || session.pages.isOutdated) return;
  if (next !== undefined && present !== undefined) {
    if (next <= present) return;
    if (next > present + 1) return applyPageChanges(session, (await joinRoom(documentId, present)).pageChanges);
  }
  const settle = session.pages.pendingChanges.get(changeId);
  if (!session.pages.isFileVerified && (isNewContent(pageChange) || pageChange.type === StoredFile.SAME_CONTENT)) {
    // It may have been read before that file was stored, or after.
    session.pages.isOutdated = true;
    return reopenDocument(session);
  }
  if (isNewContent(pageChange) && !settle) return promptToReload(session);
  if (pageChange.type === MANIPULATION_TYPE.MERGE_PAGE) {
    // The document opens anew to get the pages that were added here.
    session.pages.isOutdated = true;
    return settle?.('done');
  }
  try {
    await change(session, pageChange);
  } catch (error) {
    Crashlog.reportError(error);
    promptToReload(session);
  }
  settle?.('done');
}

async function applyPageChanges(session: ViewerSession, pageChanges: PageChange[] = []) {
  for (const pageChange of pageChanges) await applyPageChange(session, pageChange);
}

/** So long after the record was read, a step may be told that is in it. */
const MAX_EVENT_DELAY_MS = 1000;

/**
 * Page changes that are missing here, from a service that doesn't count them. Ends false when the record can't be read.
 * Belongs into a turn.
 */
async function applyRecordedSteps(session: ViewerSession) {
  try {
    const missed = await fetchMissedSteps(session);
    if (missed) await applyPageChanges(session, missed);
    else if (session.viewer.current) promptToReload(session);
    return true;
  } catch {
    return false;
  }
}

/**
 * What came over the live connection at the given time. A service that doesn't count page changes may tell one twice: in
 * doubt the record knows how often it was made. Belongs into a turn.
 */
export async function applyPageEvent(session: ViewerSession, change: PageChange, at: number, isRepeated: boolean) {
  if (change.pageRevision !== undefined) return applyPageChange(session, change);
  const { start, end } = session.pages.recordReadAt;
  if (at < start) return;
  const isInDoubt = isRepeated || at < end + MAX_EVENT_DELAY_MS;
  const isSettled = isInDoubt && (await applyRecordedSteps(session));
  if (!isSettled && !isRepeated) await applyPageChange(session, change);
}

/** Joins the document's room and does what was done to the pages while nobody told it here. */
export async function applyMissedPageChanges(session: ViewerSession, documentId: string) {
  const unsure = [...session.pages.pendingChanges];
  const welcome = joinRoom(documentId, openedDocument().pageRevision);
  await session.runExclusive(async () => {
    const { pageChanges } = await welcome;
    if (pageChanges || !documentId || openedDocument().pageRevision !== undefined) {
      await applyPageChanges(session, pageChanges);
    } else await applyRecordedSteps(session);
    session.pages.isFileVerified = true;
    if (!pageChanges) return;
    for (const [, settle] of unsure) settle('lost');
  });
}

const CATCH_UP_ATTEMPTS = 5;
const CATCH_UP_DELAY_MS = 1000;

/** Ends when the pages here are newer than those that the service has rejected, or when nobody tells how they changed. */
export async function awaitNewerPages(session: ViewerSession, documentId: string, { pageRevision }: AtPageRevision) {
  for (let attempt = 0; attempt < CATCH_UP_ATTEMPTS; attempt += 1) {
    await applyMissedPageChanges(session, documentId);
    if (!session.viewer.current || session.pages.isOutdated || openedDocument().pageRevision !== pageRevision) return;
    // A lost connection is mostly back by then.
    await delay(CATCH_UP_DELAY_MS);
  }
}

export type PageStepRequest = Pick<PageChange, 'type' | 'option' | 'totalPages' | 'deletedAnnotIds'>;

/** Ends when the service has told it to everybody, or won't. */
export async function requestPageStep(
  session: ViewerSession,
  step: PageStepRequest,
  pageRevision?: number,
): Promise<PageChangeOutcome> {
  const { _id: roomId = '' } = openedDocument();
  const changeId = randomId();
  const message = { ...step, roomId, userId: signedInUser()._id ?? '', changeId, pageRevision };
  if (pageRevision === undefined) {
    await session.runExclusive(() => {
      socket.emit(SocketEvent.SEND_MANIPULATION_CHANGED, message);
      return change(session, message);
    });
    return 'done';
  }
  if (!socket.connected()) return 'lost';
  const outcome = new Promise<PageChangeOutcome>((resolve) => session.pages.pendingChanges.set(changeId, resolve));
  const settle = (result: PageChangeOutcome) => session.pages.pendingChanges.get(changeId)?.(result);
  const timer = setTimeout(async () => {
    await applyMissedPageChanges(session, roomId);
    settle('lost');
  }, CONFIRMATION_TIMEOUT_MS);
  socket.emit<BasicResponse & { code?: string }>(SocketEvent.SEND_MANIPULATION_CHANGED, message, (answer) => {
    if (answer && !isSuccessResponse(answer)) settle(answer.code === PAGES_CHANGED ? 'conflict' : 'rejected');
  });
  try {
    return await outcome;
  } finally {
    clearTimeout(timer);
    session.pages.pendingChanges.delete(changeId);
  }
}
