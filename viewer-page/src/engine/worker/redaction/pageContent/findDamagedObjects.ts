import { overlaps } from '../../../../view/pageSpace';
import { PageObjectType } from '../../pdfium';
import { findDifferingBoxes, isSameRendering, type Rendering } from './compareRenderings';
import type { PageObjects } from './PageObjects';

/** No object has this colour, and every blend mode changes it. */
const backdrop = 0xff9c7a54;

/** Returns the indexes of objects that look different on `rewritten`, a copy of the page that PDFium has written. */
export function findDamagedObjects(page: PageObjects, rewritten: PageObjects): number[] {
  const objects = page.all();
  // PDFium doesn't write shadings, so the copy has none.
  const withoutShadings = (from: PageObjects) =>
    from.all().filter((object) => from.typeOf(object) !== PageObjectType.shading);
  const [originals, copies] = [withoutShadings(page), withoutShadings(rewritten)];
  const differences = findDifferingBoxes(page.renderer.preview(), rewritten.renderer.preview());
  if (differences.length === 0 || originals.length !== copies.length) return [];
  const suspects = [...originals.keys()].filter((at) => {
    const box = page.boxOf(originals[at]);
    const isVisible = box[0] < box[2] && box[1] < box[3];
    return isVisible && differences.some((difference) => overlaps(difference, box));
  });
  const boxes = suspects.map((at) => page.boxOf(originals[at]));
  const renderEach = (on: PageObjects, candidates: number[]) => {
    const renderings: Rendering[] = [];
    const chosen = suspects.map((at) => candidates[at]);
    on.renderer.forEachAlone(on.all(), chosen, () => {
      renderings.push(on.renderer.preview(boxes[renderings.length], backdrop));
    });
    return renderings;
  };
  const [before, after] = [renderEach(page, originals), renderEach(rewritten, copies)];
  // An object in a hidden layer would become visible as an image.
  const isSeen = ({ pixels }: Rendering) => pixels.some((value, at) => value !== (backdrop >>> ((at % 4) * 8)) % 256);
  return suspects
    .filter((_, index) => isSeen(before[index]) && !isSameRendering(before[index], after[index]))
    .map((at) => objects.indexOf(originals[at]));
}
