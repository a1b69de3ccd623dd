import { PdfAnnotationSubtype, type PdfDocumentObject } from '@embedpdf/models';
import { truncateText } from '../../../annotations/annotationLimits';
import { indexOfPage } from '../openFile';
import { forEachAnnotation, type Pdfium, readFullEntry, sizeOfEntry, writeEntry } from '../pdfium';
import type { AnnotationNames } from './AnnotationNames';
import type { ReversibleStep } from './withSteps';

/** For all annotations of a page together, in bytes of UTF-16. */
const maxLaidOutBytes = 20_000;

/**
 * PDFium lays out every annotation's `Contents` for a popup that is never shown. Long ones would block it, so they are
 * kept here and restored only while saving.
 */
export class OversizedContents {
  constructor(
    private readonly pdfium: Pdfium,
    private readonly file: PdfDocumentObject,
    private readonly names: AnnotationNames,
    /** The whole texts, by page key and name. */
    readonly originals: Map<number, Map<string, string>>,
  ) {}

  of(pageKey: number, name: string): string | undefined {
    return this.originals.get(pageKey)?.get(name);
  }

  /** Sets the text of an annotation. Returns as much of it as may be written into the open file. */
  shorten(pageKey: number, name: string, words: string): string {
    this.originals.get(pageKey)?.delete(name);
    const truncated = truncateText(words);
    if (truncated === words) return words;
    this.originals.set(pageKey, (this.originals.get(pageKey) ?? new Map()).set(name, words));
    return truncated;
  }

  forget(pageKey: number, name: string) {
    this.originals.get(pageKey)?.delete(name);
  }

  truncatePage(pageKey: number) {
    const { raw } = this.pdfium;
    const onPage = this.originals.get(pageKey) ?? new Map<string, string>();
    let room = maxLaidOutBytes;
    forEachAnnotation(this.pdfium, this.file, indexOfPage(this.file, pageKey), (annotation) => {
      const size = sizeOfEntry(this.pdfium, annotation, 'Contents');
      // The text of a free text annotation is what the page shows, and it has no popup.
      if (size === 0 || raw.FPDFAnnot_GetSubtype(annotation) === PdfAnnotationSubtype.FREETEXT) return;
      const laidOut = size + sizeOfEntry(this.pdfium, annotation, 'T');
      if (laidOut <= room) {
        room -= laidOut;
        return;
      }
      if (onPage.size === 0) this.names.ensureUniqueNames();
      const name = this.names.of(annotation);
      // Don't overwrite a known text: the open file may contain only its beginning.
      if (!onPage.has(name)) onPage.set(name, readFullEntry(this.pdfium, annotation, 'Contents'));
      writeEntry(this.pdfium, annotation, 'Contents', '');
    });
    if (onPage.size > 0) this.originals.set(pageKey, onPage);
  }

  /** The saved file gets the whole texts. */
  whileSaving(): ReversibleStep {
    return {
      apply: () => {
        for (const [pageKey, onPage] of this.originals) this.restorePage(pageKey, onPage);
      },
      undo: () => {
        for (const pageKey of this.originals.keys()) this.truncatePage(pageKey);
      },
    };
  }

  private restorePage(pageKey: number, onPage: ReadonlyMap<string, string>) {
    forEachAnnotation(this.pdfium, this.file, indexOfPage(this.file, pageKey), (annotation) => {
      const text = onPage.get(this.names.of(annotation));
      if (text !== undefined) writeEntry(this.pdfium, annotation, 'Contents', text);
    });
  }
}
