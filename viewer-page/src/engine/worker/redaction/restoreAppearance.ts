import type { Box } from '../../../view/pageSpace';
import { EngineError } from '../../protocol';
import { copyPixels, findDifferingBoxes, isSameRendering, type Rendering } from './pageContent/compareRenderings';
import type { PageCopies } from './pageContent/PageCopies';
import type { PageObjects } from './pageContent/PageObjects';
import { white } from './pageContent/PageRenderer';

export const changedAppearance = 'The rest of the page would look different';

/**
 * Compares a redacted page with its `expected` appearance, and covers all parts that PDFium has damaged with images of
 * the expected ones. The text under these images can still be searched. Only the `hidden` boxes may look different.
 */
export function restoreAppearance(copies: PageCopies, expected: PageObjects, hidden: Box[]) {
  const render = (page: PageObjects, box?: Box, scale?: number): [Rendering, Rendering] => {
    const [wanted, shown] = [expected, page].map(({ renderer }) => renderer.preview(box, white, scale));
    copyPixels(shown, wanted, hidden);
    return [wanted, shown];
  };
  const { damaged, scale } = copies.withCopy((page) => {
    const damaged = findDifferingBoxes(...render(page)).map(page.visiblePartOf);
    page.images.limitResolutionFor(damaged);
    const { scale } = page.images;
    const images = damaged.map((box) => page.images.fromRendering(render(page, box, scale)[0]));
    page.insert(page.all().length, images);
    if (images.length > 0) page.pdfium.raw.FPDFPage_GenerateContent(page.pagePtr);
    return { damaged, scale };
  });
  const isRestored = copies.withCopy((page) => damaged.every((box) => isSameRendering(...render(page, box, scale))));
  if (!isRestored) throw new EngineError('other', changedAppearance);
}
