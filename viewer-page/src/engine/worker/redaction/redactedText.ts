import type { PdfDocumentObject } from '@embedpdf/models';
import type { Box } from '../../../view/pageSpace';
import { PhraseMatcher } from '../PhraseMatcher';
import { documentPointer, type Pdfium, readWideText, withMemory, withPage, withWideText } from '../pdfium';
import { readPageText } from '../text';
import { findMarked } from './pageContent/markedText';

const maxNameLength = 256;

/** Returns the text under the boxes by line. */
export function textUnder(pdfium: Pdfium, file: PdfDocumentObject, pageIndex: number, boxes: Box[]): string[] {
  const text = readPageText(pdfium, file, pageIndex);
  const marked = withPage(pdfium, file, pageIndex, (page) => findMarked(pdfium, page.getTextPage(), text, boxes));
  let words = '';
  text.characters.forEach((character, index) => {
    // Spaces that PDFium adds between words have no position.
    const isPart = character === 32 || marked.has(index);
    words += isPart ? String.fromCodePoint(character) : '\n';
  });
  return words.split(/\n+/).flatMap((line) => line.trim() || []);
}

/** If the lines contain the whole title, all of it is redacted. */
function redactTitle(lines: string[], title: string): string {
  const itself = new PhraseMatcher([title]);
  return (lines.some(itself.matches) ? itself : new PhraseMatcher(lines)).redactText(title);
}

/**
 * Outline entries repeat the headings of the pages that they lead to. `pages` contains the redacted text by page index.
 */
export function redactOutline(
  pdfium: Pdfium,
  file: PdfDocumentObject,
  pages: ReadonlyMap<number, { words: string[] }>,
) {
  const { raw } = pdfium;
  const document = documentPointer(pdfium, file);
  const allWords = [...pages.values()].flatMap(({ words }) => words);
  const seen = new Set<number>();
  const waiting = [raw.FPDFBookmark_GetFirstChild(document, 0)];
  for (let entry = waiting.pop(); entry !== undefined; entry = waiting.pop()) {
    // In damaged files, entries can refer to themselves.
    if (!entry || seen.has(entry)) continue;
    seen.add(entry);
    waiting.push(raw.FPDFBookmark_GetNextSibling(document, entry), raw.FPDFBookmark_GetFirstChild(document, entry));
    const action = raw.FPDFBookmark_GetAction(entry);
    const target = raw.FPDFBookmark_GetDest(document, entry) || (action && raw.FPDFAction_GetDest(document, action));
    const pageIndex = target ? raw.FPDFDest_GetDestPageIndex(document, target) : -1;
    // Some entries refer to a structure element, which PDFium can't resolve. They may lead to any page.
    const words = pageIndex < 0 ? allWords : pages.get(pageIndex)?.words;
    if (!words) continue;
    const title = readWideText(pdfium, (pointer, size) => raw.FPDFBookmark_GetTitle(entry, pointer, size));
    const rest = redactTitle(words, title);
    if (rest !== title) withWideText(pdfium, rest, (text) => raw.EPDFBookmark_SetTitle(entry, text));
  }
}

/** Redacts the document properties, such as title and author. */
export function redactDocumentInfo(pdfium: Pdfium, file: PdfDocumentObject, words: PhraseMatcher) {
  const { raw } = pdfium;
  const document = documentPointer(pdfium, file);
  for (let index = 0; index < raw.EPDF_GetMetaKeyCount(document, false); index++) {
    const name = withMemory(pdfium, maxNameLength, (pointer) => {
      raw.EPDF_GetMetaKeyName(document, index, false, pointer, maxNameLength);
      return raw.pdfium.UTF8ToString(pointer);
    });
    const value = readWideText(pdfium, (pointer, size) => raw.FPDF_GetMetaText(document, name, pointer, size));
    const rest = words.redactText(value);
    if (rest !== value) withWideText(pdfium, rest, (text) => raw.EPDF_SetMetaText(document, name, text));
  }
}
