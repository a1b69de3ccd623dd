import { PDF_FORM_FIELD_FLAG as Flag, PdfAnnotationSubtype, type PdfDocumentObject } from '@embedpdf/models';
import { indexOfPage } from '../openFile';
import { forEachAnnotation, type Pdfium, readFilled, withFloats, withPage } from '../pdfium';

/** The engine's mark on annotations that it made a picture for. */
const generatedAppearanceKey = 'PDFIUM_HasGeneratedAP';
/** Others are for when it is pressed or pointed at. */
const normalAppearance = 1;

/**
 * Annotations that the file gives no picture. The engine makes one for whatever it draws, and may move the frame for it;
 * saved files are to have neither.
 */
export class GeneratedAppearances {
  /** Where they lie in the file, by their object's number. */
  private readonly frames = new Map<number, number[]>();
  private readonly recordedPages = new Set<number>();

  constructor(
    private readonly pdfium: Pdfium,
    private readonly file: PdfDocumentObject,
  ) {}

  /** Before the page is drawn or read for the first time. */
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

  /** As it is stated now, or was before. */
  recordFrame(annotation: number, frame = this.statedFrame(annotation)) {
    const number = this.pdfium.raw.EPDFAnnot_GetObjectNumber(annotation);
    if (number && frame.length > 0) this.frames.set(number, frame);
  }

  private hasAppearance(annotation: number) {
    return (this.pdfium.raw.EPDFAnnot_GetAvailableAppearanceModes(annotation) & normalAppearance) !== 0;
  }

  private statedFrame(annotation: number) {
    return readFilled(this.pdfium, 4, (pointer) => this.pdfium.raw.FPDFAnnot_GetRect(annotation, pointer));
  }

  /**
   * What stands in the page itself gets a number once the engine looks at all that lies there. By then it has drawn it, and
   * may have moved its frame.
   */
  assignObjectNumbers(pageIndex: number) {
    /** By their place in the page's list. */
    const frames = new Map<number, number[]>();
    forEachAnnotation(this.pdfium, this.file, pageIndex, (annotation, at) => {
      if (!this.hasAppearance(annotation)) frames.set(at, this.statedFrame(annotation));
    });
    withPage(this.pdfium, this.file, pageIndex, (page) => page.withFormHandle(() => undefined));
    forEachAnnotation(this.pdfium, this.file, pageIndex, (annotation, at) =>
      this.recordFrame(annotation, frames.get(at) ?? []),
    );
  }

  /** As the file states it; nothing where the file has a picture. */
  frameOf(annotation: number): number[] | undefined {
    return this.frames.get(this.pdfium.raw.EPDFAnnot_GetObjectNumber(annotation));
  }

  restoreFrame(annotation: number) {
    const frame = this.frameOf(annotation);
    if (frame) withFloats(this.pdfium, frame, (pointer) => this.pdfium.raw.FPDFAnnot_SetRect(annotation, pointer));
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

  /** A field that nobody can fill in. With the engine's picture it would be printed like a control of the screen. */
  private isFixedField(annotation: number, pageIndex: number): boolean {
    const { raw } = this.pdfium;
    if (raw.FPDFAnnot_GetSubtype(annotation) !== PdfAnnotationSubtype.WIDGET) return false;
    if (!raw.FPDFAnnot_HasKey(annotation, 'AP')) return false;
    return withPage(this.pdfium, this.file, pageIndex, (page) =>
      page.withFormHandle((form) => (raw.FPDFAnnot_GetFormFieldFlags(form, annotation) & Flag.READONLY) !== 0),
    );
  }

  /**
   * What nobody touched goes into the file as it came. The engine makes its own pictures anew when it draws, but those of
   * fields only once: the given function brings them back.
   */
  remove(): () => void {
    const { raw } = this.pdfium;
    const fields = new Set<number>();
    const isFixed = (annotation: number) => fields.has(raw.EPDFAnnot_GetObjectNumber(annotation));
    // First of all: asked for a field, the engine draws everything that lies beside it.
    this.forEachFramed((annotation, pageIndex) => {
      if (this.isFixedField(annotation, pageIndex)) fields.add(raw.EPDFAnnot_GetObjectNumber(annotation));
    });
    this.forEachFramed((annotation) => {
      const isOwn = raw.FPDFAnnot_HasKey(annotation, generatedAppearanceKey);
      if (isOwn || isFixed(annotation)) raw.FPDFAnnot_SetAP(annotation, 0, 0);
      if (isOwn) this.restoreFrame(annotation);
    });
    return () =>
      this.forEachFramed((annotation) => {
        if (isFixed(annotation)) raw.EPDFAnnot_GenerateFormFieldAP(annotation);
      });
  }
}
