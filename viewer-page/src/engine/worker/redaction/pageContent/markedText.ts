import { type Box, contains, overlaps } from '../../../../view/pageSpace';
import type { PageText } from '../../../protocol';
import { type Pdfium, withMemory } from '../../pdfium';

const isLineEnd = (character: number) => character === 13 || character === 10;

const frameOf = ({ boxes }: PageText, index: number) => Array.from(boxes.subarray(index * 4, index * 4 + 4)) as Box;

const hasCenterIn = (area: Box, [left, bottom, right, top]: Box) =>
  contains(area, { x: (left + right) / 2, y: (bottom + top) / 2 });

export const hasTextUnder = (text: PageText, areas: Box[]): boolean =>
  text.characters.some(
    (character, index) =>
      areas.some((area) => hasCenterIn(area, frameOf(text, index))) &&
      /[\p{L}\p{N}]/u.test(String.fromCodePoint(character)),
  );

/** Returns the box without its edges. */
const withoutEdges = ([left, bottom, right, top]: Box, x: number, y: number): Box => [
  left + x,
  bottom + y,
  right - x,
  top - y,
];

/**
 * Returns the characters under the redacted areas: the box of each glyph by the character's index. Marked lines often
 * reach into those above and below, so characters that an area only touches count only if it covers no others.
 */
export function findMarked(pdfium: Pdfium, textPage: number, text: PageText, areas: Box[]): Map<number, Box> {
  const { raw } = pdfium;
  const marked = new Map<number, Box>();
  const glyphBoxAt = (index: number, frame: Box) =>
    withMemory(pdfium, 32, (pointer): Box => {
      const [left, right, bottom, top] = [0, 8, 16, 24].map((offset) => pointer + offset);
      raw.FPDFText_GetCharBox(textPage, index, left, right, bottom, top);
      const glyph = [left, bottom, right, top].map((edge) => raw.pdfium.getValue(edge, 'double')) as Box;
      // In form XObjects, PDFium may return the position without the form's matrix.
      return overlaps(glyph, frame) ? glyph : frame;
    });
  for (const area of areas) {
    const [width, height] = [area[2] - area[0], area[3] - area[1]];
    const touched = new Map<number, Box>();
    const covered = new Map<number, Box>();
    for (const [index, character] of text.characters.entries()) {
      const frame = frameOf(text, index);
      const isNear = overlaps(area, frame) || hasCenterIn(area, frame);
      if (!isNear || isLineEnd(character)) continue;
      const glyph = glyphBoxAt(index, frame);
      if (overlaps(withoutEdges(area, 0, Math.min(2, height / 10)), glyph)) touched.set(index, glyph);
      const [x, y] = [Math.min(width, frame[2] - frame[0]) / 4, Math.min(height, frame[3] - frame[1]) / 4];
      if (hasCenterIn(area, frame) || overlaps(withoutEdges(area, x, y), glyph)) covered.set(index, glyph);
    }
    for (const [index, glyph] of covered.size > 0 ? covered : touched) marked.set(index, glyph);
  }
  return marked;
}
