/*
 * Answers questions about a command's text: which action it carries, which annotations it changes,
 * and their type, author and date. Most functions parse with `readXml` and pass the annotation
 * element to the helpers for elements, while a few first test the text to save parsing.
 * `readChanges` gives the full list of changes, whereas the other functions look at one element or
 * one action. Elements obtained through `readXml` are for reading only. To change one, start from
 * `getAnnotationNodeFromXfdfCommand`.
 */
import type { AnnotationItem, XfdfCommand } from './annotationDetail';
import {
  checkIsHiddenCommentAnnotEle,
  getAnnotationNode,
  getAttributeFromAnnotionNode,
  getCommentContentFromAnnotNode,
  getDateFromAnnotNode,
  isCommentAnnotationElement,
  isReplyAnnotNode,
} from './annotationElement';
import { AnnotationEvent, AnnotationNodeName } from './xfdfVocabulary';
import {
  allByName,
  elementChildren,
  firstByName,
  parseXml,
  readXml,
  type XmlDocument,
  type XmlElement,
} from './xmlDocument';

/** Functions that read a command. If it can't be parsed, they return an empty value. */

const changingActions: string[] = [AnnotationEvent.ADD, AnnotationEvent.MODIFY, AnnotationEvent.DELETE];

const annotationNodeOf = (xfdf: XfdfCommand) => getAnnotationNode(readXml(xfdf));

/**
 * Looks only at the first element with the name. Any child node counts, so an element with nothing
 * but a space in it has content.
 */
const hasContent = (document: XmlDocument, name: string) => Boolean(firstByName(document, name)?.firstChild);

/**
 * Text that can't be parsed counts as empty too. The unfilled export template is empty, because
 * its `fields` element contains no `field`.
 */
export function isEmptyAnnotation(xfdf: XfdfCommand): boolean {
  const document = readXml(xfdf);
  return !document || !['add', 'modify', 'delete', 'field'].some((name) => hasContent(document, name));
}

/** With an element name, additions and modifications of other types are ignored. */
export function getActionFromXfdf(xfdf: XfdfCommand, elementName?: string): 'add' | 'delete' | 'modify' | '' {
  const document = readXml(xfdf);
  if (!document) return '';
  // With an element name, an `add` that holds an `ink` is skipped when another type is asked for.
  // Deletions are reported regardless, because an `id` element doesn't show the type.
  const isAskedFor = !elementName || getAnnotationNode(document)?.tagName === elementName;
  if (isAskedFor && hasContent(document, AnnotationEvent.ADD)) return AnnotationEvent.ADD;
  if (hasContent(document, AnnotationEvent.DELETE)) return AnnotationEvent.DELETE;
  if (isAskedFor && hasContent(document, AnnotationEvent.MODIFY)) return AnnotationEvent.MODIFY;
  return '';
}

export function getDeletedIdsFromXfdf(xfdf: XfdfCommand): string[] {
  const document = readXml(xfdf);
  const holder = document && firstByName(document, AnnotationEvent.DELETE);
  return holder ? allByName(holder, 'id').map((id) => id.textContent ?? '') : [];
}

/**
 * Tests the text without parsing it. A command that combines a deletion with a modification
 * therefore counts as a deletion as a whole, and `mergeAnnotationInto` ignores it.
 */
export const isDeleteXfdfCommand = (xfdf?: XfdfCommand) => xfdf?.includes('</id>') ?? false;

export const checkIsHiddenComment = (xfdf: XfdfCommand) => checkIsHiddenCommentAnnotEle(annotationNodeOf(xfdf));
export const isReplyXfdf = (xfdf: XfdfCommand) => isReplyAnnotNode(annotationNodeOf(xfdf));
export const isReplyXfdfDocument = (document: XmlDocument) => isReplyAnnotNode(getAnnotationNode(document));
export const isCommentAnnotation = (xfdf: XfdfCommand) => isCommentAnnotationElement(annotationNodeOf(xfdf));
export const getAnnotationNameTag = (xfdf: XfdfCommand) => annotationNodeOf(xfdf)?.tagName ?? '';
export const getCommentContent = (xfdf: XfdfCommand) => getCommentContentFromAnnotNode(annotationNodeOf(xfdf));

export function isNormalAnnotation(xfdf: XfdfCommand) {
  const name = getAnnotationNameTag(xfdf);
  // The empty name must be excluded, or a command without an annotation, such as one for a form
  // field, would count as normal.
  return name !== '' && name !== AnnotationNodeName.Comment;
}

export const getAttributeFromXfdf = (xfdf: XfdfCommand, name: string) =>
  getAttributeFromAnnotionNode(annotationNodeOf(xfdf), name);
export const getAuthorEmailFromXfdf = (xfdf: XfdfCommand) => getAttributeFromXfdf(xfdf, 'title');

/**
 * Deletions have their date in the `id` element, form fields in the `field` element. Other programs ignore it there.
 * Older apps send none.
 */
export function getDateFromXfdf(xfdf: XfdfCommand, name?: string): Date | undefined {
  const document = readXml(xfdf);
  // The deletion test comes first, so a command with both a deletion and a form field takes its
  // date from `id`.
  const holder = isDeleteXfdfCommand(xfdf) ? 'id' : isFieldCommand(xfdf) && 'field';
  const element = document && holder ? firstByName(document, holder) : getAnnotationNode(document);
  return getDateFromAnnotNode(element, name);
}

export function isFieldCommand(xfdf: XfdfCommand): boolean {
  // The text test only saves parsing. It also matches `<fields/>`, which the export template
  // contains, so a real `field` element still has to be found.
  const document = xfdf.includes('<field') ? readXml(xfdf) : undefined;
  return document !== undefined && firstByName(document, 'field') !== undefined;
}

export function getAnnotationIdFromXfdf(xfdf: XfdfCommand, action: string, elementName: string): string {
  const document = readXml(xfdf);
  const holder = document && firstByName(document, action);
  const element = holder && firstByName(holder, elementName);
  return element ? idOf(element, action) : '';
}

/**
 * A deletion has its ID as the text of the `id` element, while other changes have it in the `name`
 * attribute.
 */
const idOf = (element: XmlElement, action: string) =>
  action === AnnotationEvent.DELETE ? (element.textContent ?? '') : getAttributeFromAnnotionNode(element, 'name');

export function getAnnotationNodeFromXfdfNode(document: XmlDocument, action: string): XmlElement | undefined {
  const holder = firstByName(document, action);
  return holder && elementChildren(holder)[0];
}

/** Returns a new element, which the caller can modify. */
export function getAnnotationNodeFromXfdfCommand(xfdf: XfdfCommand, action: string): XmlElement | undefined | '' {
  // An empty string means that the command can't be parsed, and undefined that the action is
  // missing or has no child elements.
  const document = parseXml(xfdf);
  return document ? getAnnotationNodeFromXfdfNode(document, action) : '';
}

export const getFirstAnnotationNodeFromXMLDoc = (document: XmlDocument): XmlElement | undefined =>
  getAnnotationNodeFromXfdfNode(document, AnnotationEvent.ADD) ??
  getAnnotationNodeFromXfdfNode(document, AnnotationEvent.MODIFY);

interface AnnotationChange {
  action: string;
  annotationId: string;
  /** For a deletion, its `id` element. */
  element: XmlElement;
}

/** Returns the annotation changes in a command, as the viewer applies them. */
export function readChanges(xfdf: XfdfCommand | undefined, actions = changingActions): AnnotationChange[] {
  const document = readXml(xfdf);
  return actions.flatMap((action) => {
    const holder = document && firstByName(document, action);
    const elements = holder ? elementChildren(holder) : [];
    return elements.map((element) => ({ action, annotationId: idOf(element, action), element }));
  });
}

/** Returns an item for each annotation or ID under the action. Each contains the whole command. */
export const parseXfdf = (xfdf: XfdfCommand = '', action: string): AnnotationItem[] =>
  readChanges(xfdf, [action]).map(({ annotationId }) => ({ xfdf, annotationId }));
