import { PageObjectType } from '../../pdfium';
import type { PageObjects } from './PageObjects';

const invisibleTextMode = 3;

/** Replaces form XObjects under redacted areas by the objects in them. */
export function flattenForms(page: PageObjects) {
  const { raw } = page.pdfium;
  for (let index = 0; index < raw.FPDFPage_CountObjects(page.pagePtr); index++) {
    const form = raw.FPDFPage_GetObject(page.pagePtr, index);
    if (!page.isFormInRedactedArea(form)) continue;
    const objects = page.detachFromForm(form);
    page.remove([form]);
    page.insert(index, objects);
    // The first of the objects may be a form, too.
    index--;
  }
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
