/*
 * Turns XFDF command text into new command text: it hides or resolves comments, writes replies and
 * new content, builds deletions, and splits a whole document into commands. Changes are made on a
 * tree from `parseXml`, which is then serialized, while `readXml` is used only for looking.
 * Functions that take an action move the annotation under it with `replaceActionContent`, or put
 * it into a fresh template. The result for text that can't be parsed differs between functions
 * (the input, an empty string or undefined), so check it before replacing one call with another.
 */
import type { AnnotationCustomData, AnnotationItem, XfdfCommand } from './annotationDetail';
import {
  addFlagHiddenInAnnotElement,
  changeDateAfter,
  getAnnotationNode,
  getAttributeFromAnnotionNode,
  getCustomDatasFromAnnotationNode,
  isReplyAnnotNode,
  pdfDate,
  removeFlagsHiddenInAnnotElement,
  setChangeDate,
  setCustomDatasToAnnotationNode,
} from './annotationElement';
import { getDateFromXfdf } from './commandReading';
import { DELETE_XFDF_TEMPLATE, EXPORT_XFDF_TEMPLATE, parseTemplate } from './commandTemplates';
import { plainComment } from './plainComment';
import { getCurrentEmail, newAnnotationId } from './xfdfToolkitSetup';
import { AnnotationEvent, AnnotationNodeName } from './xfdfVocabulary';
import {
  allByName,
  appendElement,
  firstByName,
  parseXml,
  readXml,
  removeNode,
  serializeXml,
  type XmlDocument,
  type XmlElement,
} from './xmlDocument';

/** Parses the command, changes its annotation element, and returns the new text. */
function changeAnnotation(xfdf: XfdfCommand, whenUnparsable: string, change: (element: XmlElement) => void) {
  const document = parseXml(xfdf);
  if (!document) return whenUnparsable;
  const element = getAnnotationNode(document);
  // A command without an annotation comes back as it was, while text that can't be parsed gives
  // the caller's fallback.
  if (!element) return xfdf;
  change(element);
  return serializeXml(document);
}

export const setAttributeForCommentNode = (xfdf: XfdfCommand, name: string, value: string) =>
  changeAnnotation(xfdf, '', (element) => element.setAttribute(name, value));

/** Leaves most commands as they are: writing those of thousands of comments again would delay the document. */
export const removeFlagsHidden = (xfdf: XfdfCommand) =>
  xfdf.includes('hidden,') ? changeAnnotation(xfdf, '', removeFlagsHiddenInAnnotElement) : xfdf;
export const addFlagHidden = (xfdf: XfdfCommand) => changeAnnotation(xfdf, '', addFlagHiddenInAnnotElement);

/**
 * Changes the given document in place and returns no text, so the caller must serialize it.
 */
export const removeFlagsHiddenInXmlDoc = (document: XmlDocument) =>
  removeFlagsHiddenInAnnotElement(getAnnotationNode(document));
export const addFlagHiddenInXmlDoc = (document: XmlDocument) =>
  addFlagHiddenInAnnotElement(getAnnotationNode(document));

/**
 * The fallbacks are the reverse of those in `changeAnnotation` as called above: unparsable text is
 * returned unchanged, and a command without an annotation gives an empty string.
 */
export function toggleResolveComment(xfdf: XfdfCommand, state: string) {
  const document = parseXml(xfdf);
  if (!document) return xfdf;
  const element = getAnnotationNode(document);
  if (!element) return '';
  element.setAttribute('state', state);
  return serializeXml(document);
}

/**
 * Removes the action elements with everything in them. Other children of the root, such as
 * `fields`, stay.
 */
export function removeAllActionElements(root: XmlElement) {
  for (const name of [AnnotationEvent.ADD, AnnotationEvent.MODIFY, AnnotationEvent.DELETE]) {
    allByName(root, name).forEach(removeNode);
  }
}

/** Makes `element` the only content of the command. */
function replaceActionContent(root: XmlElement, action: string, element: XmlElement) {
  // The old action elements must go first, or the new one would be removed with them. `element`
  // may sit inside one of them: it survives because the caller holds it, and `appendChild` then
  // moves it to its new place.
  removeAllActionElements(root);
  appendElement(root, action).appendChild(element);
}

/** Also hides resolved threads in the document, and shows open ones. */
export function toggleResolveCommentWithAction(xfdf: XfdfCommand, state: string, action: string) {
  const document = parseXml(xfdf);
  const root = document && firstByName(document, 'xfdf');
  const element = getAnnotationNode(root);
  if (!root || !element) return '';
  replaceActionContent(root, action, element);
  if (state === 'Completed') addFlagHiddenInAnnotElement(element);
  else removeFlagsHiddenInAnnotElement(element);
  element.setAttribute('state', state);
  setChangeDate(element, false);
  return serializeXml(document);
}

/**
 * An empty `date` writes no attribute, and `isSuperseded` then treats the deletion as made on
 * arrival. `repliedTo` is tested against undefined, so a reply with an empty `inreplyto` still
 * gets its marker.
 */
function deleteCommand(id: string, date: string, repliedTo?: string) {
  const document = parseTemplate(DELETE_XFDF_TEMPLATE);
  const holder = firstByName(document, AnnotationEvent.DELETE) as XmlElement;
  const deletedId = appendElement(holder, 'id', id || undefined);
  if (date) deletedId.setAttribute('date', date);
  if (repliedTo !== undefined) {
    // Contains the thread that the deleted reply belonged to.
    const marker = appendElement(holder, AnnotationNodeName.Comment);
    marker.setAttribute('inreplyto', repliedTo);
    // Moves the marker out of the `delete` element to a place directly before it. Left inside, it
    // would be reported by `readChanges` as a second deletion, because that function takes every
    // child element as a change.
    holder.parentNode?.insertBefore(marker, holder);
  }
  return serializeXml(document);
}

/** `source` is the last known command of the annotation. */
export function generateDeleteXfdfCommand(
  source: XfdfCommand,
  id: string,
  date = changeDateAfter(getDateFromXfdf(source)),
) {
  // The source is needed to find out whether the deleted annotation was a reply, since an ID alone
  // doesn't tell. The default date applies only to undefined: an empty string passed by
  // `commandFor` stays empty, so an undated deletion isn't given a new date.
  const element = getAnnotationNode(readXml(source));
  const repliedTo = isReplyAnnotNode(element) ? getAttributeFromAnnotionNode(element, 'inreplyto') : undefined;
  return deleteCommand(id, date, repliedTo);
}

/**
 * Without a source command there is no thread to name and no earlier date to follow. An empty ID
 * gives an empty string instead of a command.
 */
export const generateDeleteXfdfCommandWithAnnotId = (id: string) =>
  id ? deleteCommand(id, changeDateAfter(undefined)) : '';

/** Creates a hidden reply on the same page, with the attributes of the annotation it replies to. */
export function createReplyXfdf(rootXfdf: XfdfCommand, richText: string, rootId: string, action: string) {
  const document = parseXml(rootXfdf);
  const root = document && firstByName(document, 'xfdf');
  const answered = getAnnotationNode(root);
  if (!root || !answered) return undefined;

  // The reply starts directly under the root, next to the annotation it answers.
  // `replaceActionContent` later moves it under the action and drops the answered annotation, so
  // the result contains the reply alone.
  const reply = appendElement(root, AnnotationNodeName.Comment);
  for (const { name, value } of Array.from(answered.attributes)) {
    if (name && value) reply.setAttribute(name, value);
  }
  const now = pdfDate();
  const own = {
    name: newAnnotationId().toUpperCase(),
    inreplyto: rootId,
    title: getCurrentEmail() || 'Guest',
    subject: 'Comment',
    date: now,
    creationdate: now,
    icon: 'Comment',
    statemodel: 'Review',
  };
  // Must come after the copied attributes, because it overwrites them. Otherwise the reply would
  // keep the ID, author and dates of the annotation it answers.
  for (const [name, value] of Object.entries(own)) reply.setAttribute(name, value);
  appendElement(reply, 'contents', plainComment(richText));
  setCustomDatasToAnnotationNode(reply, { styledComment: richText } satisfies AnnotationCustomData);

  replaceActionContent(root, action, reply);
  addFlagHiddenInAnnotElement(reply);
  return serializeXml(document);
}

/** Sets the text of a comment, reply or note. */
export function addContentToXfdf(
  richText: string,
  xfdf: XfdfCommand,
  action: string = AnnotationEvent.MODIFY,
  elementName: string = AnnotationNodeName.Comment,
) {
  const document = parseXml(xfdf);
  const root = document && firstByName(document, 'xfdf');
  const element = root && firstByName(root, elementName);
  if (!root || !element) return xfdf;

  // Old text is removed before the new is added, so that a repeated edit doesn't leave two
  // `contents` elements.
  const written = firstByName(element, 'contents');
  if (written) removeNode(written);
  appendElement(element, 'contents', plainComment(richText));
  // The known custom data is spread first, so other entries are kept and only `styledComment` is
  // replaced. `contents` holds the plain form of the same text.
  setCustomDatasToAnnotationNode(element, { ...getCustomDatasFromAnnotationNode(element), styledComment: richText });
  if (elementName === AnnotationNodeName.Comment) element.setAttribute('subject', 'Comment');
  setChangeDate(element);
  replaceActionContent(root, action, element);
  return serializeXml(document);
}

/** Wraps an annotation element in a new command. */
export function buildExportXfdfCommandProps(elementText: string, action: string) {
  const document = parseTemplate(EXPORT_XFDF_TEMPLATE);
  const holder = firstByName(document, action);
  // An action that isn't an element of the template is a programming error and throws, whereas
  // element text that can't be parsed gives undefined.
  if (!holder) throw new Error('Cannot get action node');
  const element = parseXml(elementText)?.documentElement;
  if (!element) return undefined;
  // The element belongs to the document it was parsed from, so a deep copy is imported into the
  // template's document.
  holder.appendChild(document.importNode(element, true));
  return { xfdfCommand: serializeXml(document), action };
}

/** Prepares a command for the import into the viewer. */
export function formatDataAfterAddToViewer(xfdf: XfdfCommand) {
  if (!readXml(xfdf)) return xfdf;
  // Serialize only the few commands that need a change, because serializing thousands takes long.
  return (/widget|Draft/.test(xfdf) ? completed(xfdf) : xfdf).replace(/\s?__trnAuthorID="[^"]*"/g, '');
}

/**
 * The cast relies on the caller, which has already read the same text successfully. The caller's
 * text test can also match ordinary content, and then nothing is changed here.
 */
function completed(xfdf: XfdfCommand) {
  const document = parseXml(xfdf) as XmlDocument;
  for (const widget of allByName(document, 'widget')) {
    // Only widgets that have content and no name get a new ID. An existing name is kept, even an
    // empty one.
    if (widget.firstChild && !widget.hasAttribute('name')) widget.setAttribute('name', newAnnotationId().toLowerCase());
  }
  const element = getAnnotationNode(document);
  if (getAttributeFromAnnotionNode(element, 'icon') === 'Draft') element?.setAttribute('icon', 'Unknown');
  return serializeXml(document);
}

/** Splits the annotations of a whole document into one command each. */
export function getXfdfFromInitData(wholeDocument: string, authorEmail?: string) {
  const annotations: AnnotationItem[] = [];
  const comments: AnnotationItem[] = [];
  const document = parseXml(wholeDocument);
  // Goes through the element names in turn, so the lists are ordered by type first and not by
  // position in the document. If the document can't be parsed, both lists are empty.
  for (const name of document ? Object.values(AnnotationNodeName) : []) {
    for (const element of allByName(document as XmlDocument, name)) {
      const annotationId = getAttributeFromAnnotionNode(element, 'name');
      if (!annotationId) continue;
      // Must happen before the element is serialized in the next step. An empty `title` counts as
      // present and is not filled.
      if (authorEmail && !element.hasAttribute('title')) element.setAttribute('title', authorEmail);
      const command = buildExportXfdfCommandProps(serializeXml(element), AnnotationEvent.MODIFY);
      const list = name === AnnotationNodeName.Comment ? comments : annotations;
      list.push({ xfdf: command?.xfdfCommand.normalize('NFC') ?? '', annotationId });
    }
  }
  return { annotations, comments };
}
