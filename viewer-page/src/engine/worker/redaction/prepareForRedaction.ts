import type { Box } from '../../../view/pageSpace';
import type { PageCopies } from './pageContent/PageCopies';
import type { PageObjects } from './pageContent/PageObjects';
import { rasterizeObjects } from './pageContent/rasterizeObjects';

/**
 * Changes the objects of a page so that PDFium can redact it with little damage.
 *
 * PDFium writes the whole page again when it redacts something, and damages some objects that it renders well:
 * shadings, patterns, masks, CMYK colours and forms with a matrix. It would also redact an image on all pages that show
 * it, and leave in the file what is seen only through a pattern or mask. So a copy of the page is written first, to
 * find the objects that suffer. These get RGB colours or become images, and forms under the redacted areas are
 * flattened. `restoreAppearance` repairs whatever is still damaged, but makes it all an image.
 *
 * Returns boxes that may look different: those of paths that are removed completely, and around redacted parts of JPEGs.
 */
export function prepareForRedaction(copies: PageCopies, page: PageObjects): Box[] {
  const removedPaths = copies.simplify(page);
  const damaged = copies.findDamaged();
  const stillDamaged = damaged.length > 0 ? copies.findDamaged((copy) => copy.convertColors(copy.at(damaged))) : [];
  const toRasterize = new Set(page.at(stillDamaged));
  page.convertColors(page.at(damaged).filter((object) => !toRasterize.has(object)));
  rasterizeObjects(page, toRasterize, copies);
  return [...removedPaths, ...[...copies.redactedImages.values()].flat()];
}
