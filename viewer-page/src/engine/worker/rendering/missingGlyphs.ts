import type { PdfDocumentObject } from '@embedpdf/models';
import { canEngineWrite } from '../../../annotations/textLayout';
import { apply, type Matrix, pageToView } from '../../../view/pageSpace';
import type { RenderedImage, RenderRequest } from '../../protocol';
import { pageInfosOf } from '../openFile';
import { type PageHandle, PageObjectType, type Pdfium, readFloats, withMemory } from '../pdfium';

/** A character that the browser draws, with its position on the page. */
interface MissingGlyph {
  text: string;
  matrix: Matrix;
  fontSize: number;
  /** CSS font style and family. */
  face: [style: string, family: string];
  /** The width of the character in text space; 0 if unknown. */
  advance: number;
  color: string;
}

const invisible = 3;
/** Flags of a font descriptor. */
const [fixedPitch, serif, italic, forcedBold] = [1, 2, 64, 1 << 18];

/** PDFium's built-in fonts contain these, although PDFium can't write them. */
const known = /[ŁłıŒœ\ufb01\ufb02]|\p{Script=Greek}/u;

/** Letters, and Chinese and Japanese punctuation. */
const isMissing = (text: string) =>
  !canEngineWrite(text) && /[\p{L}\u3001-\u303f\uff00-\uffef]/u.test(text) && !known.test(text);

/** A quick check, because many pages only use embedded fonts. */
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

/** Chooses a similar CSS font for a font that isn't embedded. */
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

/** Returns the characters that PDFium omits, because neither the file nor PDFium has a font for them. */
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
      // If the file doesn't map a glyph to a character, PDFium returns the number of the glyph. Any character would be
      // wrong.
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

/** Draws the characters into PDFium's image. The browser has fonts for nearly every script. */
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
    const position = apply(seen, { x: matrix[4], y: matrix[5] });
    const reach = fontSize * scale * Math.max(...matrix.slice(0, 4).map(Math.abs)) * 2;
    if (position.x < -reach || position.y < -reach || position.x > width + reach || position.y > height + reach)
      continue;
    context.setTransform(...seen);
    context.transform(...matrix);
    // In page coordinates, y points up.
    context.scale(1, -1);
    context.font = `${face[0]}${fontSize}px ${face[1]}`;
    const { width: natural } = context.measureText(text);
    // Narrow fonts have narrow characters. An even smaller width would be an error in the file.
    if (advance > natural * 0.5 && advance < natural) context.scale(advance / natural, 1);
    context.fillStyle = color;
    context.fillText(text, 0, 0);
  }
  return { ...drawing, pixels: context.getImageData(0, 0, width, height).data.buffer as ArrayBuffer };
}
