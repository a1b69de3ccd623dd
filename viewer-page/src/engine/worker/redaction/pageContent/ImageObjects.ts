import { apply, type Box, contains, inflate, type Matrix } from '../../../../view/pageSpace';
import { heap, type Pdfium, withMemory } from '../../pdfium';
import { matrixOf, multiplyMatrices } from '../../vectorPaths';
import { clearArea } from '../jpeg/clearArea';
import { Jpeg } from '../jpeg/Jpeg';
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

/** A prime number, to reach all columns and colours. */
const sampledBytes = 1009;

function readImageData(pdfium: Pdfium, image: number): Uint8Array {
  const { raw } = pdfium;
  const size = raw.FPDFImageObj_GetImageDataRaw(image, 0, 0);
  return withMemory(pdfium, Math.max(1, size), (pointer) => {
    raw.FPDFImageObj_GetImageDataRaw(image, pointer, size);
    return heap(pdfium).slice(pointer, pointer + size);
  });
}

const matrixFor = ([left, bottom, right, top]: Box): Matrix => [right - left, 0, 0, top - bottom, left, bottom];

/** Creates image objects that replace objects of a page. */
export class ImageObjects {
  /** In pixels per point. Less than `imageScale` if the page gets so many images that each has to be coarser. */
  scale = imageScale;

  constructor(
    private readonly pdfium: Pdfium,
    private readonly document: number,
    private readonly renderer: PageRenderer,
    /** Images from which the redacted areas are already removed, with the parts of the page that changed. */
    private readonly redacted: Map<number, Box[]>,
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

  /** `parts` are the redacted ones. Returns undefined if PDFium can't decode the image. */
  copy = (image: number, parts: Box[]): number | undefined =>
    this.copyJpeg(image, parts) ??
    this.withBitmapOf(image, (bitmap) => this.create(bitmap, matrixOf(this.pdfium, image)));

  /**
   * Removes the redacted parts of a JPEG without decoding the rest, which PDFium would store without compression.
   * Returns undefined if that isn't possible.
   */
  private copyJpeg(image: number, parts: Box[]): number | undefined {
    const { pdfium } = this;
    const { raw } = pdfium;
    const jpeg = Jpeg.read(readImageData(pdfium, image));
    if (!jpeg) return undefined;
    const matrix = matrixOf(pdfium, image);
    const toPage = multiplyMatrices(matrix, [1 / jpeg.width, 0, 0, -1 / jpeg.height, 0, 1]);
    const changed = parts.map((part) => clearArea(jpeg, part, toPage));
    const bytes = jpeg.write();
    const copy = raw.FPDFPageObj_NewImageObj(this.document);
    withMemory(pdfium, bytes.length, (pointer) => {
      heap(pdfium).set(bytes, pointer);
      raw.EPDFImageObj_SetJpeg(0, 0, copy, pointer, bytes.length);
    });
    if (!this.hasSameColors(image, copy, toPage, changed)) {
      raw.FPDFPageObj_Destroy(copy);
      return undefined;
    }
    raw.FPDFPageObj_Transform(copy, ...matrix);
    this.redacted.set(copy, changed);
    return copy;
  }

  /** Some images have colour profiles, which the copy loses. Checks some pixels beside the `changed` parts. */
  private hasSameColors(image: number, copy: number, toPage: Matrix, changed: Box[]): boolean {
    const { pdfium } = this;
    const { raw } = pdfium;
    const compare = (one: number, other: number) => {
      const [pixels, others] = [one, other].map((bitmap) => pixelsOf(pdfium, bitmap));
      const stride = raw.FPDFBitmap_GetStride(one);
      const pixelSize = Math.floor(stride / raw.FPDFBitmap_GetWidth(one));
      let [difference, count] = [0, 0];
      for (let at = 0; at < pixels.length; at += sampledBytes) {
        const point = { x: Math.floor((at % stride) / pixelSize), y: Math.floor(at / stride) };
        if (changed.some((part) => contains(part, apply(toPage, point)))) continue;
        difference += Math.abs(pixels[at] - others[at]);
        count++;
      }
      return pixels.length === others.length && difference <= count;
    };
    return this.withBitmapOf(image, (one) => this.withBitmapOf(copy, (other) => compare(one, other))) ?? false;
  }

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
