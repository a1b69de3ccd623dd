import type { PdfDocumentObject } from '@embedpdf/models';
import type { Box } from '../../../view/pageSpace';
import type { Pdfium } from '../pdfium';
import { isSameRendering } from './pageContent/compareRenderings';
import { flattenForms } from './pageContent/flattenForms';
import { PageCopies } from './pageContent/PageCopies';
import type { PageObjects } from './pageContent/PageObjects';
import { rasterizeObjects } from './pageContent/rasterizeObjects';

/** Each attempt writes and renders the whole page. */
const maxAttempts = 8;

/**
 * Changes the objects of a page so that PDFium can redact it without doing damage.
 *
 * PDFium writes the whole page again when it redacts something, and damages some objects that it renders well:
 * shadings, patterns, masks, CMYK colours and forms with a matrix. It would also redact an image on all pages that show
 * it, and leave in the file what is seen only through a pattern or mask. So a copy of the page is written first, to
 * find the objects that suffer. These get RGB colours or become images, and forms under the redacted areas are
 * flattened.
 */
export function prepareForRedaction(
  pdfium: Pdfium,
  file: PdfDocumentObject,
  pageIndex: number,
  pagePtr: number,
  areas: Box[],
) {
  const copies = new PageCopies(pdfium, file, pageIndex, areas);
  const page = copies.objectsOf(pagePtr);
  const damaged = copies.findDamaged();
  const stillDamaged = damaged.length > 0 ? copies.findDamaged((copy) => copy.convertColors(copy.at(damaged))) : [];
  const toRasterize = new Set(page.at(stillDamaged));
  page.convertColors(page.at(damaged).filter((object) => !toRasterize.has(object)));
  const shouldFlatten = page.all().some(page.isFormInRedactedArea) ? chooseForms(copies, damaged) : () => false;
  flattenForms(page, shouldFlatten);
  rasterizeObjects(page, toRasterize, (use) =>
    copies.withCopy((copy) => {
      flattenForms(copy, shouldFlatten);
      use(copy);
    }),
  );
}

/**
 * Flattens all forms if the page looks the same afterwards; otherwise tries one form after the other, and flattens
 * those that leave the page as it was. In some forms, objects would shine through each other or lose the mask that they
 * share.
 */
function chooseForms(copies: PageCopies, damaged: number[]): (form: number) => boolean {
  // Damaged objects would make every comparison fail.
  const removeDamaged = (copy: PageObjects) => copy.remove(copy.at(damaged));
  const original = copies.withCopy((copy) => {
    removeDamaged(copy);
    return copy.renderer.preview();
  });
  const tryFlattening = (shouldFlatten: (form: number) => boolean) => {
    let formCount = 0;
    const flatten = (copy: PageObjects) => {
      removeDamaged(copy);
      formCount = flattenForms(copy, shouldFlatten);
    };
    const isSame = copies.withRewritten(flatten, ({ renderer }) => isSameRendering(original, renderer.preview()));
    return { formCount, isSame };
  };

  let { formCount, isSame } = tryFlattening(() => true);
  if (isSame) return () => true;
  const choices: boolean[] = [];
  while (choices.length < Math.min(formCount, maxAttempts)) {
    const candidate = choices.length;
    ({ formCount, isSame } = tryFlattening((form) => choices[form] ?? form === candidate));
    // If the previous form isn't flattened, those within it are no longer found, so there may be no candidate left.
    if (candidate < formCount) choices.push(isSame);
  }
  return (form) => choices[form] ?? false;
}
