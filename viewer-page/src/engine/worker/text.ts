import type { PdfAnnotationObject, PdfBookmarkObject, PdfDocumentObject, PdfLinkTarget } from '@embedpdf/models';
import { PdfActionType, PdfAnnotationSubtype, PdfZoomMode } from '@embedpdf/models';
import { inReadingDirection } from '../../text/readingText';
import { linesBetween } from '../../text/textRuns';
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

const softHyphen = 0xad;

function readCharacter({ raw }: Pdfium, text: number, index: number): number {
  // WebAssembly returns the unsigned number as a signed one.
  const character = raw.FPDFText_GetUnicode(text, index) >>> 0;
  // PDFium returns 2 for a hyphen that divides a word at the end of a line.
  if (character === 2) return softHyphen;
  // Fonts can claim characters beyond Unicode, which no string can contain.
  return character > 0x10ffff ? 0xfffd : character;
}

const lam = 0x644;
/** The letter alef, also with madda, hamza or wasla. */
const alefs = [0x627, 0x622, 0x623, 0x625, 0x671];

function readCharacters(pdfium: Pdfium, text: number, first: number, count: number): Uint32Array {
  const characters = Uint32Array.from({ length: count }, (_, offset) => readCharacter(pdfium, text, first + offset));
  // PDFium reverses the letters of Arabic lines, and with them those of the ligature lam-alef, which is one glyph.
  for (let index = characters.indexOf(lam, 1); index > 0; index = characters.indexOf(lam, index + 1)) {
    const before = characters[index - 1];
    if (alefs.includes(before) && isWholeGlyph(pdfium, text, first + index - 1, first + index)) {
      characters.set([lam, before], index - 1);
    }
  }
  return characters;
}

/** True if the characters from `first` to `last` are all that one glyph stands for. */
function isWholeGlyph(pdfium: Pdfium, text: number, first: number, last: number) {
  const boxAt = (index: number) =>
    readFilled(pdfium, 4, (pointer) => pdfium.raw.FPDFText_GetLooseCharBox(text, index, pointer)).join();
  const box = boxAt(first);
  return boxAt(last) === box && boxAt(first - 1) !== box && boxAt(last + 1) !== box;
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
export function readTextPage(
  pdfium: Pdfium,
  text: number,
  first = 0,
  count = Math.max(0, pdfium.raw.FPDFText_CountChars(text)),
): PageText {
  const boxes = new Float32Array(count * 4);
  let last: Box = [0, 0, 0, 0];
  let formMatrix: Matrix | undefined;
  withMemory(pdfium, 16, (pointer) => {
    for (let offset = 0; offset < count; offset++) {
      if (!pdfium.raw.FPDFText_GetLooseCharBox(text, first + offset, pointer)) continue;
      const [left, top, right, bottom] = readFloats(pdfium, pointer, 4);
      const box: Box = [left, bottom, right, top];
      if (!isBeside(last, box)) formMatrix = findFormMatrix(pdfium, text, first + offset, box);
      last = box;
      boxes.set(formMatrix ? applyToBox(formMatrix, box) : box, offset * 4);
    }
  });
  return { characters: readCharacters(pdfium, text, first, count), boxes };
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

const isGap = (character: number) => character === 13 || character === 10 || character === 0;

/** The search ignores case, accents, hyphens, line breaks and the shape of quotation marks. */
function foldCharacter(character: number): string {
  if (isGap(character) || character === 9 || character === 0xa0) return ' ';
  return String.fromCodePoint(character)
    .normalize('NFKD')
    .replace(/[\p{M}\p{Pd}\p{Cf}]/gu, '')
    .replace(/[‘’]/g, "'")
    .replace(/[“”]/g, '"')
    .toLowerCase()
    .replaceAll('đ', 'd');
}

export function foldText(text: string): string {
  return Array.from(text, (character) => foldCharacter(character.codePointAt(0) ?? 0))
    .join('')
    .replace(/\s+/g, ' ');
}

export function searchPage(pdfium: Pdfium, file: PdfDocumentObject, pageIndex: number, folded: string): SearchHit[] {
  return withPage(pdfium, file, pageIndex, (page) => {
    const text = page.getTextPage();
    const count = Math.max(0, pdfium.raw.FPDFText_CountChars(text));
    let line = '';
    const origins: number[] = [];
    readCharacters(pdfium, text, 0, count).forEach((character, index) => {
      const piece = foldCharacter(character);
      if (piece === ' ' && line.endsWith(' ')) return;
      line += piece;
      for (let part = 0; part < piece.length; part++) origins.push(index);
    });
    const hits: SearchHit[] = [];
    for (let at = line.indexOf(folded); at >= 0; at = line.indexOf(folded, at + folded.length)) {
      const first = origins[at];
      const length = origins[at + folded.length - 1] - first + 1;
      const found = inReadingDirection(readTextPage(pdfium, text, first, length));
      const boxes = linesBetween(found, 0, length - 1);
      // Characters without a width still have a position to scroll to.
      hits.push({ pageIndex, boxes: boxes.length > 0 ? boxes : [Array.from(found.boxes.subarray(0, 4)) as Box] });
    }
    return hits;
  });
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
  // The index is -1 if the page has been deleted.
  if (!destination || destination.pageIndex < 0) return undefined;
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
