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
  const page = Number.parseInt(attribute('page'), 10);
  return {
    isReplyComment: isReplyAnnotNode(element),
    email: attribute('title'),
    // Annotations from other programs may have no page.
    pageNumber: Number.isNaN(page) ? undefined : page,
    date: getDateFromAnnotNode(element),
    commentContent: getCommentContentFromAnnotNode(element),
    state,
    isComplete: state === 'Completed',
    color: attribute('color') || extractColor(xfdf, document) || '',
    annotationType: getAnnotationTypeFromAnnotNode(element),
    subject: attribute('subject'),
    stateModel: attribute('statemodel'),
    // Panels don't show images of comments, so remove them.
    xfdf: isCommentAnnotationElement(element) ? removeImageDataAndAppearance(xfdf) : xfdf,
  };
}

/** Reply lists that were already copied during a merge. Copying them again for each reply would be slow. */
export type CopiedReplies = WeakSet<AnnotationMap>;

/** Returns the replies of a thread, which the caller can modify. `map` must be the caller's own copy. */
export function editReplies(map: AnnotationMap, rootId: string, copied: CopiedReplies): AnnotationMap | undefined {
  const root = map[rootId];
  if (!root || copied.has(root.replyLists)) return root?.replyLists;
  const replyLists = createAnnotationMap(root.replyLists);
  copied.add(replyLists);
  map[rootId] = { ...root, replyLists };
  return replyLists;
}

/** Modifies `map`, which must be the caller's own copy. */
export function mergeAnnotationInto(
  map: AnnotationMap,
  { annotationId, xfdf }: AnnotationItem,
  copied: CopiedReplies = new WeakSet(),
) {
  const document = isDeleteXfdfCommand(xfdf) ? undefined : readXml(xfdf);
  const element = getAnnotationNode(document);
  // Commands for form fields contain no annotation.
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

/** Adds or updates an annotation or reply. Ignores deletions, and replies without a root. */
export const mergeAnnotations = (map: AnnotationMap, item: AnnotationItem): AnnotationMap =>
  mergeAnnotationList(map, [item]);

/** Like `mergeAnnotations`, but copies the map only once. */
export function mergeAnnotationList(map: AnnotationMap, items: AnnotationItem[]): AnnotationMap {
  const merged = createAnnotationMap(map);
  const copied: CopiedReplies = new WeakSet();
  for (const item of items) mergeAnnotationInto(merged, item, copied);
  return merged;
}
