import { type PdfDocumentObject, PDF_FORM_FIELD_TYPE as Type } from '@embedpdf/models';
import { type Box, inflate, overlaps } from '../../../view/pageSpace';
import type { RedactedArea } from '../../protocol';
import type { FileAnnotations } from '../annotations/FileAnnotations';
import { indexOfPage, keyOfPage } from '../openFile';
import { PhraseMatcher } from '../PhraseMatcher';
import { forEachAnnotation, type Pdfium, readWideText, releasePageHandles, withMemory, withPage } from '../pdfium';
import { PageCopies } from './pageContent/PageCopies';
import { prepareForRedaction } from './prepareForRedaction';
import { redactDocumentInfo, redactOutline, textUnder } from './redactedText';
import { restoreAppearance } from './restoreAppearance';

const checkable = new Set([Type.CHECKBOX, Type.RADIOBUTTON]);
const fillable = new Set([...checkable, Type.TEXTFIELD, Type.COMBOBOX]);
/** Their widgets show data of the field itself: the signature, or all options. */
const telling = new Set([Type.SIGNATURE, Type.LISTBOX]);

/**
 * Removes everything under the areas from the file and paints them black. `original` is the same file, to compare the
 * pages with. `values` are those of the fields that were cleared there. Returns all redacted text.
 */
export function redactPages(
  pdfium: Pdfium,
  file: PdfDocumentObject,
  original: number,
  annotations: FileAnnotations,
  areas: RedactedArea[],
  values: string[],
): string[] {
  const pages = new Map<number, { boxes: Box[]; words: string[] }>();
  for (const { pageKey, boxes } of areas) {
    const pageIndex = indexOfPage(file, pageKey);
    if (pageIndex < 0 || boxes.length === 0) continue;
    const page = pages.get(pageIndex) ?? { boxes: [], words: [] };
    page.words.push(...textUnder(pdfium, file, pageIndex, boxes));
    page.boxes.push(...boxes);
    pages.set(pageIndex, page);
  }
  const gone = [...values.filter((value) => value.trim()), ...[...pages.values()].flatMap(({ words }) => words)];
  const matcher = new PhraseMatcher(gone);
  redactOutline(pdfium, file, pages);
  for (const [pageIndex, { boxes }] of pages) {
    removeAnnotations(pdfium, file, annotations, pageIndex, boxes);
    const copies = new PageCopies(pdfium, file, pageIndex, boxes);
    copies.withCopy((expected) => {
      expected.removeRedactedText();
      const changed = copies.withCopy((page) => {
        const affected = prepareForRedaction(copies, page);
        removeAlternativeText(pdfium, page.pagePtr, matcher);
        page.redact();
        pdfium.raw.FPDFPage_GenerateContent(page.pagePtr);
        return affected;
      });
      // The pixels at the edge of an image's redacted part take on colours from both sides.
      restoreAppearance(copies, expected, [...boxes.map((box) => inflate(box, 0.5)), ...changed]);
    }, original);
  }
  redactDocumentInfo(pdfium, file, matcher);
  // Cached pages still contain the old text.
  releasePageHandles(pdfium, file);
  return gone;
}

/** Removes alternative text that repeats redacted text, even if it also describes content that stays. */
function removeAlternativeText(pdfium: Pdfium, pagePtr: number, words: PhraseMatcher) {
  const { raw } = pdfium;
  for (let index = 0; index < raw.FPDFPage_CountObjects(pagePtr); index++) {
    const object = raw.FPDFPage_GetObject(pagePtr, index);
    for (let at = 0; at < raw.FPDFPageObj_CountMarks(object); at++) {
      const contentMark = raw.FPDFPageObj_GetMark(object, at);
      for (let parameter = raw.FPDFPageObjMark_CountParams(contentMark) - 1; parameter >= 0; parameter--) {
        const name = readSized(pdfium, (pointer, size, length) =>
          raw.FPDFPageObjMark_GetParamKey(contentMark, parameter, pointer, size, length),
        );
        const text = readSized(pdfium, (pointer, size, length) =>
          raw.FPDFPageObjMark_GetParamStringValue(contentMark, name, pointer, size, length),
        );
        if (words.matches(text)) raw.FPDFPageObjMark_RemoveParam(object, contentMark, name);
      }
    }
  }
}

/** For functions that return the length of a text in a separate parameter. */
const readSized = (pdfium: Pdfium, read: (pointer: number, size: number, length: number) => boolean) =>
  readWideText(pdfium, (pointer, size) =>
    withMemory(pdfium, 4, (length) => (read(pointer, size, length) ? pdfium.raw.pdfium.getValue(length, 'i32') : 0)),
  );

/**
 * Removes annotations that are only partly under an area, too: comments, links and signatures may repeat redacted text.
 */
function removeAnnotations(
  pdfium: Pdfium,
  file: PdfDocumentObject,
  annotations: FileAnnotations,
  pageIndex: number,
  boxes: Box[],
) {
  const { raw } = pdfium;
  const isTouched = (annotation: number) => {
    const frame = annotations.frameOf(annotation);
    return boxes.some((area) => overlaps(area, frame));
  };
  /** Fields that the user can fill in again. They are already cleared. */
  const stays = new Set<number>();
  withPage(pdfium, file, pageIndex, (page) =>
    page.withFormHandle((form) =>
      forEachAnnotation(pdfium, file, pageIndex, (annotation) => {
        if (!isTouched(annotation)) return;
        const type = raw.FPDFAnnot_GetFormFieldType(form, annotation);
        // The field may be an object of its own, apart from its widget.
        if (telling.has(type)) annotations.removed.add(raw.EPDFAnnot_GetFormFieldObjectNumber(form, annotation));
        if (!fillable.has(type)) return;
        stays.add(raw.EPDFAnnot_GetObjectNumber(annotation));
        if (checkable.has(type)) return;
        // The old appearance may show more than the field value.
        raw.FPDFAnnot_SetAP(annotation, 0, 0);
        raw.EPDFAnnot_GenerateFormFieldAP(annotation);
      }),
    ),
  );
  annotations.removeWhere(
    keyOfPage(file.pages[pageIndex]),
    (annotation) => isTouched(annotation) && !stays.has(raw.EPDFAnnot_GetObjectNumber(annotation)),
  );
}
