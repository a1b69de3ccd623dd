import type { Socket as Connection } from 'socket.io';
import {
  MANIPULATION_TYPE,
  type MapPageIndex,
  mapPageIndexAfter,
  type PageChange,
  type PageStep,
  pageIndexAfterAll,
  readPageSteps,
  StoredFile,
  validStep,
} from '@/xfdf/pageSteps';
import { PDFCore } from '@/xfdf/pdfCore';
import { withNewPageNumber } from '@/xfdf/withNewPageNumber';
import { fail } from '../database/errors';
import type { StoredDocument } from '../database/records';
import { readFileContent } from '../documents/fileContent';
import { imagesInUse, removeImages } from '../documents/images';
import type { Services } from '../server/services';
import { annotationsUnder } from './redaction';

/** Returns the page changes after the given revision, as sent to clients. */
export const changesSince = ({ _id: roomId, pageChanges }: StoredDocument, revision: number): PageChange[] =>
  pageChanges.slice(revision).map((change, index) => ({ ...change, roomId, pageRevision: revision + index + 1 }));

/**
 * Returns the page steps that the stored file doesn't contain yet. Merged pages are always part of the file, even if
 * their step is announced later.
 */
export const pendingSteps = ({ fileRevision, pageChanges }: StoredDocument) =>
  pageChanges.slice(fileRevision).filter(({ type }) => type !== MANIPULATION_TYPE.MERGE_PAGE);

/**
 * Returns the current index of a page from the given revision, or undefined if it was deleted. Older apps send no
 * revision and mean the current one.
 */
export function currentPageIndex({ pageChanges }: StoredDocument, page: number, revision = pageChanges.length) {
  const isKnown = Number.isInteger(revision) && revision >= 0 && revision <= pageChanges.length;
  return isKnown
    ? pageIndexAfterAll(pageChanges.slice(revision), page)
    : fail('invalid_input', 'This page is not known.');
}

/**
 * Returns false if the change was applied before and is only repeated. Throws if it is based on an outdated page
 * revision.
 */
export function isNewChange(
  { pageChanges }: StoredDocument,
  { changeId, pageRevision = pageChanges.length }: Partial<PageChange>,
): boolean {
  if (changeId && pageChanges.some((change) => change.changeId === changeId)) return false;
  return pageRevision === pageChanges.length || fail('pages_changed');
}

/** Moves annotations and form fields along with their pages. Deletes those on deleted pages and returns their ids. */
function moveAnnotations({ annotations, fieldValues }: StoredDocument, mapPageIndex: MapPageIndex): string[] {
  const deletedIds: string[] = [];
  for (const changes of [annotations, fieldValues]) {
    for (const [id, change] of changes) {
      const xfdf = withNewPageNumber(change.xfdf, mapPageIndex);
      if (xfdf === undefined) {
        changes.delete(id);
        deletedIds.push(id);
      } else if (xfdf !== change.xfdf) changes.set(id, { ...change, xfdf });
    }
  }
  return deletedIds;
}

const moveBookmarks = ({ bookmarks }: StoredDocument, mapPageIndex: MapPageIndex) =>
  new Map(
    [...bookmarks].flatMap(([page, items]) => {
      const pageIndex = mapPageIndex(page - 1);
      return pageIndex === undefined ? [] : [[pageIndex + 1, items] as const];
    }),
  );

/**
 * Deletes an annotation or form field that contains redacted text, with its image. A delete command stays, so that old
 * files don't restore the annotation.
 */
function deleteRedacted(
  service: Services<'database' | 'storage'>,
  document: StoredDocument,
  annotationId: string,
  userId = '',
) {
  const { annotations, fieldValues, images } = document;
  const before = annotations.get(annotationId);
  const xfdf = PDFCore.generateDeleteXfdfCommand(before?.xfdf ?? '', annotationId);
  const isOnlyField = fieldValues.delete(annotationId) && !before;
  if (!isOnlyField) {
    annotations.set(annotationId, { annotationId, xfdf, author: before?.author ?? userId, changedBy: userId });
  }
  const { imageRemoteId } = before ?? {};
  if (imageRemoteId && !imagesInUse(document).has(imageRemoteId)) {
    images.delete(imageRemoteId);
    removeImages(service, [imageRemoteId]);
  }
  return { annotationId, xfdf };
}

/** Records a page change, applies it to annotations and bookmarks, and sends it to everyone except the sender. */
function addPageChange(
  service: Services<'database' | 'sockets' | 'storage'>,
  document: StoredDocument,
  { changeId, deletedAnnotIds: redactedIds = [], option, redactedAreas, totalPages, type, userId }: PageChange,
  sender?: Connection,
) {
  const { sockets } = service;
  const mapPageIndex = mapPageIndexAfter({ type, option });
  const deletedAnnotIds = moveAnnotations(document, mapPageIndex);
  const hasNewContent = type === StoredFile.NEW_CONTENT;
  // Only a new file can be redacted.
  const areas = (hasNewContent ? redactedAreas : undefined)?.flatMap(({ boxes, pageIndex, pageRevision }) => {
    const current = currentPageIndex(document, pageIndex, pageRevision);
    return current === undefined ? [] : { boxes, pageIndex: current };
  });
  /** Added while the redacted file was being written, so the user who redacted it doesn't know that they are gone. */
  const lateIds = annotationsUnder(document, areas ?? []).filter((id) => !redactedIds.includes(id));
  if (hasNewContent) {
    for (const id of redactedIds) deleteRedacted(service, document, id, userId);
    deletedAnnotIds.push(...redactedIds, ...lateIds);
  }
  document.bookmarks = moveBookmarks(document, mapPageIndex);
  const { length } = document.pageChanges;
  document.pageChanges.push({ type, option, userId, changeId, totalPages, deletedAnnotIds, redactedAreas: areas });
  const [told] = changesSince(document, length);
  sockets.emitToRoom(document._id, 'manipulationChanged', told, { sender });
  for (const id of lateIds) {
    const removal = { ...deleteRedacted(service, document, id, userId), documentId: document._id, userId };
    sockets.emitToRoom(document._id, 'annotationChanged', { ...removal, pageRevision: length + 1 }, { sender });
  }
}

/** Records a page change that came with a new file. The file contains all changes so far. */
export function addFileChange(
  service: Services<'database' | 'sockets' | 'storage'>,
  document: StoredDocument,
  change: PageChange,
) {
  addPageChange(service, document, change);
  document.fileRevision = document.pageChanges.length;
  document.fileContent = undefined;
}

function countAfter(count: number, step: PageStep | undefined): number {
  const fitting = step && validStep(step, count);
  if (fitting?.kind === 'insertBlank') return count + fitting.indexes.length;
  return fitting?.kind === 'delete' ? count - fitting.indexes.length : count;
}

const readStep = ({ type, option }: PageChange) => readPageSteps(JSON.stringify({ type, option }))[0];

/** Like the viewer, ignores missing pages as long as at least one exists. */
function fitsPages(document: StoredDocument, change: PageChange): boolean {
  const pageCount = pendingSteps(document)
    .map(readStep)
    .reduce(countAfter, document.fileContent?.pageCount ?? 0);
  const step = readStep(change);
  return step !== undefined && validStep(step, pageCount) !== undefined;
}

export function isMerge({ type, option }: PageChange): boolean {
  const [position, before, after] = ['positionToMerge', 'totalPagesBeforeMerge', 'totalPages'].map((name) =>
    Number(option?.[name]),
  );
  return (
    type === MANIPULATION_TYPE.MERGE_PAGE &&
    [position, before, after].every(Number.isInteger) &&
    position > 0 &&
    after > before
  );
}

/** Enough for the numbers of 100,000 pages. Every client receives them each time it opens the document. */
const MAX_OPTION_CHARACTERS = 1_000_000;

/** Applies a page step completely or throws. */
export async function applyPageStep(
  service: Services<'database' | 'sockets' | 'storage'>,
  document: StoredDocument,
  step: PageChange,
  sender: Connection,
) {
  if (JSON.stringify(step.option ?? {}).length > MAX_OPTION_CHARACTERS) fail('invalid_input');
  while (!document.fileContent) await readFileContent(service, document);
  // No `await` below this line: of two concurrent steps, both would be accepted.
  if (!isNewChange(document, step)) return;
  if (!isMerge(step) && !fitsPages(document, step)) fail('invalid_input', 'There are no such pages.');
  // Clients without page revisions have already applied their own step.
  addPageChange(service, document, step, step.pageRevision === undefined ? sender : undefined);
}
