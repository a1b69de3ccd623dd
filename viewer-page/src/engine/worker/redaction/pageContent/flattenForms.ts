import { isFlat } from '../../../../view/pageSpace';
import { PageObjectType } from '../../pdfium';
import { matrixOf } from '../../vectorPaths';
import { hasPattern, mayHavePattern } from './objectEffects';
import type { PageObjects } from './PageObjects';

const invisibleTextMode = 3;

/**
 * Replaces form XObjects under redacted areas by the objects in them. `shouldFlatten` gets their numbers in the order
 * in which they are found, forms within flattened ones included. Returns how many were found.
 */
export function flattenForms(page: PageObjects, shouldFlatten: (form: number) => boolean): number {
  const { raw } = page.pdfium;
  let count = 0;
  for (let index = 0; index < raw.FPDFPage_CountObjects(page.pagePtr); index++) {
    const form = raw.FPDFPage_GetObject(page.pagePtr, index);
    if (!page.isFormInRedactedArea(form) || !shouldFlatten(count++)) continue;
    const objects = takeObjectsOut(page, form);
    page.remove([form]);
    page.insert(index, objects);
    // The first of the objects may be a form, too.
    index--;
  }
  return count;
}

/** Objects that would look different without the form are returned as images. */
function takeObjectsOut(page: PageObjects, form: number): number[] {
  const { raw } = page.pdfium;
  const matrix = matrixOf(page.pdfium, form);
  const objects = page.inForm(form);
  // Patterns are positioned relative to the form, and transparency may be defined in its resources.
  const mayDependOnForm = objects.filter(
    (object) =>
      page.typeOf(object) !== PageObjectType.form &&
      !isFlat(page.boxOf(object, matrix)) &&
      (raw.FPDFPageObj_HasTransparency(object) || mayHavePattern(page, object)),
  );
  const images = new Map<number, number>();
  const renderIfDependent = (object: number) => {
    const box = page.boxOf(object, matrix);
    const dependsOnForm = raw.FPDFPageObj_HasTransparency(object) || hasPattern(page, object, box);
    if (dependsOnForm) images.set(object, page.images.render(box));
  };
  if (mayDependOnForm.length > 0) {
    page.images.limitResolutionFor(mayDependOnForm.map((object) => page.boxOf(object, matrix)));
    page.renderer.forEachAlone(page.all(), [form], () =>
      page.renderer.forEachAlone(objects, mayDependOnForm, renderIfDependent),
    );
  }
  return page.detachFromForm(form).flatMap((object) => {
    const image = images.get(object);
    return image ? [image, ...toInvisibleText(page, object)] : [object];
  });
}

/**
 * Returns the text of an object that is replaced by an image, so that it can still be searched and selected. Destroys
 * the rest of the object, which must not be on the page any more.
 */
export function toInvisibleText(page: PageObjects, object: number): number[] {
  const { raw } = page.pdfium;
  const type = page.typeOf(object);
  if (type === PageObjectType.text) {
    raw.FPDFTextObj_SetTextRenderMode(object, invisibleTextMode);
    return [object];
  }
  const texts =
    type === PageObjectType.form ? page.detachFromForm(object).flatMap((part) => toInvisibleText(page, part)) : [];
  raw.FPDFPageObj_Destroy(object);
  return texts;
}
