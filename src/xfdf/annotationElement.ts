import { serviceClock } from '@/platform/basics/serviceClock';
import type { AnnotationCustomData } from './annotationDetail';
import { isPossibleDate } from './possibleDate';
import { reportToolkitError } from './xfdfToolkitSetup';
import { AnnotationNodeName } from './xfdfVocabulary';
import { allByName, appendElement, firstByName, type XmlDocument, type XmlElement } from './xmlDocument';

/** Functions that read an annotation element. Without an element, they return an empty value. */

/** If a command contains several elements, the one with the lowest rank is read. "text" comes before all others. */
const ranks = new Map<string, number>(Object.values(AnnotationNodeName).map((name, index) => [name, index]));
ranks.set(AnnotationNodeName.Comment, -1);
const rankOf = (element?: XmlElement) => ranks.get(element?.tagName ?? '') ?? Number.POSITIVE_INFINITY;

/** Returns the element with the lowest rank, at any depth. */
export function getAnnotationNode(node: XmlDocument | XmlElement | undefined): XmlElement | undefined {
  let found: XmlElement | undefined;
  // Searches only once, because almost every other function calls this one.
  for (const element of node ? allByName(node, '*') : []) if (rankOf(element) < rankOf(found)) found = element;
  return found;
}

export const getAttributeFromAnnotionNode = (element: XmlElement | undefined, name: string) =>
  element?.getAttribute(name) ?? '';

export const isReplyAnnotNode = (element: XmlElement | undefined) => element?.hasAttribute('inreplyto') ?? false;

export const isCommentAnnotationElement = (element: XmlElement | undefined) =>
  ['Comment', 'Sticky Note'].includes(getAttributeFromAnnotionNode(element, 'subject'));

export function getAnnotationTypeFromAnnotNode(element: XmlElement | undefined): string | undefined {
  const subject = getAttributeFromAnnotionNode(element, 'subject');
  return subject === 'Stamp' || subject === 'Signature' ? subject.toLowerCase() : element?.tagName;
}

export const checkIsHiddenCommentAnnotEle = (element: XmlElement | undefined) =>
  getAttributeFromAnnotionNode(element, 'flags').toLowerCase().includes('hidden');

export function addFlagHiddenInAnnotElement(element: XmlElement | undefined) {
  if (!element || checkIsHiddenCommentAnnotEle(element)) return;
  element.setAttribute('flags', `hidden,${getAttributeFromAnnotionNode(element, 'flags')}`);
}

export function removeFlagsHiddenInAnnotElement(element: XmlElement | undefined) {
  const flags = getAttributeFromAnnotionNode(element, 'flags');
  if (flags.includes('hidden,')) element?.setAttribute('flags', flags.replace('hidden,', ''));
}

/** Returns the stored text, or an empty string. */
const customDataText = (element: XmlElement) =>
  getAttributeFromAnnotionNode(firstByName(element, 'trn-custom-data'), 'bytes');

const textFields = new Set([
  'styledComment',
  'trn-annot-preview',
  'pdfcoreSignatureStamp',
  'pdfcoreImageStamp',
  'remoteId',
]);

/** The path of an image on the device that added the stamp. It says nothing about the files of this device. */
const LOCAL_PATH = 'stampImageLocalPath';

/** Other programs may have written anything, so text fields with other types of values are ignored. */
function parseCustomData(text: string): AnnotationCustomData {
  const data: unknown = JSON.parse(text);
  if (!data || typeof data !== 'object' || Array.isArray(data)) return {};
  return Object.fromEntries(
    Object.entries(data).filter(
      ([name, value]) => name !== LOCAL_PATH && (typeof value === 'string' || !textFields.has(name)),
    ),
  );
}

export function getCustomDatasFromAnnotationNode(element: XmlElement | undefined): AnnotationCustomData {
  if (!element || !firstByName(element, 'trn-custom-data')) return {};
  try {
    return parseCustomData(customDataText(element));
  } catch (error) {
    reportToolkitError(error);
    return {};
  }
}

export function setCustomDatasToAnnotationNode(element: XmlElement, data: AnnotationCustomData) {
  const holder = firstByName(element, 'trn-custom-data') ?? appendElement(element, 'trn-custom-data');
  holder.setAttribute('bytes', JSON.stringify(data));
}

/** Returns the comment's text, with its formatting if there is any. */
export function getCommentContentFromAnnotNode(element: XmlElement | undefined): string | undefined {
  if (!element) return '';
  const stored = customDataText(element);
  if (stored) {
    try {
      const { styledComment, 'trn-annot-preview': preview } = parseCustomData(stored);
      const written = styledComment ?? preview;
      if (written !== undefined) return written;
    } catch (error) {
      reportToolkitError(error);
      return undefined;
    }
  }
  return firstByName(element, 'contents')?.textContent ?? '';
}

/** In UTC: YYYYMMDDHHmmss. */
export const generateDate = (date = new Date(serviceClock.now())) => date.toISOString().replace(/\D/g, '').slice(0, 14);

/** Date format of XFDF attributes. */
export const pdfDate = (date?: Date) => `D:${generateDate(date)}Z`;

/**
 * Returns the date of a change. It is later than that of the version before, even within the same second or with a slow
 * clock, because the later of two changes wins on every client.
 */
export const changeDateAfter = (before: Date | undefined, now = serviceClock.now()) =>
  pdfDate(new Date(Math.max((before?.getTime() || 0) + 1000, now)));

/**
 * Returns the date of a change that readers don't notice as one, such as moving a comment. Not the current time: the
 * panels show this date as the time of the comment.
 */
export const minorChangeDateAfter = (before: Date | undefined) =>
  changeDateAfter(before, before?.getTime() ? 0 : undefined);

export function setChangeDate(element: XmlElement, isNow = true) {
  const before = getDateFromAnnotNode(element);
  element.setAttribute('date', isNow ? changeDateAfter(before) : minorChangeDateAfter(before));
}

/** Returns an invalid date if there are fewer than 14 digits, or if it can't be true. */
export function readXfdfDate(value: string): Date | undefined {
  const digits = /^[^:]*:(\d+)/.exec(value)?.[1];
  if (!digits) return undefined;
  const parts = /^(\d{4})(\d{2})(\d{2})(\d{2})(\d{2})(\d{2})/.exec(digits);
  if (!parts) return new Date(Number.NaN);
  const [, year, month, day, hour, minute, second] = parts;
  const offset = value.includes('Z') ? undefined : /([+-]\d{2})'(\d{2})/.exec(value);
  const zone = offset ? `${offset[1]}:${offset[2]}` : 'Z';
  const date = new Date(`${year}-${month}-${day}T${hour}:${minute}:${second}${zone}`);
  return isPossibleDate(date) ? date : new Date(Number.NaN);
}

export const getDateFromAnnotNode = (element: XmlElement | undefined, name = 'date') =>
  readXfdfDate(getAttributeFromAnnotionNode(element, name));

/** Returns the text colour of the first free text annotation that has one. */
export function extractColor(_xfdf: string, document: XmlDocument): string | undefined {
  for (const element of allByName(document, AnnotationNodeName.Freetext)) {
    const style = firstByName(element, 'defaultstyle')?.textContent ?? '';
    const color = getAttributeFromAnnotionNode(element, 'TextColor') || /color:(#[0-9a-f]{6});/i.exec(style)?.[1];
    if (color) return color;
  }
  return undefined;
}
