import type { RenderedImage } from '../../protocol';
import { PageObjectType, type Pdfium, withMemory } from '../pdfium';

const slowFilter = 'JPXDecode';
/** In pixels. Smaller images are decoded quickly. */
const minSize = 500_000;

/**
 * PDFium caches a decoded JPEG 2000 image, but decodes it again, for about a second, whenever it renders a tile that is
 * wider or higher than the image.
 */
export function findMaxTileSize(pdfium: Pdfium, pagePtr: number): RenderedImage['maxTileSize'] {
  const { raw } = pdfium;
  let largest = { width: 0, height: 0 };
  withMemory(pdfium, 16, (pointer) => {
    for (let index = raw.FPDFPage_CountObjects(pagePtr) - 1; index >= 0; index--) {
      const object = raw.FPDFPage_GetObject(pagePtr, index);
      if (raw.FPDFPageObj_GetType(object) !== PageObjectType.image) continue;
      const filters = raw.FPDFImageObj_GetImageFilterCount(object);
      raw.FPDFImageObj_GetImageFilter(object, filters - 1, pointer, 16);
      if (filters === 0 || raw.pdfium.UTF8ToString(pointer) !== slowFilter) continue;
      raw.FPDFImageObj_GetImagePixelSize(object, pointer, pointer + 4);
      const [width, height] = [0, 4].map((offset) => raw.pdfium.getValue(pointer + offset, 'i32'));
      if (width * height > largest.width * largest.height) largest = { width, height };
    }
  });
  return largest.width * largest.height < minSize ? undefined : largest;
}
