import { randomId } from '@/platform/basics/randomId';
import { Crashlog } from '@/services/errors/crashlog';
import { delay } from '@/services/requestHelpers';
import { isSuccessResponse } from '@/services/requests/rejection';
import { socket } from '@/services/socket/socketClient';
import { SocketEvent } from '@/services/socket/socketEvent';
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
import type { PageChangeOutcome, SharedPages } from '../session/SharedPages';
import { signedInUser } from '../session/signedInUser';
import { joinRoom } from './documentRoom';
import { fetchMissedSteps } from './recordedSteps';
import { promptToReload, reopenDocument } from './reopen';

/*
 * The server decides the order of page changes and numbers them. Clients apply a change, including their own, only
 * after the server has sent it to everyone. Servers that don't count page changes send nothing back to the sender,
 * which then applies its change at once.
 */

/** Error code of the server: another user changed the pages first. */
export const PAGES_CHANGED = 'pages_changed';

/** After this time without confirmation, we fetch the list of page changes to see whether the step is in it. */
const CONFIRMATION_TIMEOUT_MS = 15_000;

/** Moves comments and annotations along with their pages. Those on deleted pages are removed. */
function movePanelRecords(mapPageIndex: MapPageIndex, deletedIds: string[] = []) {
  const moved = (map: AnnotationMap) =>
    createAnnotationMap(
      Object.fromEntries(
        Object.entries(map).flatMap(([id, record]) => {
          if (deletedIds.includes(id)) return [];
          const { pageNumber } = record;
          const newPageNumber = pageNumber === undefined ? undefined : mapPageIndex(pageNumber);
          if (newPageNumber === pageNumber) return [[id, record]];
          if (newPageNumber === undefined) return [];
          return [
            [id, PDFCore.setPageNumberOfAnnotationDetailWithAnnotationIdPageMapping(record, { [id]: newPageNumber })],
          ];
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

/** Applies a page change in the viewer first, then updates everything that refers to page numbers. */
async function change(pages: SharedPages, pageChange: PageChange) {
  const { viewer } = pages;
  const { documentId } = viewer;
  await viewer.current?.importManipulationSteps(JSON.stringify(pageChange));
  if (!viewer.current) return;
  const mapPageIndex = mapPageIndexAfter(pageChange);
  pages.moveListeners.emit(mapPageIndex);
  dispatch(changePagesOfDetail({ documentId, pageChange }));
  movePanelRecords(mapPageIndex, pageChange.deletedAnnotIds);
  changeOutbox.moveHeld(documentId, mapPageIndex);
  pages.changes.push(pageChange);
}

const isNewContent = ({ type }: PageChange) => type === StoredFile.NEW_CONTENT || type === MANIPULATION_TYPE.MERGE_PAGE;

/** Applies a page change sent by the server, including the user's own. Call it inside `runExclusive`. */
export async function applyPageChange(pages: SharedPages, pageChange: PageChange): Promise<void> {
  const { _id: documentId = '', pageRevision: present } = pages.viewer.document;
  const { changeId = '', pageRevision: next } = pageChange;
  if (!pages.viewer.current || pages.isOutdated) return;
  if (next !== undefined && present !== undefined) {
    if (next <= present) return;
    if (next > present + 1) return applyPageChanges(pages, (await joinRoom(documentId, present)).pageChanges);
  }
  const settle = pages.pendingChanges.get(changeId);
  if (!pages.isFileVerified && (isNewContent(pageChange) || pageChange.type === StoredFile.SAME_CONTENT)) {
    // We can't tell whether the file was read before or after the new one was stored.
    pages.isOutdated = true;
    return reopenDocument(pages.viewer);
  }
  if (isNewContent(pageChange) && !settle) return promptToReload(pages);
  if (pageChange.type === MANIPULATION_TYPE.MERGE_PAGE) {
    // Reopening the document loads the pages that the user has added.
    pages.isOutdated = true;
    return settle?.('done');
  }
  try {
    await change(pages, pageChange);
  } catch (error) {
    Crashlog.reportError(error);
    promptToReload(pages);
  }
  settle?.('done');
}

async function applyPageChanges(pages: SharedPages, pageChanges: PageChange[] = []) {
  for (const pageChange of pageChanges) await applyPageChange(pages, pageChange);
}

/** For this long after the record was read, an event may repeat a step that the record already contains. */
const MAX_EVENT_DELAY_MS = 1000;

/**
 * Applies missing page changes from a server that doesn't count them. Resolves to false if the record can't be read.
 * Call it inside `runExclusive`.
 */
async function applyRecordedSteps(pages: SharedPages) {
  try {
    const missed = await fetchMissedSteps(pages);
    if (missed) await applyPageChanges(pages, missed);
    else if (pages.viewer.current) promptToReload(pages);
    return true;
  } catch {
    return false;
  }
}

/**
 * Applies a page change received at the given time. Servers that don't count page changes may send one twice; if in
 * doubt, the document's record shows how often it was made. Call it inside `runExclusive`.
 */
export async function applyPageEvent(pages: SharedPages, change: PageChange, at: number, isRepeated: boolean) {
  if (change.pageRevision !== undefined) return applyPageChange(pages, change);
  // Some servers also send a step back to its maker, who has already applied it.
  if (change.changeId && pages.changes.some(({ changeId }) => changeId === change.changeId)) return;
  const { start, end } = pages.recordReadAt;
  if (at < start) return;
  const isInDoubt = isRepeated || at < end + MAX_EVENT_DELAY_MS;
  const isSettled = isInDoubt && (await applyRecordedSteps(pages));
  if (!isSettled && !isRepeated) await applyPageChange(pages, change);
}

/** Joins the document's room and applies the page changes that were missed while offline. */
export async function applyMissedPageChanges(pages: SharedPages) {
  const { viewer } = pages;
  const { documentId } = viewer;
  const unsure = [...pages.pendingChanges];
  const welcome = joinRoom(documentId, viewer.document.pageRevision);
  await pages.runExclusive(async () => {
    const { pageChanges } = await welcome;
    if (pageChanges || !documentId || viewer.document.pageRevision !== undefined) {
      await applyPageChanges(pages, pageChanges);
    } else await applyRecordedSteps(pages);
    pages.isFileVerified = true;
    if (!pageChanges) return;
    for (const [, settle] of unsure) settle('lost');
  });
}

const CATCH_UP_ATTEMPTS = 5;
const CATCH_UP_DELAY_MS = 1000;

/**
 * Resolves once the pages are newer than the revision that the server has rejected, or after the last attempt. Without
 * revisions, it waits until no other user is storing the document.
 */
export async function awaitNewerPages(pages: SharedPages, { pageRevision }: AtPageRevision) {
  if (pageRevision === undefined) {
    while (pages.viewer.current && pages.isCollaboratorSyncing.get()) await delay(CATCH_UP_DELAY_MS);
    return;
  }
  for (let attempt = 0; attempt < CATCH_UP_ATTEMPTS; attempt += 1) {
    await applyMissedPageChanges(pages);
    if (!pages.viewer.current || pages.isOutdated || pages.viewer.document.pageRevision !== pageRevision) return;
    // After this delay, a lost connection is usually back.
    await delay(CATCH_UP_DELAY_MS);
  }
}

export type PageStepRequest = Pick<PageChange, 'type' | 'option' | 'totalPages' | 'deletedAnnotIds'>;

/** Resolves once the server has sent the step to everyone or rejected it, or after a timeout. */
export async function requestPageStep(
  pages: SharedPages,
  step: PageStepRequest,
  pageRevision?: number,
): Promise<PageChangeOutcome> {
  const { documentId: roomId } = pages.viewer;
  const changeId = randomId();
  const message = { ...step, roomId, userId: signedInUser()._id ?? '', changeId, pageRevision };
  // The socket would send the step after the reconnect. By then, the stored file may already contain it.
  if (!socket.connected()) return 'lost';
  if (pageRevision === undefined) {
    await pages.runExclusive(() => {
      socket.emit(SocketEvent.SEND_MANIPULATION_CHANGED, message);
      return change(pages, message);
    });
    return 'done';
  }
  const outcome = new Promise<PageChangeOutcome>((resolve) => pages.pendingChanges.set(changeId, resolve));
  const settle = (result: PageChangeOutcome) => pages.pendingChanges.get(changeId)?.(result);
  const timer = setTimeout(async () => {
    await applyMissedPageChanges(pages);
    settle('lost');
  }, CONFIRMATION_TIMEOUT_MS);
  socket.emit<BasicResponse & { code?: string }>(SocketEvent.SEND_MANIPULATION_CHANGED, message, (answer) => {
    if (answer && !isSuccessResponse(answer)) settle(answer.code === PAGES_CHANGED ? 'conflict' : 'rejected');
  });
  try {
    return await outcome;
  } finally {
    clearTimeout(timer);
    pages.pendingChanges.delete(changeId);
  }
}
