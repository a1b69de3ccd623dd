import type { RenderedImage } from '../../protocol';
import { PageObjectType, type Pdfium, withMemory } from '../pdfium';

const slowFilter = 'JPXDecode';
/** In pixels. Smaller ones are read in no time. */
const minSize = 500_000;

/**
 * The engine keeps a JPEG 2000 picture once it has read it, but reads it anew, for a second or so, whenever it draws
 * something wider or higher than the picture.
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
