import { type Box, inflate, type Matrix } from '../../../../view/pageSpace';
import type { Pdfium } from '../../pdfium';
import { matrixOf } from '../../vectorPaths';
import type { Rendering } from './compareRenderings';
import { maxPixels, type PageRenderer, pixelsOf, withBitmap } from './PageRenderer';

/**
 * In pixels per point. Masks are often finer than the images that they belong to. A whole number, because PDFium rounds
 * the tiles of patterns to whole pixels.
 */
export const imageScale = 4;
/** For all images together that a page gets: PDFium keeps them in memory until the file is written. */
const maxPixelsPerPage = 4 * maxPixels;

/**
 * In points. PDFium stretches images to whole pixels. Without this margin, a rounding error could add one, which blurs
 * the image.
 */
const margin = 0.001;

const matrixFor = ([left, bottom, right, top]: Box): Matrix => [right - left, 0, 0, top - bottom, left, bottom];

/** Creates image objects that replace objects of a page. */
export class ImageObjects {
  /** In pixels per point. Less than `imageScale` if the page gets so many images that each has to be coarser. */
  scale = imageScale;

  constructor(
    private readonly pdfium: Pdfium,
    private readonly document: number,
    private readonly renderer: PageRenderer,
  ) {}

  /** Call this with the boxes of all images that may be rendered next. */
  limitResolutionFor(boxes: Box[]) {
    const sizes = boxes.map(([left, bottom, right, top]) => Math.max(0, right - left) * Math.max(0, top - bottom));
    const points = sizes.reduce((sum, size) => sum + size, 0);
    this.scale = Math.min(imageScale, Math.sqrt(maxPixelsPerPage / points));
  }

  /** Returns an image of what the page shows in the box at the moment. */
  render(box: Box, pixelsPerPoint = imageScale): number {
    return this.renderer.render(inflate(box, margin), (pixelsPerPoint * this.scale) / imageScale, (_, bitmap) =>
      this.create(bitmap, matrixFor(box)),
    );
  }

  fromRendering({ pixels, width, box }: Rendering): number {
    const height = pixels.length / 4 / width;
    return withBitmap(this.pdfium, width, height, false, (bitmap) => {
      pixelsOf(this.pdfium, bitmap).set(pixels);
      return this.create(bitmap, matrixFor(inflate(box, -margin)));
    });
  }

  private create(bitmap: number, matrix: Matrix): number {
    const { raw } = this.pdfium;
    const image = raw.FPDFPageObj_NewImageObj(this.document);
    raw.FPDFImageObj_SetBitmap(0, 0, image, bitmap);
    // Don't set the matrix instead: PDFium would regenerate the whole page on every call.
    raw.FPDFPageObj_Transform(image, ...matrix);
    return image;
  }

  /** Returns undefined if PDFium can't decode the image. */
  copy = (image: number): number | undefined =>
    this.withBitmapOf(image, (bitmap) => this.create(bitmap, matrixOf(this.pdfium, image)));

  /** Gives the object pixels of its own, so that redacting them changes no other object that shows the same image. */
  unshare(image: number) {
    this.withBitmapOf(image, (bitmap) => this.pdfium.raw.FPDFImageObj_SetBitmap(0, 0, image, bitmap));
  }

  private withBitmapOf<T>(image: number, use: (bitmap: number) => T): T | undefined {
    const bitmap = this.pdfium.raw.FPDFImageObj_GetBitmap(image);
    if (!bitmap) return undefined;
    try {
      return use(bitmap);
    } finally {
      this.pdfium.raw.FPDFBitmap_Destroy(bitmap);
    }
  }
}
