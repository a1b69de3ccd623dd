/*
 * Tells signatures from image stamps, finds stamps whose image has no remote id, and removes or
 * replaces image data. Functions that take a command parse its text and pass elements on to those
 * that take an element, so the rules for a usable stamp sit in a few small functions. A stamp is
 * usable here if it has a name, a page that isn't negative and image data. No state is kept
 * between calls: functions that take text return new results, while the setters and removers
 * change the document or element they are given.
 */
import type { AnnotationCustomData, AnnotationInfo, StampInfo, XfdfCommand } from './annotationDetail';
import {
  getAttributeFromAnnotionNode,
  getCustomDatasFromAnnotationNode,
  setCustomDatasToAnnotationNode,
} from './annotationElement';
import { getAnnotationNodeFromXfdfNode, getFirstAnnotationNodeFromXMLDoc } from './commandReading';
import { reportToolkitError } from './xfdfToolkitSetup';
import { AnnotationEvent, AnnotationNodeName, CUSTOM_DATA_STAMP_ANNOTATION } from './xfdfVocabulary';
import {
  allByName,
  appendElement,
  elementChildren,
  firstByName,
  parseXml,
  readXml,
  removeNode,
  serializeXml,
  type XmlDocument,
  type XmlElement,
} from './xmlDocument';

/** Functions for image stamps and signatures. Both are "stamp" elements that contain an image. */

export function getCustomDatasFromXfdf(xfdf: XfdfCommand, action: string): AnnotationCustomData {
  const document = readXml(xfdf);
  return getCustomDatasFromAnnotationNode(document && getAnnotationNodeFromXfdfNode(document, action));
}

/**
 * Only the exact text "YES" counts, so true or "yes" would not mark a signature.
 */
export const isSignatureNodeWithCustomDatas = (data?: AnnotationCustomData) => data?.pdfcoreSignatureStamp === 'YES';

/** The flag of image stamps takes precedence over that of signatures. */
export function isSignatureNode(element: XmlElement | undefined): boolean {
  const data = getCustomDatasFromAnnotationNode(element);
  if (data.pdfcoreImageStamp === 'YES') return false;
  // The subject is the fallback for stamps without a flag. It must come last, because a stamp with
  // the image flag may still have the subject "Signature".
  return isSignatureNodeWithCustomDatas(data) || getAttributeFromAnnotionNode(element, 'subject') === 'Signature';
}

export function isStampXfdfCommand(xfdf: XfdfCommand, action: string): boolean | '' {
  // An unreadable command gives an empty string and another annotation gives false. Both are
  // falsy, but a strict comparison with false tells them apart.
  const document = readXml(xfdf);
  return document ? getAnnotationNodeFromXfdfNode(document, action)?.tagName === AnnotationNodeName.Stamp : '';
}

export function getAnnotationInfoFromAnnotationNode(element: XmlElement): AnnotationInfo | undefined {
  const annotId = getAttributeFromAnnotionNode(element, 'name');
  const page = getAttributeFromAnnotionNode(element, 'page');
  const pageNumber = Number.parseInt(page, 10);
  // Checks the page as text, so page "0" passes while a missing attribute doesn't. A page of "-1"
  // is rejected.
  if (!annotId || !page || pageNumber < 0) return undefined;
  return { annotId, pageNumber, customDatas: getCustomDatasFromAnnotationNode(element) };
}

export function getAnnotationInfoFromXfdf(xfdf: XfdfCommand): AnnotationInfo | undefined {
  const document = readXml(xfdf);
  const element = document && getFirstAnnotationNodeFromXMLDoc(document);
  return element && getAnnotationInfoFromAnnotationNode(element);
}

/**
 * An element without content has no first child, so it gives undefined just like a missing
 * element.
 */
const imageTextIn = (node: XmlDocument | XmlElement) =>
  firstByName(node, 'imagedata')?.firstChild?.textContent ?? undefined;

export function getStampInfoFromAnnotationNode(element: XmlElement): StampInfo | undefined {
  const info = getAnnotationInfoFromAnnotationNode(element);
  const imageData = imageTextIn(element);
  // Empty image data counts as no image, so the result is undefined even if the name and page are
  // fine.
  return info && imageData ? { ...info, imageData } : undefined;
}

export function getStampImageInfoFromXfdfNode(document: XmlDocument, action: string): StampInfo | undefined {
  // Looks only below the first element of this action, so a stamp under modify isn't found when
  // asking for add.
  const holder = firstByName(document, action);
  const stamp = holder && firstByName(holder, AnnotationNodeName.Stamp);
  return stamp && getStampInfoFromAnnotationNode(stamp);
}

export function setImageDataToAnnotationNode(_document: XmlDocument, element: XmlElement, data: string) {
  // Removes the old images before adding the new one, so a single direct imagedata child remains.
  // Deeper elements aren't touched.
  for (const child of elementChildren(element)) {
    if (child.tagName === 'imagedata') removeNode(child);
  }
  appendElement(element, 'imagedata', data);
}

/** Sets the subject and the custom data to the same type. */
export function makeSureStampTypeAvailable(element: XmlElement) {
  if (element.tagName !== AnnotationNodeName.Stamp) return;
  // Has to be read before the subject is overwritten, because a stamp without flags is recognised
  // by its subject alone.
  const isSignature = isSignatureNode(element);
  // Takes both flags out and keeps the other custom data. Exactly one flag is put back below, so
  // the two can't contradict each other.
  const {
    pdfcoreSignatureStamp: _signature,
    pdfcoreImageStamp: _image,
    ...data
  } = getCustomDatasFromAnnotationNode(element);
  element.setAttribute('subject', isSignature ? 'Signature' : 'Stamp');
  setCustomDatasToAnnotationNode(element, {
    ...data,
    [isSignature ? 'pdfcoreSignatureStamp' : 'pdfcoreImageStamp']: 'YES',
  });
}

/** Returns the commands that contain a stamp, with their index in the list. */
export function xfdfCommandsThatContainStamp(commands: XfdfCommand[]) {
  // The index refers to the list passed in, not to the result: if only the third command has a
  // stamp, its index is 2.
  return commands.flatMap((xfdfCommand, index) => {
    const document = readXml(xfdfCommand);
    return document && firstByName(document, AnnotationNodeName.Stamp) ? [{ index, xfdfCommand }] : [];
  });
}

/**
 * An empty remote id counts as no remote image.
 */
const hasRemoteImage = (element: XmlElement) =>
  Boolean(getCustomDatasFromAnnotationNode(element)[CUSTOM_DATA_STAMP_ANNOTATION.REMOTE_ID]);

/** Returns the image stamps of a whole document, without signatures. */
export function findStampAnnotXfdfsWithoutRemoteImageId(wholeDocument: string): string[] {
  const document = readXml(wholeDocument);
  const root = document && firstByName(document, 'xfdf');
  // Whole documents keep their annotations under annots. A command with add, modify and delete has
  // no such element and gives an empty list.
  const annotations = root && firstByName(root, 'annots');
  if (!annotations) return [];
  return allByName(annotations, AnnotationNodeName.Stamp)
    .filter((stamp) => !isSignatureNode(stamp) && !hasRemoteImage(stamp))
    .map((stamp) => serializeXml(stamp));
}

/** Returns the elements as text, by annotation ID. Includes signatures. */
export function findStampAnnotXfdfsWithoutRemoteImageIdInActionNode(holder: XmlElement | undefined) {
  const found: Record<string, string> = {};
  for (const stamp of holder ? allByName(holder, AnnotationNodeName.Stamp) : []) {
    const info = getStampInfoFromAnnotationNode(stamp);
    // Stamps without a name, a page or an image are skipped. If an id occurs twice, the later
    // stamp replaces the earlier one.
    if (info && !hasRemoteImage(stamp)) found[info.annotId] = serializeXml(stamp);
  }
  return found;
}

export function findStampAnnotXfdfsWithoutRemoteImageIdInXfdfCommand(xfdf: XfdfCommand): Record<string, string> {
  const document = readXml(xfdf);
  if (!document) return {};
  const findUnder = (action: string) =>
    findStampAnnotXfdfsWithoutRemoteImageIdInActionNode(firstByName(document, action));
  // The order matters: a stamp that is both added and modified is returned as it is under modify.
  return { ...findUnder(AnnotationEvent.ADD), ...findUnder(AnnotationEvent.MODIFY) };
}

/**
 * Later commands win in the same way, so the result holds the latest state of each stamp found. An
 * empty list gives an empty object.
 */
export const findStampAnnotXfdfsWithoutRemoteImageIdInXfdfCommands = (
  commands: XfdfCommand[],
): Record<string, string> => Object.assign({}, ...commands.map(findStampAnnotXfdfsWithoutRemoteImageIdInXfdfCommand));

export function removeImageDataAndAppearanceFromAnnotElement(element: XmlElement) {
  for (const name of ['imagedata', 'appearance']) allByName(element, name).forEach(removeNode);
}

export const removeImageDataAndAppearanceFromActionElement = (holder: XmlElement) =>
  elementChildren(holder).forEach(removeImageDataAndAppearanceFromAnnotElement);

export function removeImageDataAndAppearanceFromXMLDocument(document: XmlDocument) {
  // Elements under delete are left alone.
  for (const name of [AnnotationEvent.ADD, AnnotationEvent.MODIFY]) {
    allByName(document, name).forEach(removeImageDataAndAppearanceFromActionElement);
  }
}

export function removeImageDataAndAppearance(xfdf: XfdfCommand) {
  const document = readXml(xfdf);
  // Skip the nodes while serializing. Removing them is slow, because each removal lists all remaining children again.
  return document ? serializeXml(document, ({ nodeName }) => !['imagedata', 'appearance'].includes(nodeName)) : '';
}

export function getBase64FromXfdf(xfdf: XfdfCommand): string | undefined {
  const document = readXml(xfdf);
  return document && imageTextIn(document);
}

/** Returns a command that adds the stamp with an image URL, or undefined if there is no stamp. */
export function replaceBase64DataByUrl(xfdf: XfdfCommand, url: string): string | undefined {
  // Uses parseXml because the document is changed below. The functions here that only read use
  // readXml.
  const document = parseXml(xfdf);
  if (!document) return undefined;
  const stamp = firstByName(document, AnnotationNodeName.Stamp);
  const root = firstByName(document, 'xfdf');
  // A command without a stamp is reported as an error, unlike unreadable XML, which returns
  // undefined without a report.
  if (!stamp || !root) {
    reportToolkitError(new Error('No stamp to give a URL to'));
    return undefined;
  }
  const picture = firstByName(stamp, 'imagedata');
  if (picture) removeNode(picture);
  appendElement(stamp, 'imagedata', url);
  // Detaches the stamp first, so removing the old add elements doesn't take it along. Other
  // annotations in those elements are dropped, and the new add, placed last in the root, holds the
  // stamp alone.
  removeNode(stamp);
  allByName(root, AnnotationEvent.ADD).forEach(removeNode);
  appendElement(root, AnnotationEvent.ADD).appendChild(stamp);
  return serializeXml(document);
}
