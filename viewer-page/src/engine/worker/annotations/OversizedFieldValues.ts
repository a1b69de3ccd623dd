import { PdfAnnotationSubtype, type PdfDocumentObject, type PdfPageObject } from '@embedpdf/models';
import { truncateText } from '../../../annotations/annotationLimits';
import { keyOfPage } from '../openFile';
import { forEachAnnotation, type Pdfium, readFullText, withFormEnvironment, withWideText } from '../pdfium';
import type { ReversibleStep } from './withSteps';

/**
 * PDFium lays out the value of a field when it loads the page with its form, and again when the value changes. Long
 * values would block it, so they are truncated first, inherited ones too. Those that the user hasn't changed are
 * restored while saving.
 */
export class OversizedFieldValues {
  private readonly truncatedPages = new Set<number>();

  constructor(
    private readonly pdfium: Pdfium,
    private readonly file: PdfDocumentObject,
    /** The whole values, by the object number of the field. */
    readonly originals = new Map<number, string>(),
  ) {}

  private forEachField(pageIndex: number, use: (annotation: number) => void) {
    forEachAnnotation(this.pdfium, this.file, pageIndex, (annotation) => {
      if (this.pdfium.raw.FPDFAnnot_GetSubtype(annotation) === PdfAnnotationSubtype.WIDGET) use(annotation);
    });
  }

  /** If the page has fields, truncates those of all other pages, too, because PDFium always reads the whole form. */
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

  /** The saved file gets the whole values. */
  whileSaving(): ReversibleStep {
    return {
      apply: () => this.exchange(truncateText, (whole) => whole),
      undo: () => this.exchange((whole) => whole, truncateText),
    };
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
    withFormEnvironment(this.pdfium, this.file, (form) => {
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
    });
  }
}
