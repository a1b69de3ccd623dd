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

/** Writes into `map`, which must be the caller's own copy. */
export function mergeAnnotationInto(map: AnnotationMap, { annotationId, xfdf }: AnnotationItem) {
  const document = isDeleteXfdfCommand(xfdf) ? undefined : readXml(xfdf);
  const element = getAnnotationNode(document);
  // Form fields travel as commands too, without an annotation: they are nobody's thread.
  if (!document || !element) return;
  const details = parseAnnotation(document, element, xfdf);
  const known: AnnotationDetail = map[annotationId] ?? { annotationId, xfdf, replyLists: {} };

  if (!details.isReplyComment) {
    map[annotationId] = { ...known, ...details };
    return;
  }
  const rootId = getAttributeFromAnnotionNode(element, 'inreplyto');
  const root = map[rootId];
  if (!root) return;
  const reply = { ...root.replyLists[annotationId], ...known, ...details };
  map[rootId] = { ...root, replyLists: { ...root.replyLists, [annotationId]: reply } };
}

/** Takes up a new, changed or answered annotation. Replies to a root that isn't there are dropped, removals ignored. */
export const mergeAnnotations = (map: AnnotationMap, item: AnnotationItem): AnnotationMap =>
  mergeAnnotationList(map, [item]);

/** The same for many at once, with one copy of the map. */
export function mergeAnnotationList(map: AnnotationMap, items: AnnotationItem[]): AnnotationMap {
  const merged = { ...map };
  for (const item of items) mergeAnnotationInto(merged, item);
  return merged;
}
