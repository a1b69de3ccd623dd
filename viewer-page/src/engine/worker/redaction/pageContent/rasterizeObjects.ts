import type { Box } from '../../../../view/pageSpace';
import { PageObjectType, withMemory } from '../../pdfium';
import { matrixOf } from '../../vectorPaths';
import { toInvisibleText } from './flattenForms';
import { imageScale } from './ImageObjects';
import { blendsWithBackdrop, hasMask, hasTilingPattern } from './objectEffects';
import type { PageCopies } from './PageCopies';
import type { PageObjects } from './PageObjects';

/** In pixels per point. */
const shadingScale = 150 / 72;
const invisibleScale = 1;

/**
 * Replaces objects by images: the `damaged` ones, shadings, and what PDFium can't redact well under the areas. Renders
 * them on a copy of the page, because PDFium treats all objects as changed afterwards.
 */
export function rasterizeObjects(page: PageObjects, damaged: ReadonlySet<number>, copies: PageCopies) {
  const objects = page.all();
  const chosen = [...objects.keys()].filter((index) => {
    const type = page.typeOf(objects[index]);
    return (
      type === PageObjectType.shading ||
      damaged.has(objects[index]) ||
      (type !== PageObjectType.text && page.isInRedactedArea(objects[index]))
    );
  });
  if (chosen.length === 0) return;
  const images = new Map<number, number>();
  copies.withSimplifiedCopy((copy) => {
    const copies = copy.all();
    copy.images.limitResolutionFor(chosen.map((index) => page.boxOf(objects[index])));
    const indexes = new Map(chosen.map((index) => [copies[index], index]));
    copy.renderer.forEachAlone(copies, [...indexes.keys()], (object) => {
      const index = indexes.get(object) ?? 0;
      const image = damaged.has(objects[index]) ? imageWithBlending(copy, copy.boxOf(object)) : imageFor(copy, object);
      if (image === 'unshare') page.images.unshare(objects[index]);
      else if (image) images.set(index, image);
    });
  });
  // From the last to the first: invisible text is inserted with an image, which moves the objects behind it.
  for (const index of chosen.reverse()) {
    const image = images.get(index);
    if (!image) continue;
    page.detach(objects[index]);
    page.insert(index, [image, ...toInvisibleText(page, objects[index])]);
  }
}

/**
 * Returns an image to replace the object, or 'unshare' if it only needs pixels of its own. Returns undefined if PDFium
 * can redact the object as it is. The page must show nothing else.
 */
function imageFor(page: PageObjects, object: number): number | 'unshare' | undefined {
  const box = page.boxOf(object);
  if (box[2] <= box[0] || box[3] <= box[1]) return undefined;
  switch (page.typeOf(object)) {
    case PageObjectType.shading:
      return page.images.render(box, shadingScale);
    case PageObjectType.path:
      return imageForPath(page, object, box);
    case PageObjectType.image:
      return imageForImage(page, object, box);
    default:
      return undefined;
  }
}

function imageWithBlending(page: PageObjects, box: Box): number {
  const image = page.images.render(box);
  // PDFium doesn't tell the blend mode. Highlighters use this one.
  if (blendsWithBackdrop(page, box)) page.pdfium.raw.FPDFPageObj_SetBlendMode(image, 'Multiply');
  return image;
}

/** The paths that are still there surround the areas, with all that a pattern or mask shows in them. */
const imageForPath = (page: PageObjects, path: number, box: Box): number | undefined =>
  hasTilingPattern(page, path, box) || hasMask(page, path) ? imageWithBlending(page, box) : undefined;

function imageForImage(page: PageObjects, image: number, box: Box): number | 'unshare' | undefined {
  const { raw } = page.pdfium;
  const [minAlpha, maxAlpha] = page.renderer.alphaRange(box);
  const isEven = minAlpha === maxAlpha;
  if (isEven && raw.FPDFPageObj_HasTransparency(image) && blendsWithBackdrop(page, box)) return 'unshare';
  if (isEven && maxAlpha === 0) {
    // An image in a hidden layer of the page stays hidden. If only the image itself names the layer, PDFium loses that,
    // and the image would become visible.
    return raw.FPDFPageObj_CountMarks(image) > 0 ? undefined : page.images.render(box, invisibleScale);
  }
  return minAlpha === 255
    ? page.images.copy(image, page.redactedPartsOf(image))
    : page.images.render(box, resolutionOf(page, image));
}

/**
 * In pixels per point. A multiple of the image's own resolution keeps its pixels sharp. Other than a stencil, it may
 * have a finer mask, though.
 */
function resolutionOf({ pdfium, pagePtr }: PageObjects, image: number): number {
  const { raw } = pdfium;
  const [a, b, c, d] = matrixOf(pdfium, image);
  return withMemory(pdfium, 28, (pointer) => {
    raw.FPDFImageObj_GetImageMetadata(image, pagePtr, pointer);
    const [width, height, bitsPerPixel] = [0, 4, 16].map((offset) => raw.pdfium.getValue(pointer + offset, 'i32'));
    const own = Math.max(width / Math.hypot(a, b), height / Math.hypot(c, d));
    return bitsPerPixel === 1 && own > 1 ? own : own * Math.ceil(imageScale / own);
  });
}
