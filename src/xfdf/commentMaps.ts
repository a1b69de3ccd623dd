import type { AnnotationDetail, AnnotationItem, AnnotationMap } from './annotationDetail';
import {
  extractColor,
  getAnnotationNode,
  getAnnotationTypeFromAnnotNode,
  getAttributeFromAnnotionNode,
  getCommentContentFromAnnotNode,
  getDateFromAnnotNode,
  isCommentAnnotationElement,
  isReplyAnnotNode,
} from './annotationElement';
import { createAnnotationMap } from './annotationMap';
import { isDeleteXfdfCommand } from './commandReading';
import { removeImageDataAndAppearance } from './stamps';
import { readXml, type XmlDocument, type XmlElement } from './xmlDocument';

function parseAnnotation(document: XmlDocument, element: XmlElement, xfdf: string): Partial<AnnotationDetail> {
  const attribute = (name: string) => getAttributeFromAnnotionNode(element, name);
  const state = attribute('state');
  return {
    isReplyComment: isReplyAnnotNode(element),
    email: attribute('title'),
    pageNumber: Number.parseInt(attribute('page'), 10),
    date: getDateFromAnnotNode(element),
    commentContent: getCommentContentFromAnnotNode(element),
    state,
    isComplete: state === 'Completed',
    color: attribute('color') || extractColor(xfdf, document) || '',
    annotationType: getAnnotationTypeFromAnnotNode(element),
    subject: attribute('subject'),
    stateModel: attribute('statemodel'),
    // Comments show no picture; everything else keeps its command as it came.
    xfdf: isCommentAnnotationElement(element) ? removeImageDataAndAppearance(xfdf) : xfdf,
  };
}

/** The reply lists that a merge has copied already: one copy for each of a thousand replies takes longer than all else. */
export type CopiedReplies = WeakSet<AnnotationMap>;

/** The replies of a thread, to change. `map` must be the caller's own copy. */
export function editReplies(map: AnnotationMap, rootId: string, copied: CopiedReplies): AnnotationMap | undefined {
  const root = map[rootId];
  if (!root || copied.has(root.replyLists)) return root?.replyLists;
  const replyLists = createAnnotationMap(root.replyLists);
  copied.add(replyLists);
  map[rootId] = { ...root, replyLists };
  return replyLists;
}

/** Writes into `map`, which must be the caller's own copy. */
export function mergeAnnotationInto(
  map: AnnotationMap,
  { annotationId, xfdf }: AnnotationItem,
  copied: CopiedReplies = new WeakSet(),
) {
  const document = isDeleteXfdfCommand(xfdf) ? undefined : readXml(xfdf);
  const element = getAnnotationNode(document);
  // Form fields travel as commands too, without an annotation: they are nobody's thread.
  if (!document || !element) return;
  const details = parseAnnotation(document, element, xfdf);
  const known: AnnotationDetail = map[annotationId] ?? { annotationId, xfdf, replyLists: createAnnotationMap() };

  if (!details.isReplyComment) {
    map[annotationId] = { ...known, ...details };
    return;
  }
  const replies = editReplies(map, getAttributeFromAnnotionNode(element, 'inreplyto'), copied);
  if (replies) replies[annotationId] = { ...replies[annotationId], ...known, ...details };
}

/** Takes up a new, changed or answered annotation. Replies to a root that isn't there are dropped, removals ignored. */
export const mergeAnnotations = (map: AnnotationMap, item: AnnotationItem): AnnotationMap =>
  mergeAnnotationList(map, [item]);

/** The same for many at once, with one copy of the map. */
export function mergeAnnotationList(map: AnnotationMap, items: AnnotationItem[]): AnnotationMap {
  const merged = createAnnotationMap(map);
  const copied: CopiedReplies = new WeakSet();
  for (const item of items) mergeAnnotationInto(merged, item, copied);
  return merged;
}
