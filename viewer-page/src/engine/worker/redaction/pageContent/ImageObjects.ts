import type { Box, Matrix } from '../../../../view/pageSpace';
import type { Pdfium } from '../../pdfium';
import { matrixOf } from '../../vectorPaths';
import { maxPixels, type PageRenderer } from './PageRenderer';

/** In pixels per point. Masks are often finer than the images that they belong to. */
export const imageScale = 300 / 72;
/** For all images together that a page gets: PDFium keeps them in memory until the file is written. */
const maxPixelsPerPage = 4 * maxPixels;

/** Creates image objects that replace objects of a page. */
export class ImageObjects {
  /** Less than 1 if the page gets so many images that each has to be coarser. */
  private resolutionFactor = 1;

  constructor(
    private readonly pdfium: Pdfium,
    private readonly document: number,
    private readonly renderer: PageRenderer,
  ) {}

  /** Call this with the boxes of all images that may be rendered next. */
  limitResolutionFor(boxes: Box[]) {
    const sizes = boxes.map(([left, bottom, right, top]) => Math.max(0, right - left) * Math.max(0, top - bottom));
    const points = sizes.reduce((sum, size) => sum + size, 0);
    this.resolutionFactor = Math.min(1, Math.sqrt(maxPixelsPerPage / points) / imageScale);
  }

  /** Returns an image of what the page shows in the box at the moment. */
  render(box: Box, pixelsPerPoint = imageScale): number {
    const [wide, high] = [box[2] - box[0], box[3] - box[1]];
    return this.renderer.render(box, pixelsPerPoint * this.resolutionFactor, (_, bitmap) =>
      this.create(bitmap, [wide, 0, 0, high, box[0], box[1]]),
    );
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
