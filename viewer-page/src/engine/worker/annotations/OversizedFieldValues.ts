import { PdfAnnotationSubtype, type PdfDocumentObject, type PdfPageObject } from '@embedpdf/models';
import { truncateText } from '../../../annotations/annotationLimits';
import { keyOfPage } from '../openFile';
import { documentPointer, forEachAnnotation, type Pdfium, readFullText, withWideText } from '../pdfium';

/**
 * The engine lays out what stands in a field as soon as it loads the page for a form, and again when the field is given
 * something else. So what it would never be done with is cut before, also where the field has it from the one above. What
 * nobody changed stands whole in the file while it is written.
 */
export class OversizedFieldValues {
  private readonly truncatedPages = new Set<number>();

  constructor(
    private readonly pdfium: Pdfium,
    private readonly file: PdfDocumentObject,
    /** By the field's object. */
    readonly originals = new Map<number, string>(),
  ) {}

  private forEachField(pageIndex: number, use: (annotation: number) => void) {
    forEachAnnotation(this.pdfium, this.file, pageIndex, (annotation) => {
      if (this.pdfium.raw.FPDFAnnot_GetSubtype(annotation) === PdfAnnotationSubtype.WIDGET) use(annotation);
    });
  }

  /** The first page with a field brings all others along: the engine reads the whole form every time. */
  truncatePage(pageKey: number, pageIndex: number) {
    if (this.truncatedPages.has(pageKey)) return;
    let hasFields = false;
    this.forEachField(pageIndex, () => {
      hasFields = true;
    });
    if (!hasFields) return;
    const pages = this.file.pages.filter((page) => !this.truncatedPages.has(keyOfPage(page)));
    for (const page of pages) this.truncatedPages.add(keyOfPage(page));
    this.change(pages, (value, field) => {
      const truncated = truncateText(value);
      if (truncated !== value) this.originals.set(field, value);
      return truncated;
    });
  }

  /** Before the file is written. */
  restore() {
    this.exchange(truncateText, (whole) => whole);
  }

  truncateAgain() {
    this.exchange((whole) => whole, truncateText);
  }

  private exchange(present: (whole: string) => string, next: (whole: string) => string) {
    if (this.originals.size === 0) return;
    this.change(this.file.pages, (value, field) => {
      const original = this.originals.get(field);
      return original !== undefined && value === present(original) ? next(original) : value;
    });
  }

  private change(pages: PdfPageObject[], nextValue: (value: string, field: number) => string) {
    const { raw } = this.pdfium;
    const info = raw.PDFiumExt_OpenFormFillInfo();
    const form = raw.PDFiumExt_InitFormFillEnvironment(documentPointer(this.pdfium, this.file), info);
    for (const page of pages) {
      this.forEachField(page.index, (annotation) => {
        const value = readFullText(this.pdfium, (text, size) =>
          raw.EPDFAnnot_GetFormFieldRawValue(form, annotation, text, size),
        );
        const next = nextValue(value, raw.EPDFAnnot_GetFormFieldObjectNumber(form, annotation));
        if (next === value) return;
        withWideText(this.pdfium, next, (text) => raw.EPDFAnnot_SetFormFieldValue(form, annotation, text));
      });
    }
    raw.PDFiumExt_ExitFormFillEnvironment(form);
    raw.PDFiumExt_CloseFormFillInfo(info);
  }
}
