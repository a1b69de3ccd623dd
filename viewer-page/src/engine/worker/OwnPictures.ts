import type { PdfDocumentObject } from '@embedpdf/models';
import { indexOfPage } from './openFile';
import { forEachAnnotation, type Pdfium, readFloats, withMemory } from './pdfium';

/** The engine's mark on annotations that it made a picture for. */
const ownPicture = 'PDFIUM_HasGeneratedAP';

/**
 * Annotations that the file gives no picture. The engine makes one for whatever it draws, and may move the frame for it;
 * saved files are to have neither.
 */
export class OwnPictures {
  /** Where they lie in the file, by their object's number. */
  private readonly frames = new Map<number, number[]>();
  private readonly notedPages = new Set<number>();

  constructor(
    private readonly pdfium: Pdfium,
    private readonly file: PdfDocumentObject,
  ) {}

  /** Before the page is drawn or read for the first time. */
  noteFrames(pageKey: number) {
    const pageIndex = indexOfPage(this.file, pageKey);
    if (pageIndex < 0 || this.notedPages.has(pageKey)) return;
    this.notedPages.add(pageKey);
    const { raw } = this.pdfium;
    forEachAnnotation(this.pdfium, this.file, pageIndex, (annotation) => {
      const number = raw.EPDFAnnot_GetObjectNumber(annotation);
      if (!number || raw.FPDFAnnot_HasKey(annotation, 'AP')) return;
      withMemory(this.pdfium, 16, (pointer) => {
        if (!raw.FPDFAnnot_GetRect(annotation, pointer)) return;
        this.frames.set(number, readFloats(this.pdfium, pointer, 4));
      });
    });
  }

  /** Whether the engine decides how the annotation looks. */
  isFor(annotation: number): boolean {
    return this.frames.has(this.pdfium.raw.EPDFAnnot_GetObjectNumber(annotation));
  }

  /** What nobody touched goes into the file as it came; the engine makes its own pictures anew when it draws. */
  drop() {
    const { raw } = this.pdfium;
    for (const pageKey of this.notedPages) {
      const pageIndex = indexOfPage(this.file, pageKey);
      if (pageIndex < 0) continue;
      forEachAnnotation(this.pdfium, this.file, pageIndex, (annotation) => {
        const frame = this.frames.get(raw.EPDFAnnot_GetObjectNumber(annotation));
        if (!frame || !raw.FPDFAnnot_HasKey(annotation, ownPicture)) return;
        raw.FPDFAnnot_SetAP(annotation, 0, 0);
        withMemory(this.pdfium, 16, (pointer) => {
          for (const [index, side] of frame.entries()) raw.pdfium.setValue(pointer + index * 4, side, 'float');
          raw.FPDFAnnot_SetRect(annotation, pointer);
        });
      });
    }
  }
}
