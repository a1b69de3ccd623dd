import { PdfAnnotationSubtype, type PdfDocumentObject } from '@embedpdf/models';
import { documentPointer, type Pdfium } from './pdfium';

/** Goes through the pages without parsing them. */
function* widgetsOf(pdfium: Pdfium, file: PdfDocumentObject, pageIndex: number): Generator<number> {
  const { raw } = pdfium;
  const document = documentPointer(pdfium, file);
  const count = raw.EPDFPage_GetAnnotCountRaw(document, pageIndex);
  for (let index = 0; index < count; index++) {
    const annotation = raw.EPDFPage_GetAnnotRaw(document, pageIndex, index);
    if (!annotation) continue;
    if (raw.FPDFAnnot_GetSubtype(annotation) === PdfAnnotationSubtype.WIDGET) yield annotation;
    raw.FPDFPage_CloseAnnot(annotation);
  }
}

export function countFields(pdfium: Pdfium, file: PdfDocumentObject): number {
  let count = 0;
  for (const { index } of file.pages) for (const _widget of widgetsOf(pdfium, file, index)) count++;
  return count;
}
