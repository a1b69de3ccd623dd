import type { Box } from '../../../view/pageSpace';
import { EngineError } from '../../protocol';
import { copyPixels, findDifferingBoxes, isSameRendering, type Rendering } from './pageContent/compareRenderings';
import type { PageCopies } from './pageContent/PageCopies';
import type { PageObjects } from './pageContent/PageObjects';
import { white } from './pageContent/PageRenderer';

export const changedAppearance = 'The rest of the page would look different';

/** PDFium scales an image a little differently for each part of a page that it renders. */
const maxShareInImages = 1 / 50;

/**
 * Compares a redacted page with its `expected` appearance, and covers all parts that PDFium has damaged with images of
 * the expected ones. The text under these images can still be searched. Only the `hidden` boxes may look different.
 */
export function restoreAppearance(copies: PageCopies, expected: PageObjects, hidden: Box[]) {
  const render = ({ renderer }: PageObjects, box?: Box, scale?: number) => renderer.preview(box, white, scale);
  const compare = <T>(
    use: (wanted: Rendering, shown: Rendering) => T,
    page: PageObjects,
    box?: Box,
    scale?: number,
  ) => {
    const [wanted, shown] = [expected, page].map((version) => render(version, box, scale));
    copyPixels(wanted, shown, hidden);
    return use(wanted, shown);
  };
  const { damaged, scale } = copies.withCopy((page) => {
    const damaged = compare(findDifferingBoxes, page).map(page.visiblePartOf);
    page.images.limitResolutionFor(damaged);
    const { scale } = page.images;
    const images = damaged.map((box) => {
      const wanted = render(expected, box, scale);
      // The expected page still has the redacted parts of images.
      copyPixels(render(page, box, scale), wanted, hidden);
      return page.images.fromRendering(wanted);
    });
    page.insert(page.all().length, images);
    if (images.length > 0) page.pdfium.raw.FPDFPage_GenerateContent(page.pagePtr);
    return { damaged, scale };
  });
  if (damaged.length === 0) return;
  const isSame = (wanted: Rendering, shown: Rendering) => isSameRendering(wanted, shown, maxShareInImages);
  const isRestored = copies.withCopy((page) => damaged.every((box) => compare(isSame, page, box, scale)));
  if (!isRestored) throw new EngineError('area', changedAppearance);
}
