import { PdfAnnotationSubtype, type PdfDocumentObject } from '@embedpdf/models';
import { boundedWords } from '../../annotations/markBounds';
import { keyOfPage } from './openFile';
import { documentPointer, forEachAnnotation, type Pdfium, readFullText, withWideText } from './pdfium';

/**
 * The engine lays out what stands in a field as soon as it loads the page for a form, and again when the field is given
 * something else. So what it would never be done with is cut before, also where the field has it from the one above.
 */
export class EndlessAnswers {
  private readonly boundedPages = new Set<number>();

  constructor(
    private readonly pdfium: Pdfium,
    private readonly file: PdfDocumentObject,
  ) {}

  private forEachField(pageIndex: number, use: (annotation: number) => void) {
    forEachAnnotation(this.pdfium, this.file, pageIndex, (annotation) => {
      if (this.pdfium.raw.FPDFAnnot_GetSubtype(annotation) === PdfAnnotationSubtype.WIDGET) use(annotation);
    });
  }

  /** The first page with a field brings all others along: the engine reads the whole form every time. */
  bound(pageKey: number, pageIndex: number) {
    if (this.boundedPages.has(pageKey)) return;
    let hasFields = false;
    this.forEachField(pageIndex, () => {
      hasFields = true;
    });
    if (!hasFields) return;
    const { raw } = this.pdfium;
    const info = raw.PDFiumExt_OpenFormFillInfo();
    const form = raw.PDFiumExt_InitFormFillEnvironment(documentPointer(this.pdfium, this.file), info);
    for (const page of this.file.pages) {
      if (this.boundedPages.has(keyOfPage(page))) continue;
      this.boundedPages.add(keyOfPage(page));
      this.forEachField(page.index, (annotation) => this.boundField(form, annotation));
    }
    raw.PDFiumExt_ExitFormFillEnvironment(form);
    raw.PDFiumExt_CloseFormFillInfo(info);
  }

  private boundField(form: number, annotation: number) {
    const { raw } = this.pdfium;
    const value = readFullText(this.pdfium, (text, size) =>
      raw.EPDFAnnot_GetFormFieldRawValue(form, annotation, text, size),
    );
    const bounded = boundedWords(value);
    if (bounded === value) return;
    withWideText(this.pdfium, bounded, (text) => raw.EPDFAnnot_SetFormFieldValue(form, annotation, text));
  }
}
