import type { PdfAnnotationObject, PdfBookmarkObject, PdfDocumentObject, PdfLinkTarget } from '@embedpdf/models';
import { PdfActionType, PdfAnnotationSubtype, PdfZoomMode } from '@embedpdf/models';
import { applyToBox, type Box, inflate, inverse, type Matrix, overlaps } from '../../view/pageSpace';
import { boxFromEngine } from '../engineSpace';
import type { Destination, OutlineItem, PageLink, PageText, SearchHit } from '../protocol';
import { pageInfoOf } from './openFile';
import {
  forEachAnnotation,
  heap,
  type Pdfium,
  readEntry,
  readFilled,
  readFloats,
  toPromise,
  withMemory,
  withPage,
} from './pdfium';
import { matrixOf, multiplyMatrices } from './vectorPaths';

const isGap = (character: number) => character === 13 || character === 10 || character === 0 || character === 0xfffe;

/** Fonts can claim characters beyond Unicode, which no string can contain. */
function readCharacter({ raw }: Pdfium, text: number, index: number): number {
  const character = raw.FPDFText_GetUnicode(text, index);
  return character > 0x10ffff ? 0xfffd : character;
}

const isBeside = (a: Box, b: Box) => overlaps(inflate(a, a[3] - a[1]), b);

/**
 * If a file defines replacement text (`ActualText`), for example for a ligature, PDFium ignores the matrix of the
 * surrounding form XObject: the box is in the form's coordinates, with the top and bottom of the whole text object.
 * Returns the missing matrix, or undefined if the box is correct.
 */
function findFormMatrix(pdfium: Pdfium, text: number, index: number, [, bottom, , top]: Box) {
  const { raw } = pdfium;
  const object = raw.FPDFText_GetTextObject(text, index);
  const within = readFilled(pdfium, 4, (pointer) =>
    raw.FPDFPageObj_GetBounds(object, pointer, pointer + 4, pointer + 8, pointer + 12),
  );
  const isWithin = within.length > 0 && Math.abs(within[1] - bottom) < 0.01 && Math.abs(within[3] - top) < 0.01;
  if (!isWithin) return undefined;
  const onPage = readFilled(pdfium, 6, (pointer) => raw.FPDFText_GetMatrix(text, index, pointer)) as Matrix;
  const way = multiplyMatrices(onPage, inverse(matrixOf(pdfium, object)));
  // There is no inverse for text that is scaled to zero width, as some programs do to hide it.
  return way.every(Number.isFinite) ? way : undefined;
}

/** Takes PDFium's text page. */
export function readTextPage(pdfium: Pdfium, text: number): PageText {
  const { raw } = pdfium;
  const count = Math.max(0, raw.FPDFText_CountChars(text));
  const characters = new Uint32Array(count);
  const boxes = new Float32Array(count * 4);
  let last: Box = [0, 0, 0, 0];
  let formMatrix: Matrix | undefined;
  withMemory(pdfium, 16, (pointer) => {
    for (let index = 0; index < count; index++) {
      characters[index] = readCharacter(pdfium, text, index);
      if (!raw.FPDFText_GetLooseCharBox(text, index, pointer)) continue;
      const [left, top, right, bottom] = readFloats(pdfium, pointer, 4);
      const box: Box = [left, bottom, right, top];
      if (!isBeside(last, box)) formMatrix = findFormMatrix(pdfium, text, index, box);
      last = box;
      boxes.set(formMatrix ? applyToBox(formMatrix, box) : box, index * 4);
    }
  });
  return { characters, boxes };
}

export const readPageText = (pdfium: Pdfium, file: PdfDocumentObject, pageIndex: number): PageText =>
  withPage(pdfium, file, pageIndex, (page) => readTextPage(pdfium, page.getTextPage()));

/** Much faster than `readPageText`, because it reads no positions. */
export const readPlainText = (pdfium: Pdfium, file: PdfDocumentObject, pageIndex: number): string =>
  withPage(pdfium, file, pageIndex, (page) => {
    const { raw } = pdfium;
    const text = page.getTextPage();
    const count = Math.max(0, raw.FPDFText_CountChars(text));
    return withMemory(pdfium, (count + 1) * 2, (pointer) => {
      raw.FPDFText_GetText(text, 0, count, pointer);
      return new TextDecoder('utf-16le').decode(heap(pdfium).slice(pointer, pointer + count * 2));
    });
  });

/** The search ignores case, accents and line breaks. */
function foldCharacter(character: number): string {
  if (isGap(character) || character === 9 || character === 0xa0) return ' ';
  return String.fromCodePoint(character).normalize('NFKD').replace(/\p{M}/gu, '').toLowerCase().replaceAll('đ', 'd');
}

export function foldText(text: string): string {
  return Array.from(text, (character) => foldCharacter(character.codePointAt(0) ?? 0))
    .join('')
    .replace(/\s+/g, ' ');
}

export function searchPage(pdfium: Pdfium, file: PdfDocumentObject, pageIndex: number, folded: string): SearchHit[] {
  const { raw } = pdfium;
  return withPage(pdfium, file, pageIndex, (page) => {
    const text = page.getTextPage();
    const count = Math.max(0, raw.FPDFText_CountChars(text));
    let line = '';
    const origins: number[] = [];
    for (let index = 0; index < count; index++) {
      const piece = foldCharacter(readCharacter(pdfium, text, index));
      if (piece === ' ' && line.endsWith(' ')) continue;
      line += piece;
      for (let part = 0; part < piece.length; part++) origins.push(index);
    }
    const hits: SearchHit[] = [];
    for (let at = line.indexOf(folded); at >= 0; at = line.indexOf(folded, at + folded.length)) {
      const first = origins[at];
      const last = origins[at + folded.length - 1];
      hits.push({ pageIndex, boxes: boxesOfRange(pdfium, text, first, last - first + 1) });
    }
    return hits;
  });
}

function boxesOfRange(pdfium: Pdfium, text: number, start: number, count: number): Box[] {
  const { raw } = pdfium;
  const lines = raw.FPDFText_CountRects(text, start, count);
  return withMemory(pdfium, 32, (pointer) =>
    Array.from({ length: lines }, (_, index): Box => {
      raw.FPDFText_GetRect(text, index, pointer, pointer + 8, pointer + 16, pointer + 24);
      const [left, top, right, bottom] = [0, 8, 16, 24].map((at) => raw.pdfium.getValue(pointer + at, 'double'));
      return [left, bottom, right, top];
    }),
  );
}

export async function readOutline({ native }: Pdfium, file: PdfDocumentObject): Promise<OutlineItem[]> {
  const { bookmarks } = await toPromise(native.getBookmarks(file));
  const convert = ({ title, target, children }: PdfBookmarkObject): OutlineItem => ({
    title,
    destination: destinationOf(target),
    children: (children ?? []).map(convert),
  });
  return bookmarks.map(convert);
}

function destinationOf(target: PdfLinkTarget | undefined): Destination | undefined {
  const action = target?.type === 'action' && target.action.type === PdfActionType.Goto ? target.action : undefined;
  const destination = target?.type === 'destination' ? target.destination : action?.destination;
  if (!destination) return undefined;
  const { pageIndex, zoom, view } = destination;
  const [left, top] = cornerShown(zoom.mode, view);
  // PDFium returns 0 for a coordinate that the file leaves out.
  return { pageIndex, point: top ? { x: left, y: top } : undefined };
}

/** Returns the left and top of the area that a destination shows. Its parameters depend on its kind. */
function cornerShown(mode: PdfZoomMode, view: number[]): [left: number, top: number] {
  if (mode === PdfZoomMode.XYZ) return [view[0], view[1]];
  if (mode === PdfZoomMode.FitRectangle) return [view[0], view[3]];
  const isHorizontal = mode === PdfZoomMode.FitHorizontal || mode === PdfZoomMode.FitBoundingBoxHorizontal;
  return [0, isHorizontal ? view[0] : 0];
}

/** PDFium's number for links to other files. */
const remoteGoToAction = 2;

export async function readLinks(pdfium: Pdfium, file: PdfDocumentObject, pageIndex: number): Promise<PageLink[]> {
  const { native, raw } = pdfium;
  const page = file.pages[pageIndex];
  const annotations = (await toPromise(native.getPageAnnotations(file, page))) as PdfAnnotationObject[];
  /** Links to other files. PDFium resolves their destinations in this file, and may find one of the same name. */
  const remoteLinks = new Set<string>();
  forEachAnnotation(pdfium, file, pageIndex, (annotation) => {
    const action = raw.FPDFLink_GetAction(raw.FPDFAnnot_GetLink(annotation));
    if (raw.FPDFAction_GetType(action) === remoteGoToAction) remoteLinks.add(readEntry(pdfium, annotation, 'NM'));
  });
  return annotations.flatMap((annotation) => {
    if (annotation.type !== PdfAnnotationSubtype.LINK || remoteLinks.has(annotation.id)) return [];
    const { target, rect } = annotation;
    const box = boxFromEngine(pageInfoOf(page), rect);
    const url = target?.type === 'action' && target.action.type === PdfActionType.URI ? target.action.uri : undefined;
    const destination = destinationOf(target);
    return url || destination ? [{ box, url, destination }] : [];
  });
}
