import type { Box } from '../../../../view/pageSpace';
import { heap, type Pdfium, withFloats } from '../../pdfium';
import type { Rendering } from './compareRenderings';

/** In pixels per point. */
const previewScale = 1;
export const maxPixels = 16_000_000;
export const white = 0xffffffff;
/** White, because antialiased edges take on some of the colour beside them. */
const transparent = 0x00ffffff;

/** Four bytes a pixel. The array is valid until PDFium needs more memory. */
export function pixelsOf(pdfium: Pdfium, bitmap: number): Uint8Array {
  const { raw } = pdfium;
  const start = raw.FPDFBitmap_GetBuffer(bitmap);
  return heap(pdfium).subarray(start, start + raw.FPDFBitmap_GetStride(bitmap) * raw.FPDFBitmap_GetHeight(bitmap));
}

export function withBitmap<T>(
  { raw }: Pdfium,
  width: number,
  height: number,
  hasAlpha: boolean,
  use: (bitmap: number) => T,
): T {
  const bitmap = raw.FPDFBitmap_Create(width, height, Number(hasAlpha));
  if (!bitmap) throw new RangeError('Out of memory');
  try {
    return use(bitmap);
  } finally {
    raw.FPDFBitmap_Destroy(bitmap);
  }
}

/** Renders parts of a page, or some of its objects alone. */
export class PageRenderer {
  constructor(
    private readonly pdfium: Pdfium,
    private readonly pagePtr: number,
    private readonly visibleBox: Box,
  ) {}

  /** Pixels consist of blue, green, red and alpha. They and the bitmap are valid only within `use`. */
  render<T>(
    [left, bottom, right, top]: Box,
    pixelsPerPoint: number,
    use: (pixels: Uint8Array, bitmap: number) => T,
    background = transparent,
  ): T {
    const { raw } = this.pdfium;
    const [wide, high] = [right - left, top - bottom];
    const scale = Math.min(pixelsPerPoint, Math.sqrt(maxPixels / (wide * high)));
    const [width, height] = [wide, high].map((length) => Math.max(1, Math.round(length * scale)));
    const [x, y] = [width / wide, height / high];
    // PDFium blends differently on an opaque bitmap, which is what readers see.
    return withBitmap(this.pdfium, width, height, background === transparent, (bitmap) => {
      raw.FPDFBitmap_FillRect(bitmap, 0, 0, width, height, background);
      const placement = [x, 0, 0, y, (this.visibleBox[0] - left) * x, (top - this.visibleBox[3]) * y];
      withFloats(this.pdfium, [...placement, 0, 0, width, height], (matrix) =>
        raw.FPDF_RenderPageBitmapWithMatrix(bitmap, this.pagePtr, matrix, matrix + 24, 0),
      );
      return use(pixelsOf(this.pdfium, bitmap), bitmap);
    });
  }

  /** The page, extended to whole points. Otherwise, previews would be scaled, and no box in them would lie on pixels. */
  private get wholePoints(): Box {
    const [left, bottom, right, top] = this.visibleBox;
    return [left, top - Math.ceil(top - bottom), left + Math.ceil(right - left), top];
  }

  inspectPixels<T>(box: Box, use: (pixels: Uint8Array) => T): T {
    return this.render(box, previewScale, use);
  }

  preview(box = this.wholePoints, background = white, pixelsPerPoint = previewScale): Rendering {
    const toRendering = (pixels: Uint8Array, bitmap: number) => ({
      pixels: pixels.slice(),
      width: this.pdfium.raw.FPDFBitmap_GetWidth(bitmap),
      box,
    });
    return this.render(box, pixelsPerPoint, toRendering, background);
  }

  previewOnTransparent(box: Box): Rendering {
    return this.preview(box, transparent);
  }

  alphaRange(box: Box): [min: number, max: number] {
    return this.inspectPixels(box, (pixels) => {
      let [min, max] = [255, 0];
      for (let at = 3; at < pixels.length; at += 4) {
        min = Math.min(min, pixels[at]);
        max = Math.max(max, pixels[at]);
      }
      return [min, max];
    });
  }

  /**
   * Calls `use` for each of the `chosen` objects while the page shows none of the other `objects`. Afterwards,
   * PDFium treats all of them as changed, and writes them again with the page.
   */
  forEachAlone(objects: number[], chosen: number[], use: (object: number) => void) {
    if (chosen.length === 0) return;
    const show = (object: number, isShown: boolean) => this.pdfium.raw.FPDFPageObj_SetIsActive(object, isShown);
    for (const object of objects) show(object, false);
    for (const object of chosen) {
      show(object, true);
      use(object);
      show(object, false);
    }
    for (const object of objects) show(object, true);
  }
}
