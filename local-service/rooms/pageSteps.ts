import type { Socket as Connection } from 'socket.io';
import { isFieldCommand } from '@/xfdf/commandReading';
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
import type { Services } from '../server/services';
import { countPages } from '../storage/samples';

/** The changes after the given number, as everybody hears of them. */
export const changesSince = ({ _id: roomId, pageChanges }: StoredDocument, revision: number): PageChange[] =>
  pageChanges.slice(revision).map((change, index) => ({ ...change, roomId, pageRevision: revision + index + 1 }));

/** The steps that the stored file lacks. Added pages come with their file, even where their step is told after it. */
export const pendingSteps = ({ fileRevision, pageChanges }: StoredDocument) =>
  pageChanges.slice(fileRevision).filter(({ type }) => type !== MANIPULATION_TYPE.MERGE_PAGE);

/**
 * Where a page is now that was named at the given number; nothing once it is gone. Older apps give none and mean the
 * pages of now.
 */
export function currentPageIndex({ pageChanges }: StoredDocument, page: number, revision = pageChanges.length) {
  const isKnown = Number.isInteger(revision) && revision >= 0 && revision <= pageChanges.length;
  return isKnown
    ? pageIndexAfterAll(pageChanges.slice(revision), page)
    : fail('invalid_input', 'This page is not known.');
}

/** False for what came before, sent again since its answer was lost. What was made for other pages is refused. */
export function isNewChange(
  { pageChanges }: StoredDocument,
  { changeId, pageRevision = pageChanges.length }: Partial<PageChange>,
): boolean {
  if (changeId && pageChanges.some((change) => change.changeId === changeId)) return false;
  return pageRevision === pageChanges.length || fail('pages_changed');
}

/** Marks follow their pages, as in the open viewers; those on removed pages go with them. Gives their ids. */
function moveAnnotations({ annotations }: StoredDocument, placeOf: MapPageIndex): string[] {
  const deletedIds: string[] = [];
  for (const [id, mark] of annotations) {
    const xfdf = withNewPageNumber(mark.xfdf, placeOf);
    if (xfdf === undefined) {
      annotations.delete(id);
      deletedIds.push(id);
    } else if (xfdf !== mark.xfdf) annotations.set(id, { ...mark, xfdf });
  }
  return deletedIds;
}

const moveBookmarks = ({ bookmarks }: StoredDocument, placeOf: MapPageIndex) =>
  new Map(
    [...bookmarks].flatMap(([page, items]) => {
      const pageIndex = placeOf(page - 1);
      return pageIndex === undefined ? [] : [[pageIndex + 1, items] as const];
    }),
  );

/** What told of redacted words goes with them. It stays known as deleted, so that no late change of it brings them back. */
function deleteAnnotations({ annotations }: StoredDocument, ids: string[], userId = '') {
  for (const id of ids) {
    const { xfdf = '', author = userId } = annotations.get(id) ?? {};
    if (isFieldCommand(xfdf)) annotations.delete(id);
    else {
      const removal = PDFCore.generateDeleteXfdfCommand(xfdf, id);
      annotations.set(id, { annotationId: id, xfdf: removal, author, changedBy: '' });
    }
  }
}

/** Enters a change into the list, does it to all that lies on the pages, and tells everybody but the given sender. */
function addPageChange(
  { sockets }: Services<'sockets'>,
  document: StoredDocument,
  { changeId, deletedAnnotIds: redactedIds = [], option, totalPages, type, userId }: PageChange,
  sender?: Connection,
) {
  const mapPageIndex = mapPageIndexAfter({ type, option });
  const deletedAnnotIds = moveAnnotations(document, mapPageIndex);
  if (type === StoredFile.NEW_CONTENT) {
    deleteAnnotations(document, redactedIds, userId);
    deletedAnnotIds.push(...redactedIds);
  }
  document.bookmarks = moveBookmarks(document, mapPageIndex);
  const { length } = document.pageChanges;
  document.pageChanges.push({ type, option, userId, changeId, totalPages, deletedAnnotIds });
  const [told] = changesSince(document, length);
  sockets.emitToRoom(document._id, 'manipulationChanged', told, { sender });
}

/** The same for a change that came with a new file, which holds everything so far. */
export function addFileChange(service: Services<'sockets'>, document: StoredDocument, change: PageChange) {
  addPageChange(service, document, change);
  document.fileRevision = document.pageChanges.length;
  document.filePageCount = undefined;
}

async function countFilePages({ storage }: Services<'storage'>, document: StoredDocument) {
  const file = await storage.get(document.remoteId);
  // Where the pages can't be counted, any may exist.
  const count = file ? await countPages(file).catch(() => Number.POSITIVE_INFINITY) : 1;
  if (storage.getAtOnce(document.remoteId) === file) document.filePageCount = count;
}

function countAfter(count: number, step: PageStep | undefined): number {
  const fitting = step && validStep(step, count);
  if (fitting?.kind === 'insertBlank') return count + fitting.indexes.length;
  return fitting?.kind === 'delete' ? count - fitting.indexes.length : count;
}

const readStep = ({ type, option }: PageChange) => readPageSteps(JSON.stringify({ type, option }))[0];

/** Of several pages those that are missing are passed over, as the viewers do it. */
function fitsPages(document: StoredDocument, change: PageChange): boolean {
  const pageCount = pendingSteps(document)
    .map(readStep)
    .reduce(countAfter, document.filePageCount ?? 0);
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

/** Room for the numbers of a hundred thousand pages. Everybody gets them, at each opening. */
const MAX_OPTION_CHARACTERS = 1_000_000;

/** Takes a step whole or not at all. */
export async function applyPageStep(
  service: Services<'sockets' | 'storage'>,
  document: StoredDocument,
  step: PageChange,
  sender: Connection,
) {
  if (JSON.stringify(step.option ?? {}).length > MAX_OPTION_CHARACTERS) fail('invalid_input');
  while (document.filePageCount === undefined) await countFilePages(service, document);
  // From here on nothing may be waited for: of two steps at once both would be taken.
  if (!isNewChange(document, step)) return;
  if (!isMerge(step) && !fitsPages(document, step)) fail('invalid_input', 'There are no such pages.');
  // Who doesn't count the changes has done this one already.
  addPageChange(service, document, step, step.pageRevision === undefined ? sender : undefined);
}
