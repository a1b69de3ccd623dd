/*
 * Keeps annotations on the right page when pages are added, moved or deleted. Page numbers are
 * collected as a mapping from ID to page and turned into groups, an array with the IDs of each
 * page at its index. A page change is then a plain array operation on the groups. The result is
 * turned back into a mapping and written into the commands and details. An ID that is missing from
 * the new mapping was on a deleted page, so its element is removed.
 */
import type {
  AnnotationDetail,
  AnnotationItem,
  AnnotationMap,
  PageGroups,
  PageMapping,
  XfdfCommand,
} from './annotationDetail';
import { createAnnotationMap } from './annotationMap';
import { isEmptyAnnotation } from './commandReading';
import { getAnnotationInfoFromAnnotationNode } from './stamps';
import { AnnotationEvent } from './xfdfVocabulary';
import {
  elementChildren,
  firstByName,
  parseXml,
  readXml,
  removeNode,
  serializeXml,
  type XmlElement,
} from './xmlDocument';

/** Functions that update the page numbers of annotations after page changes. All indexes start at 0. */

type GroupsChange = (groups: PageGroups) => PageGroups;

export const getAnnotationPageMappingFromAnnotationNodes = (elements: XmlElement[]): PageMapping =>
  Object.fromEntries(
    elements.flatMap((element) => {
      const info = getAnnotationInfoFromAnnotationNode(element);
      return info ? [[info.annotId, info.pageNumber]] : [];
    }),
  );

export const getAnnotationPageMappingFromActionNode = (holder: XmlElement) =>
  getAnnotationPageMappingFromAnnotationNodes(elementChildren(holder));

export function getAnnotationPageMappingFromXfdfCommand(xfdf: XfdfCommand): PageMapping {
  const document = readXml(xfdf);
  const pagesUnder = (action: string) => {
    const holder = document && firstByName(document, action);
    return holder ? getAnnotationPageMappingFromActionNode(holder) : {};
  };
  // If an ID occurs under both actions, the page from `modify` wins.
  return { ...pagesUnder(AnnotationEvent.ADD), ...pagesUnder(AnnotationEvent.MODIFY) };
}

export const getAnnotationPageMappingFromXfdfCommandList = (commands: XfdfCommand[]): PageMapping =>
  Object.assign({}, ...commands.map(getAnnotationPageMappingFromXfdfCommand));

/**
 * Covers only the annotations at the top level of the map. Replies get the page of their root when
 * the numbers are written.
 */
export const getAnnotationPageMappingFromAnnotDetails = (map: AnnotationMap): PageMapping =>
  Object.fromEntries(
    Object.values(map).flatMap(({ annotationId, pageNumber }) =>
      pageNumber === undefined ? [] : [[annotationId, pageNumber]],
    ),
  );

/**
 * `index` itself must exist afterwards: 2 groups and index 4 give 5 groups. The result is a new
 * outer array even if nothing is missing, and `movePageFromAnnotationDetails` relies on this when
 * it splices.
 */
export function makeSureAnnotIdByPageArrayHasPageAtIndex(groups: PageGroups, index: number): PageGroups {
  const missing = Math.max(index + 1 - groups.length, 0);
  return [...groups, ...Array.from({ length: missing }, () => [])];
}

export function groupAnnotationIdByPageMappingIntoArray(mapping: PageMapping): PageGroups {
  // IDs with a negative page are dropped here. They are then missing from the new mapping and
  // treated like those on deleted pages.
  const usable = Object.entries(mapping).filter(([, page]) => page >= 0);
  const pageCount = usable.reduce((count, [, page]) => Math.max(count, page + 1), 0);
  const groups: PageGroups = Array.from({ length: pageCount }, () => []);
  // For example, `{ a: 2, b: 0 }` gives `[['b'], [], ['a']]`. The empty group keeps the place of
  // page 1.
  for (const [id, page] of usable) groups[page].push(id);
  return groups;
}

export const convertGroupAnnotationIdByPageIntoPageMapping = (groups: PageGroups): PageMapping =>
  Object.fromEntries(groups.flatMap((ids, page) => ids.map((id) => [id, page])));

export function setPageNumberOfAnnotationNodesInActionElement(holder: XmlElement, mapping: PageMapping) {
  for (const element of elementChildren(holder)) {
    const info = getAnnotationInfoFromAnnotationNode(element);
    if (!info) continue;
    const page = mapping[info.annotId];
    // Compare with undefined, because 0 is a valid page.
    if (page === undefined) removeNode(element);
    else element.setAttribute('page', String(page));
  }
}

export function setPageNumberOfXfdfCommandWithAnnotationIdPageMapping(xfdf: XfdfCommand, mapping: PageMapping) {
  const document = parseXml(xfdf);
  if (!document) return xfdf;
  // Deletions have no page, so the `delete` element is left alone.
  for (const action of [AnnotationEvent.ADD, AnnotationEvent.MODIFY]) {
    const holder = firstByName(document, action);
    if (holder) setPageNumberOfAnnotationNodesInActionElement(holder, mapping);
  }
  return serializeXml(document);
}

/**
 * Returns one command per input in the same order, even if a command has become empty.
 * `manipulatePageFromAnnotationList` needs this to match commands to their IDs by index.
 */
export const setPageNumberOfXfdfCommandListWithAnnotationIdPageMapping = (
  commands: XfdfCommand[],
  mapping: PageMapping,
) => commands.map((command) => setPageNumberOfXfdfCommandWithAnnotationIdPageMapping(command, mapping));

export function setPageNumberOfAnnotationDetailWithAnnotationIdPageMapping(
  record: AnnotationDetail,
  mapping: PageMapping,
): AnnotationDetail {
  const pageNumber = mapping[record.annotationId];
  const renumbered = (one: AnnotationDetail, pages: PageMapping): AnnotationDetail => ({
    ...one,
    pageNumber,
    xfdf: one.xfdf && setPageNumberOfXfdfCommandWithAnnotationIdPageMapping(one.xfdf, pages),
  });
  // The mapping normally has no entry for a reply, and a missing entry would remove the reply's
  // element from its command. So the root's page is entered under the reply's ID. If the root's
  // page was deleted, that value is undefined and the reply's element is removed too.
  const replies = Object.entries(record.replyLists).map(([id, reply]) => [
    id,
    renumbered(reply, { ...mapping, [reply.annotationId]: pageNumber }),
  ]);
  return { ...renumbered(record, mapping), replyLists: createAnnotationMap(Object.fromEntries(replies)) };
}

/**
 * Records of deleted pages stay in the map, with an undefined `pageNumber` and a command that has
 * lost its annotation.
 */
export const setPageNumberOfAnnotationDetailsWithAnnotationIdPageMapping = (
  map: AnnotationMap,
  mapping: PageMapping,
): AnnotationMap => ({
  ...map,
  ...Object.fromEntries(
    Object.values(map).map((record) => [
      record.annotationId,
      setPageNumberOfAnnotationDetailWithAnnotationIdPageMapping(record, mapping),
    ]),
  ),
});

/**
 * Even without a change, the mapping passes through the groups and loses its negative pages.
 */
const changedMapping = (mapping: PageMapping, change: GroupsChange = (groups) => groups) =>
  convertGroupAnnotationIdByPageIntoPageMapping(change(groupAnnotationIdByPageMappingIntoArray(mapping)));

/**
 * The current pages come from `pageNumber` of the details, whereas
 * `manipulatePageFromAnnotationList` reads them from the commands.
 */
export const manipulatePageFromAnnotationDetails = (map: AnnotationMap, change?: GroupsChange) =>
  setPageNumberOfAnnotationDetailsWithAnnotationIdPageMapping(
    map,
    changedMapping(getAnnotationPageMappingFromAnnotDetails(map), change),
  );

/** Leaves out commands whose annotations were all on deleted pages. */
export function manipulatePageFromAnnotationList(items: AnnotationItem[], change?: GroupsChange): AnnotationItem[] {
  const commands = items.map((item) => item.xfdf);
  const mapping = changedMapping(getAnnotationPageMappingFromXfdfCommandList(commands), change);
  // IDs are assigned before filtering, because the indexes match `items` only until commands are
  // left out.
  return setPageNumberOfXfdfCommandListWithAnnotationIdPageMapping(commands, mapping)
    .map((xfdf, index) => ({ xfdf, annotationId: items[index].annotationId }))
    .filter((item) => !isEmptyAnnotation(item.xfdf));
}

/**
 * Used as a reducer, so indexes must come in ascending order, each counted after the earlier
 * insertions. With 2 groups and the indexes 1 and 3, the first gives 3 groups, and the second is
 * then at the end and adds a fourth.
 */
const insertPage = (groups: PageGroups, index: number) =>
  index >= groups.length
    ? makeSureAnnotIdByPageArrayHasPageAtIndex(groups, index)
    : [...groups.slice(0, index), [], ...groups.slice(index)];

/** `indices` are the positions of the blank pages after the change. */
export const addBlankPageFromAnnotationDetails = (map: AnnotationMap, indices: number[]) =>
  manipulatePageFromAnnotationDetails(map, (groups) => [...indices].sort((a, b) => a - b).reduce(insertPage, groups));

/**
 * Moves a page in front of the page at `insertBefore`, or by one if that is the next page. Not the same as `to` of a
 * `PageStep`, which is the page's index after the move.
 */
export const movePageFromAnnotationDetails = (map: AnnotationMap, from: number, insertBefore: number) =>
  manipulatePageFromAnnotationDetails(map, (groups) => {
    const target = Math.max(insertBefore, 0);
    if (from === target) return groups;
    const moved = makeSureAnnotIdByPageArrayHasPageAtIndex(groups, Math.max(from, target));
    const [page] = moved.splice(from, 1);
    // Removing the page shifts those behind it down by one, so a move further back inserts at
    // `target - 1`. With pages a, b, c, d, moving 0 before 3 gives b, c, a, d. Moving 0 before 1
    // would change nothing that way, so `target` is kept and the result is b, a, c, d.
    moved.splice(from < insertBefore - 1 ? target - 1 : target, 0, page);
    return moved;
  });

/**
 * Later pages move down by one, and the IDs of the deleted page drop out of the mapping. Padding
 * lets a page behind the last annotation be deleted without effect.
 */
export const deletePageFromAnnotationDetails = (map: AnnotationMap, page: number) =>
  manipulatePageFromAnnotationDetails(map, (groups) =>
    page < 0 ? groups : makeSureAnnotIdByPageArrayHasPageAtIndex(groups, page).filter((_, index) => index !== page),
  );

/** Inserts the pages of another file before the page at `insertIndex`. */
export const fileAddedFromAnnotationDetails = (
  map: AnnotationMap,
  countBefore: number,
  countAfter: number,
  insertIndex: number,
) =>
  manipulatePageFromAnnotationDetails(map, (groups) => {
    // A negative index or a page count that didn't grow adds nothing. Going from 3 to 5 pages at
    // index 1 inserts blank groups at 1 and 2, so the old page 1 becomes page 3.
    const added = insertIndex < 0 ? 0 : Math.max(countAfter - countBefore, 0);
    return Array.from({ length: added }, (_, index) => insertIndex + index).reduce(insertPage, groups);
  });
