import { PDF_FORM_FIELD_FLAG as Flag, PdfAnnotationSubtype, type PdfDocumentObject } from '@embedpdf/models';
import { indexOfPage } from '../openFile';
import { forEachAnnotation, type Pdfium, readFilled, withFloats, withPage } from '../pdfium';
import type { ReversibleStep } from './withSteps';

/** PDFium adds this key to annotations for which it has generated an appearance. */
const generatedAppearanceKey = 'PDFIUM_HasGeneratedAP';
const blank = 0x20;
/** The other modes are for a pressed button and for one under the pointer. */
const normalAppearance = 1;

/**
 * Annotations without an appearance stream in the file. PDFium generates one when it renders them, and may change their
 * `Rect` to fit. Saved files must contain neither.
 */
export class GeneratedAppearances {
  /** The `Rect` that each has in the file, by object number. */
  private readonly frames = new Map<number, number[]>();
  private readonly recordedPages = new Set<number>();

  constructor(
    private readonly pdfium: Pdfium,
    private readonly file: PdfDocumentObject,
  ) {}

  /** Call this before the page is rendered or read for the first time. */
  recordFrames(pageKey: number, onRecorded: (annotation: number) => void) {
    const pageIndex = indexOfPage(this.file, pageKey);
    if (pageIndex < 0) return;
    this.recordedPages.add(pageKey);
    forEachAnnotation(this.pdfium, this.file, pageIndex, (annotation) => {
      if (this.hasAppearance(annotation)) return;
      this.recordFrame(annotation);
      onRecorded(annotation);
    });
  }

  /** Uses the present `Rect` unless an earlier one is given. */
  recordFrame(annotation: number, frame = this.statedFrame(annotation)) {
    const number = this.pdfium.raw.EPDFAnnot_GetObjectNumber(annotation);
    if (number && frame.length > 0) this.frames.set(number, frame);
  }

  /** The saved file will contain the present appearance. */
  keep(annotation: number) {
    this.frames.delete(this.pdfium.raw.EPDFAnnot_GetObjectNumber(annotation));
  }

  private hasAppearance(annotation: number) {
    return (this.pdfium.raw.EPDFAnnot_GetAvailableAppearanceModes(annotation) & normalAppearance) !== 0;
  }

  private statedFrame(annotation: number) {
    return readFilled(this.pdfium, 4, (pointer) => this.pdfium.raw.FPDFAnnot_GetRect(annotation, pointer));
  }

  /**
   * Annotations written inline in the page have no object number until PDFium loads all annotations of the page. That
   * also generates appearances, so the frames are read before and recorded after.
   */
  assignObjectNumbers(pageIndex: number) {
    /** By position in the page's `Annots`. */
    const frames = new Map<number, number[]>();
    forEachAnnotation(this.pdfium, this.file, pageIndex, (annotation, at) => {
      if (!this.hasAppearance(annotation)) frames.set(at, this.statedFrame(annotation));
    });
    withPage(this.pdfium, this.file, pageIndex, (page) => page.withFormHandle(() => undefined));
    forEachAnnotation(this.pdfium, this.file, pageIndex, (annotation, at) =>
      this.recordFrame(annotation, frames.get(at) ?? []),
    );
  }

  /** The `Rect` in the file; undefined if the file has an appearance for the annotation. */
  frameOf(annotation: number): number[] | undefined {
    return this.frames.get(this.pdfium.raw.EPDFAnnot_GetObjectNumber(annotation));
  }

  restoreFrame(annotation: number) {
    const frame = this.frameOf(annotation);
    if (frame) withFloats(this.pdfium, frame, (pointer) => this.pdfium.raw.FPDFAnnot_SetRect(annotation, pointer));
  }

  /** Blanks out PDFium's key in a written file, so that no other byte moves. */
  withoutKeys(written: Uint8Array<ArrayBuffer>) {
    if (this.frames.size === 0) return written;
    const entry = `/${generatedAppearanceKey} true`;
    const text = new TextDecoder('latin1').decode(written);
    for (let at = text.indexOf(entry); at >= 0; at = text.indexOf(entry, at + 1)) {
      written.fill(blank, at, at + entry.length);
    }
    return written;
  }

  private forEachFramed(use: (annotation: number, pageIndex: number) => void) {
    for (const pageKey of this.recordedPages) {
      const pageIndex = indexOfPage(this.file, pageKey);
      if (pageIndex < 0) continue;
      forEachAnnotation(this.pdfium, this.file, pageIndex, (annotation) => {
        if (this.frameOf(annotation)) use(annotation, pageIndex);
      });
    }
  }

  /** A read-only field. With PDFium's appearance, it would be printed like a control on the screen. */
  private isFixedField(annotation: number, pageIndex: number): boolean {
    const { raw } = this.pdfium;
    if (raw.FPDFAnnot_GetSubtype(annotation) !== PdfAnnotationSubtype.WIDGET) return false;
    if (!raw.FPDFAnnot_HasKey(annotation, 'AP')) return false;
    return withPage(this.pdfium, this.file, pageIndex, (page) =>
      page.withFormHandle((form) => (raw.FPDFAnnot_GetFormFieldFlags(form, annotation) & Flag.READONLY) !== 0),
    );
  }

  /**
   * The saved file gets neither generated appearances nor the frames that were changed for them. PDFium generates the
   * appearance of an annotation again when it renders it, but that of a field only once: `undo` has to do that.
   */
  whileSaving(): ReversibleStep {
    const { raw } = this.pdfium;
    const fields = new Set<number>();
    const isFixed = (annotation: number) => fields.has(raw.EPDFAnnot_GetObjectNumber(annotation));
    return {
      apply: () => {
        // Find all fields first: reading their flags generates the appearances of all annotations on the page.
        this.forEachFramed((annotation, pageIndex) => {
          if (this.isFixedField(annotation, pageIndex)) fields.add(raw.EPDFAnnot_GetObjectNumber(annotation));
        });
        this.forEachFramed((annotation) => {
          const isGenerated = raw.FPDFAnnot_HasKey(annotation, generatedAppearanceKey);
          if (isGenerated || isFixed(annotation)) raw.FPDFAnnot_SetAP(annotation, 0, 0);
          if (isGenerated) this.restoreFrame(annotation);
        });
      },
      undo: () =>
        this.forEachFramed((annotation) => {
          if (isFixed(annotation)) raw.EPDFAnnot_GenerateFormFieldAP(annotation);
        }),
    };
  }
}
