import type { PdfDocumentObject } from '@embedpdf/models';
import { type Box, contains } from '../../view/pageSpace';
import { documentPointer, type Pdfium, readWideText, withMemory, withWideText } from './pdfium';
import { readPageText } from './text';

const longestName = 256;

/** What stands under the boxes, line by line. */
export function wordsUnder(pdfium: Pdfium, file: PdfDocumentObject, pageIndex: number, boxes: Box[]): string[] {
  const { characters, boxes: places } = readPageText(pdfium, file, pageIndex);
  let words = '';
  characters.forEach((character, index) => {
    const [left, bottom, right, top] = places.subarray(index * 4, index * 4 + 4);
    const middle = { x: (left + right) / 2, y: (bottom + top) / 2 };
    if (character === 13 || character === 10) words += '\n';
    // Where the engine adds a blank between words, it has no place of its own.
    else if (character === 32 || boxes.some((box) => contains(box, middle))) words += String.fromCodePoint(character);
    else words += '\n';
  });
  return words.split(/\n+/).flatMap((line) => line.trim() || []);
}

/** Shorter words stand everywhere by chance. */
const fewestLetters = 4;
const signsAround = /^[^\p{L}\p{N}]+|[^\p{L}\p{N}]+$/gu;
export const isTelling = (line: string) => line.replace(/[^\p{L}\p{N}]/gu, '').length >= fewestLetters;

function everyPlaceOf(lines: string[]): RegExp {
  const written = lines
    .flatMap((line) => (isTelling(line) ? line.replace(signsAround, '') : line.trim()) || [])
    .sort((a, b) => b.length - a.length)
    .map((line) => line.replace(/[\\^$.*+?()[\]{}|/]/g, '\\$&'));
  // Names and addresses join words with other signs than blanks.
  const anyOf = written.join('|').replace(/\s+/g, '[\\s_.+-]+') || '(?!)';
  return new RegExp(`(?<![\\p{L}\\p{N}])(?:${anyOf})(?![\\p{L}\\p{N}])`, 'giu');
}

const blackOut = (text: string) => text.replace(/\S/gu, '█');

/** Gives texts with black in place of the words. */
export function wordsRemover(words: string[]): (text: string) => string {
  const places = everyPlaceOf(words);
  return (text) => text.replace(places, blackOut);
}

/** The title without the words. One that stands in them as a whole goes whole. */
function titleWithout(words: string[], title: string): string {
  const itself = everyPlaceOf([title]);
  return words.some((line) => line.search(itself) >= 0) ? blackOut(title) : wordsRemover(words)(title);
}

/** The outline repeats the headings of the pages that it leads to. */
export function blackOutOutline(pdfium: Pdfium, file: PdfDocumentObject, pageIndex: number, words: string[]) {
  const { raw } = pdfium;
  const document = documentPointer(pdfium, file);
  const seen = new Set<number>();
  const waiting = [raw.FPDFBookmark_GetFirstChild(document, 0)];
  for (let entry = waiting.pop(); entry !== undefined; entry = waiting.pop()) {
    // Broken files have entries that follow themselves.
    if (!entry || seen.has(entry)) continue;
    seen.add(entry);
    waiting.push(raw.FPDFBookmark_GetNextSibling(document, entry), raw.FPDFBookmark_GetFirstChild(document, entry));
    const action = raw.FPDFBookmark_GetAction(entry);
    const target = raw.FPDFBookmark_GetDest(document, entry) || (action && raw.FPDFAction_GetDest(document, action));
    if (!target || raw.FPDFDest_GetDestPageIndex(document, target) !== pageIndex) continue;
    const title = readWideText(pdfium, (pointer, size) => raw.FPDFBookmark_GetTitle(entry, pointer, size));
    const rest = titleWithout(words, title);
    if (rest !== title) withWideText(pdfium, rest, (text) => raw.EPDFBookmark_SetTitle(entry, text));
  }
}

/** What the file says of itself, which other programs show as its title and the like. */
export function blackOutFacts(pdfium: Pdfium, file: PdfDocumentObject, words: string[]) {
  const { raw } = pdfium;
  const document = documentPointer(pdfium, file);
  const withoutWords = wordsRemover(words);
  for (let index = 0; index < raw.EPDF_GetMetaKeyCount(document, false); index++) {
    const name = withMemory(pdfium, longestName, (pointer) => {
      raw.EPDF_GetMetaKeyName(document, index, false, pointer, longestName);
      return raw.pdfium.UTF8ToString(pointer);
    });
    const fact = readWideText(pdfium, (pointer, size) => raw.FPDF_GetMetaText(document, name, pointer, size));
    const rest = withoutWords(fact);
    if (rest !== fact) withWideText(pdfium, rest, (text) => raw.EPDF_SetMetaText(document, name, text));
  }
}
