import { type Box, inflate, isFlat } from '../../../../view/pageSpace';
import { readFilled } from '../../pdfium';
import { isSameRendering } from './compareRenderings';
import type { PageObjects } from './PageObjects';

/** PDFium reports this for red, green and blue if an object is filled with a tiling pattern. */
const patternTone = 191;
const grey = 128;

/** The object must be the only one that the page shows, as for all functions below. */
export function hasTilingPattern(page: PageObjects, object: number, box: Box): boolean {
  const inside = insideOf(page, object, box);
  const tones = page.fillColorOf(object)?.slice(0, 3) ?? [];
  if (isFlat(inside) || tones.some((tone) => tone !== patternTone)) return false;
  // Tiles may contain images, even invisible ones. Only what is evenly grey is surely not a pattern.
  return page.renderer.inspectPixels(inside, (pixels) =>
    pixels.some((value, at) => Math.abs(value - (at % 4 < 3 ? patternTone : 255)) > 8),
  );
}

/** True if a mask may hide something under the areas. */
export const hasMask = (page: PageObjects, object: number): boolean =>
  page.pdfium.raw.FPDFPageObj_HasTransparency(object) &&
  page.redactedPartsOf(object).some((part) => {
    const [min, max] = page.renderer.alphaRange(part);
    return min < max;
  });

/** The box without the object's outline. */
function insideOf({ pdfium }: PageObjects, object: number, box: Box): Box {
  const [lineWidth = 0] = readFilled(pdfium, 1, (pointer) => pdfium.raw.FPDFPageObj_GetStrokeWidth(object, pointer));
  return inflate(box, -lineWidth - 1);
}

/** True if the colours depend on what lies below, as with the blend mode of a highlighter. */
export function blendsWithBackdrop({ renderer }: PageObjects, box: Box): boolean {
  const { pixels: alone, ...shown } = renderer.previewOnTransparent(box);
  const expected = alone.map((value, at) => {
    const alpha = alone[at | 3] / 255;
    return at % 4 === 3 ? 255 : value * alpha + grey * (1 - alpha);
  });
  const onGrey = renderer.preview(box, 0xff000000 + grey * 0x10101);
  return !isSameRendering(onGrey, { pixels: expected, ...shown });
}
