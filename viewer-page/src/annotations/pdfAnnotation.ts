import { type PdfAnnotationFlagName, type PdfAnnotationObject, PdfAnnotationReplyType } from '@embedpdf/models';
import { boxFromEngine, boxToEngine } from '../engine/engineSpace';
import type { PageInfo } from '../engine/protocol';
import { ownValue } from '../ownValue';
import type { Box } from '../view/pageSpace';
import type { Annotation } from './AnnotationStore';
import { annotationKinds, kindOf, kindOfSubtype, labelOf } from './annotationKinds';
import { boxOf, readNumbers, writeBox } from './geometry';
import { readPdfDate, writePdfDate } from './pdfDate';
import {
  childNamed,
  flagsOf,
  makeElement,
  readCommand,
  textOf,
  withAttributes,
  withChild,
  writeAnnotations,
  type XfdfElement,
} from './XfdfElement';

/** The complete annotation, stored in a private entry. The standard entries can't express all of its properties. */
interface OwnData {
  tavix?: { mark: string; box: string; date: string; version?: number };
}

/** Files of earlier versions don't state one. They contain texts as PDFium laid them out, without some of the words. */
const version = 2;

/** True if this viewer has written the annotation. It can render the same appearance again. */
export const isOwn = ({ custom }: PdfAnnotationObject) => Boolean((custom as OwnData | undefined)?.tavix);

/**
 * Returns undefined if another program has since changed the annotation. Only its standard entries are up to date then.
 */
function ownForm(annotation: PdfAnnotationObject, box: Box): XfdfElement | undefined {
  const own = (annotation.custom as OwnData | undefined)?.tavix;
  if (!own || own.date !== (annotation.modified ? writePdfDate(annotation.modified) : '')) return undefined;
  const written = readNumbers(own.box);
  if (!box.every((side, index) => Math.abs(side - written[index]) < 0.5)) return undefined;
  return readCommand(own.mark)?.annotations[0];
}

/** True for texts of earlier versions. Words may be missing in their appearance. */
export function hasOutdatedAppearance(annotation: PdfAnnotationObject, page: PageInfo): boolean {
  if ((annotation.custom as OwnData | undefined)?.tavix?.version) return false;
  return ownForm(annotation, boxFromEngine(page, annotation.rect))?.name === 'freetext';
}

/** Returns undefined for links, form fields and everything else that the viewer doesn't show as an annotation. */
export function fromPdfAnnotation(
  name: string,
  annotation: PdfAnnotationObject,
  page: PageInfo,
): XfdfElement | undefined {
  const box = boxFromEngine(page, annotation.rect);
  const own = ownForm(annotation, box);
  if (own) return withAttributes(own, { name });
  const [elementName, kind] = kindOfSubtype(annotation.type) ?? [];
  if (!elementName || !kind?.fromPdf) return undefined;
  const attributes: Record<string, string> = { name, rect: writeBox(box) };
  if (annotation.author) attributes.title = annotation.author;
  if (annotation.flags?.length) attributes.flags = annotation.flags.join(',').toLowerCase();
  if (annotation.modified) attributes.date = writePdfDate(annotation.modified);
  if (annotation.created) attributes.creationdate = writePdfDate(annotation.created);
  // Annotations of a group refer to a parent, too, but aren't replies.
  const isAnswer = annotation.replyType !== PdfAnnotationReplyType.Group;
  if (annotation.inReplyToId && isAnswer) attributes.inreplyto = annotation.inReplyToId;
  // XML parsers normalize line breaks. Without this, the text would differ from what other users receive.
  const text = annotation.contents?.replace(/\r\n?/g, '\n');
  const contents = text ? [makeElement('contents', {}, text)] : [];
  const element = kind.fromPdf({ name: elementName, attributes, children: contents }, annotation, page);
  return withAttributes(element, { subject: annotation.subject || labelOf(element) });
}

const flagNames: Record<string, PdfAnnotationFlagName> = {
  invisible: 'invisible',
  hidden: 'hidden',
  print: 'print',
  nozoom: 'noZoom',
  norotate: 'noRotate',
  noview: 'noView',
  readonly: 'readOnly',
  locked: 'locked',
  togglenoview: 'toggleNoView',
  lockedcontents: 'lockedContents',
};

const flagsToPdf = (element: XfdfElement) => [...flagsOf(element)].flatMap((flag) => ownValue(flagNames, flag) ?? []);

/**
 * Returns the annotation for PDF files. Kinds that PDF lacks are replaced by similar ones, and what PDFium can't write
 * by an image.
 */
export function toPdfAnnotation(
  element: XfdfElement,
  page: PageInfo,
  pageIndex: number,
  hasPicture = false,
): PdfAnnotationObject {
  const { attributes } = element;
  const modified = readPdfDate(attributes.date);
  const date = modified ? writePdfDate(modified) : '';
  const box = kindOf(element)?.pdfFrame?.(element) ?? boxOf(element);
  const withoutPicture = withChild(element, 'imagedata', undefined);
  const tavix = { mark: writeAnnotations('add', [withoutPicture]), box: writeBox(box), date, version };
  // Kinds that the viewer doesn't know are written as notes.
  const kind = hasPicture ? annotationKinds.stamp : (kindOf(element) ?? annotationKinds.text);
  return {
    id: attributes.name,
    pageIndex,
    rect: boxToEngine(page, box),
    author: attributes.title,
    subject: attributes.subject,
    contents: textOf(childNamed(element, 'contents')),
    modified,
    created: readPdfDate(attributes.creationdate),
    flags: ['print' as const, ...flagsToPdf(element)],
    inReplyToId: attributes.inreplyto,
    custom: { tavix } satisfies OwnData,
    ...kind?.toPdf(element, page),
  } as PdfAnnotationObject;
}

/** Returns the full text of the file if the user hasn't changed it. The text in `element` may be truncated. */
export function contentsForFile({ element, inFile, contentsInFile }: Annotation): string {
  const [words, before] = [element, inFile].map((form) => form && textOf(childNamed(form, 'contents')));
  return (words === before && contentsInFile) || words || '';
}

/**
 * For annotations of other programs. Contains only what can change without a new appearance; the rest stays as in the
 * file.
 */
export const movedInFile = (annotation: Annotation, page: PageInfo, pageIndex: number) =>
  ({
    id: annotation.name,
    pageIndex,
    rect: boxToEngine(page, boxOf(annotation.element)),
    contents: contentsForFile(annotation),
    flags: flagsToPdf(annotation.element),
    modified: readPdfDate(annotation.element.attributes.date),
    state: annotation.element.name === 'text' ? (annotation.element.attributes.state ?? '') : undefined,
  }) as PdfAnnotationObject;
