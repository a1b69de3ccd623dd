import { type Box, inflate, isFlat } from '../../../../view/pageSpace';
import { readFilled } from '../../pdfium';
import { isSameRendering } from './compareRenderings';
import type { PageObjects } from './PageObjects';

/** PDFium reports one of these for red, green and blue if an object is filled with a pattern. */
const tilingPatternTone = 191;
const shadingPatternTone = 255;
const grey = 128;

/** Segments of a rectangle. */
export const maxFrameSegments = 5;

/** The tone that PDFium reports for patterns; undefined if the object has another colour. */
function patternToneOf(page: PageObjects, object: number, tones: number[]): number | undefined {
  const [red, green, blue] = page.fillColorOf(object) ?? [];
  return tones.find((tone) => tone === red && tone === green && tone === blue);
}

const anyPattern = [tilingPatternTone, shadingPatternTone];

/** True for real greys and whites, too: only `hasPattern` can tell, for which it has to render the object. */
export const mayHavePattern = (page: PageObjects, object: number) =>
  patternToneOf(page, object, anyPattern) !== undefined;

/** The object must be the only one that the page shows, as for all functions below that take a box. */
export const hasPattern = (page: PageObjects, object: number, box: Box) =>
  isRenderedAsPattern(page, object, box, anyPattern);

export const hasTilingPattern = (page: PageObjects, object: number, box: Box) =>
  isRenderedAsPattern(page, object, box, [tilingPatternTone]);

/** True if other colours are rendered than the one that PDFium reports. */
function isRenderedAsPattern(page: PageObjects, object: number, box: Box, tones: number[]): boolean {
  const inside = insideOf(page, object, box);
  const tone = patternToneOf(page, object, tones);
  if (tone === undefined || isFlat(inside)) return false;
  const isOtherColor = (value: number, at: number) => at % 4 < 3 && Math.abs(value - tone) > 8;
  // Tiles may contain images, even invisible ones. Only what is evenly grey is surely not a tiling pattern.
  const isGap = (value: number, at: number) => tone === tilingPatternTone && at % 4 === 3 && value < 255;
  return page.renderer.inspectPixels(inside, (pixels) =>
    pixels.some((value, at) => isGap(value, at) || (isOtherColor(value, at) && pixels[at | 3] === 255)),
  );
}

export function hasMask(page: PageObjects, object: number, box: Box): boolean {
  const inside = insideOf(page, object, box);
  if (!page.pdfium.raw.FPDFPageObj_HasTransparency(object) || isFlat(inside)) return false;
  const [min, max] = page.renderer.alphaRange(inside);
  return min < max || max === 0;
}

/** The box without the object's outline. */
function insideOf({ pdfium }: PageObjects, object: number, box: Box): Box {
  const [lineWidth = 0] = readFilled(pdfium, 1, (pointer) => pdfium.raw.FPDFPageObj_GetStrokeWidth(object, pointer));
  return inflate(box, -lineWidth - 1);
}

/** True if a clip path hides a part of the path. */
export function isClipped({ pdfium }: PageObjects, path: number, [left, bottom, right, top]: Box): boolean {
  const { raw } = pdfium;
  const clip = raw.FPDFPageObj_GetClipPath(path);
  for (let index = raw.FPDFClipPath_CountPaths(clip) - 1; index >= 0; index--) {
    const count = raw.FPDFClipPath_CountPathSegments(clip, index);
    if (count > maxFrameSegments) return true;
    for (let at = 0; at < count; at++) {
      const segment = raw.FPDFClipPath_GetPathSegment(clip, index, at);
      const [x, y] = readFilled(pdfium, 2, (pointer) => raw.FPDFPathSegment_GetPoint(segment, pointer, pointer + 4));
      if ((x > left && x < right) || (y > bottom && y < top)) return true;
    }
  }
  return false;
}

/** True if the colours depend on what lies below, as with the blend mode of a highlighter. */
export function blendsWithBackdrop({ renderer }: PageObjects, box: Box): boolean {
  const { pixels: alone, width } = renderer.previewOnTransparent(box);
  const expected = alone.map((value, at) => {
    const alpha = alone[at | 3] / 255;
    return at % 4 === 3 ? 255 : value * alpha + grey * (1 - alpha);
  });
  const onGrey = renderer.preview(box, 0xff000000 + grey * 0x10101);
  return !isSameRendering(onGrey, { pixels: expected, width });
}
