import type { PdfDocumentObject } from '@embedpdf/models';
import { canEngineWrite } from '../../../annotations/textLayout';
import { apply, type Matrix, pageToView } from '../../../view/pageSpace';
import type { RenderedImage, RenderRequest } from '../../protocol';
import { pageInfosOf } from '../openFile';
import { type PageHandle, PageObjectType, type Pdfium, readFloats, withMemory } from '../pdfium';

/** A letter where it stands on the page, for the device to draw. */
interface MissingGlyph {
  text: string;
  matrix: Matrix;
  fontSize: number;
  /** As a style sheet names it, without the size. */
  face: [style: string, family: string];
  /** How much room the line has for it, in its own space; 0 where that isn't known. */
  advance: number;
  color: string;
}

const invisible = 3;
/** What a file's description of a font tells by single bits. */
const [fixedPitch, serif, italic, forcedBold] = [1, 2, 64, 1 << 18];

/** The engine's own fonts have these, though it can't write them itself. */
const known = /[ŁłıŒœ\ufb01\ufb02]|\p{Script=Greek}/u;

/** Letters, and the signs that stand between Chinese and Japanese ones. */
const isMissing = (text: string) =>
  !canEngineWrite(text) && /[\p{L}\u3001-\u303f\uff00-\uffef]/u.test(text) && !known.test(text);

/** Quick for the many pages that bring their fonts along. */
function hasUnembeddedFonts({ raw }: Pdfium, pagePtr: number): boolean {
  const embedded = new Map<number, boolean>();
  for (let index = raw.FPDFPage_CountObjects(pagePtr) - 1; index >= 0; index--) {
    const object = raw.FPDFPage_GetObject(pagePtr, index);
    if (raw.FPDFPageObj_GetType(object) !== PageObjectType.text) continue;
    const font = raw.FPDFTextObj_GetFont(object);
    if (!embedded.has(font)) embedded.set(font, raw.FPDFFont_GetIsEmbedded(font) === 1);
    if (!embedded.get(font)) return true;
  }
  return false;
}

/** What the file says of a font that it doesn't bring along. */
function faceOf(pdfium: Pdfium, font: number): MissingGlyph['face'] {
  const { raw } = pdfium;
  const flags = raw.FPDFFont_GetFlags(font);
  const name = withMemory(pdfium, 128, (pointer) => {
    raw.FPDFFont_GetBaseFontName(font, pointer, 128);
    return raw.pdfium.UTF8ToString(pointer);
  });
  const isBold = /bold|black|heavy/i.test(name) || (flags & forcedBold) !== 0;
  const isItalic = /italic|oblique/i.test(name) || (flags & italic) !== 0;
  const hasSerifs = (flags & serif) !== 0 || /times|roman|serif|mincho|song|ming/i.test(name);
  const family = (flags & fixedPitch) !== 0 ? 'monospace' : hasSerifs ? 'serif' : 'sans-serif';
  return [`${isItalic ? 'italic ' : ''}${isBold ? 'bold ' : ''}`, family];
}

/** Letters that the engine leaves out, because neither the file nor the engine has a font for them. */
export function findMissingGlyphs(pdfium: Pdfium, page: PageHandle): MissingGlyph[] {
  const { raw } = pdfium;
  if (!hasUnembeddedFonts(pdfium, page.pagePtr)) return [];
  const textPage = page.getTextPage();
  const glyphs: MissingGlyph[] = [];
  const faces = new Map<number, MissingGlyph['face']>();
  withMemory(pdfium, 40, (pointer) => {
    const read = (offset: number, type: 'double' | 'i32') => raw.pdfium.getValue(pointer + offset, type);
    for (let index = raw.FPDFText_CountChars(textPage) - 1; index >= 0; index--) {
      const code = raw.FPDFText_GetUnicode(textPage, index);
      // Where the file doesn't say which letter is meant, the engine gives its number for one: anything would be wrong.
      if (code < 0x100 || raw.FPDFText_HasUnicodeMapError(textPage, index) === 1) continue;
      const text = String.fromCodePoint(code);
      const object = isMissing(text) ? raw.FPDFText_GetTextObject(textPage, index) : 0;
      if (!object || raw.FPDFTextObj_GetTextRenderMode(object) === invisible) continue;
      const font = raw.FPDFTextObj_GetFont(object);
      if (raw.FPDFFont_GetIsEmbedded(font) === 1) continue;
      const face = faces.get(font) ?? faceOf(pdfium, font);
      faces.set(font, face);
      raw.FPDFText_GetMatrix(textPage, index, pointer);
      const [a, b, c, d] = readFloats(pdfium, pointer, 4);
      const hasBox = b === 0 && a !== 0 && raw.FPDFText_GetLooseCharBox(textPage, index, pointer);
      const [left, , right] = hasBox ? readFloats(pdfium, pointer, 4) : [0, 0, 0];
      const advance = Math.abs((right - left) / (a || 1));
      raw.FPDFText_GetCharOrigin(textPage, index, pointer, pointer + 8);
      const [x, y] = [read(0, 'double'), read(8, 'double')];
      raw.FPDFText_GetFillColor(textPage, index, pointer, pointer + 4, pointer + 8, pointer + 12);
      const color = `rgb(${[0, 4, 8].map((offset) => read(offset, 'i32')).join(' ')})`;
      const fontSize = raw.FPDFText_GetFontSize(textPage, index);
      glyphs.push({ text, matrix: [a, b, c, d, x, y], fontSize, face, advance, color });
    }
  });
  return glyphs;
}

/** The browser has fonts for nearly every script; the engine's picture gets its letters from there. */
export function drawMissingGlyphs(
  drawing: RenderedImage,
  glyphs: MissingGlyph[],
  file: PdfDocumentObject,
  request: RenderRequest,
) {
  const { width, height } = drawing;
  const canvas = new OffscreenCanvas(width, height);
  const context = canvas.getContext('2d', { willReadFrequently: true });
  const info = pageInfosOf(file).find(({ key }) => key === request.pageKey);
  if (!context || !info) return drawing;
  context.putImageData(new ImageData(new Uint8ClampedArray(drawing.pixels), width, height), 0, 0);
  const { scale } = request;
  const [a, b, c, d, e, f] = pageToView(info);
  const seen: Matrix = [a * scale, b * scale, c * scale, d * scale, e * scale - request.x, f * scale - request.y];
  for (const { text, matrix, fontSize, face, advance, color } of glyphs) {
    const place = apply(seen, { x: matrix[4], y: matrix[5] });
    const reach = fontSize * scale * Math.max(...matrix.slice(0, 4).map(Math.abs)) * 2;
    if (place.x < -reach || place.y < -reach || place.x > width + reach || place.y > height + reach) continue;
    context.setTransform(...seen);
    context.transform(...matrix);
    // Letters stand upright where pages grow upwards.
    context.scale(1, -1);
    context.font = `${face[0]}${fontSize}px ${face[1]}`;
    const { width: natural } = context.measureText(text);
    // Narrow fonts have narrow letters; anything more would be a mistake in the file.
    if (advance > natural * 0.5 && advance < natural) context.scale(advance / natural, 1);
    context.fillStyle = color;
    context.fillText(text, 0, 0);
  }
  return { ...drawing, pixels: context.getImageData(0, 0, width, height).data.buffer as ArrayBuffer };
}
