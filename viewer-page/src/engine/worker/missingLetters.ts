import type { PdfDocumentObject } from '@embedpdf/models';
import { canEngineWrite } from '../../annotations/textLayout';
import { apply, type Matrix, seenFromPage } from '../../view/pageSpace';
import type { Drawing, DrawRequest } from '../protocol';
import { pageFacts } from './openFile';
import { type HeldPage, type Pdfium, readFloats, withMemory } from './pdfium';

/** A letter where it stands on the page, for the device to draw. */
interface Letter {
  text: string;
  matrix: Matrix;
  fontSize: number;
  color: string;
}

const textObject = 1;
const invisible = 3;

/** Letters, and the signs that stand between Chinese and Japanese ones. The engine has Greek among its symbols. */
const isMissing = (text: string) =>
  !canEngineWrite(text) && /[\p{L}\u3001-\u303f\uff00-\uffef]/u.test(text) && !/\p{Script=Greek}/u.test(text);

/** Quick for the many pages that bring their fonts along. */
function needsFonts({ raw }: Pdfium, pagePtr: number): boolean {
  const embedded = new Map<number, boolean>();
  for (let index = raw.FPDFPage_CountObjects(pagePtr) - 1; index >= 0; index--) {
    const object = raw.FPDFPage_GetObject(pagePtr, index);
    if (raw.FPDFPageObj_GetType(object) !== textObject) continue;
    const font = raw.FPDFTextObj_GetFont(object);
    if (!embedded.has(font)) embedded.set(font, raw.FPDFFont_GetIsEmbedded(font) === 1);
    if (!embedded.get(font)) return true;
  }
  return false;
}

/** Letters that the engine leaves out, because neither the file nor the engine has a font for them. */
export function findMissingLetters(pdfium: Pdfium, page: HeldPage): Letter[] {
  const { raw } = pdfium;
  if (!needsFonts(pdfium, page.pagePtr)) return [];
  const textPage = page.getTextPage();
  const letters: Letter[] = [];
  withMemory(pdfium, 40, (pointer) => {
    const read = (offset: number, type: 'double' | 'i32') => raw.pdfium.getValue(pointer + offset, type);
    for (let index = raw.FPDFText_CountChars(textPage) - 1; index >= 0; index--) {
      const code = raw.FPDFText_GetUnicode(textPage, index);
      if (code < 0x100) continue;
      const text = String.fromCodePoint(code);
      const object = isMissing(text) ? raw.FPDFText_GetTextObject(textPage, index) : 0;
      if (!object || raw.FPDFTextObj_GetTextRenderMode(object) === invisible) continue;
      if (raw.FPDFFont_GetIsEmbedded(raw.FPDFTextObj_GetFont(object)) === 1) continue;
      raw.FPDFText_GetMatrix(textPage, index, pointer);
      const [a, b, c, d] = readFloats(pdfium, pointer, 4);
      raw.FPDFText_GetCharOrigin(textPage, index, pointer, pointer + 8);
      const [x, y] = [read(0, 'double'), read(8, 'double')];
      raw.FPDFText_GetFillColor(textPage, index, pointer, pointer + 4, pointer + 8, pointer + 12);
      const color = `rgb(${[0, 4, 8].map((offset) => read(offset, 'i32')).join(' ')})`;
      letters.push({ text, matrix: [a, b, c, d, x, y], fontSize: raw.FPDFText_GetFontSize(textPage, index), color });
    }
  });
  return letters;
}

/** The browser has fonts for nearly every script; the engine's picture gets its letters from there. */
export function addLetters(drawing: Drawing, letters: Letter[], file: PdfDocumentObject, request: DrawRequest) {
  const { width, height } = drawing;
  const canvas = new OffscreenCanvas(width, height);
  const context = canvas.getContext('2d', { willReadFrequently: true });
  const facts = pageFacts(file).find(({ key }) => key === request.pageKey);
  if (!context || !facts) return drawing;
  context.putImageData(new ImageData(new Uint8ClampedArray(drawing.pixels), width, height), 0, 0);
  const { scale } = request;
  const [a, b, c, d, e, f] = seenFromPage(facts);
  const seen: Matrix = [a * scale, b * scale, c * scale, d * scale, e * scale - request.x, f * scale - request.y];
  for (const { text, matrix, fontSize, color } of letters) {
    const place = apply(seen, { x: matrix[4], y: matrix[5] });
    const reach = fontSize * scale * Math.max(...matrix.slice(0, 4).map(Math.abs)) * 2;
    if (place.x < -reach || place.y < -reach || place.x > width + reach || place.y > height + reach) continue;
    context.setTransform(...seen);
    context.transform(...matrix);
    // Letters stand upright where pages grow upwards.
    context.scale(1, -1);
    context.font = `${fontSize}px sans-serif`;
    context.fillStyle = color;
    context.fillText(text, 0, 0);
  }
  return { ...drawing, pixels: context.getImageData(0, 0, width, height).data.buffer as ArrayBuffer };
}
