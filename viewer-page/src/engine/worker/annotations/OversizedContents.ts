import { PdfAnnotationSubtype, type PdfDocumentObject } from '@embedpdf/models';
import { truncateText } from '../../../annotations/annotationLimits';
import { indexOfPage } from '../openFile';
import { forEachAnnotation, type Pdfium, readFullEntry, sizeOfEntry, writeEntry } from '../pdfium';
import type { AnnotationNames } from './AnnotationNames';

/** On one page, in bytes as the engine gives them. */
const maxLaidOutBytes = 20_000;

/**
 * Whenever the engine looks at a page's marks, it lays out the words of each for a window of its own that nobody sees. So
 * long words wait here, and stand in the file only while it is written.
 */
export class OversizedContents {
  constructor(
    private readonly pdfium: Pdfium,
    private readonly file: PdfDocumentObject,
    private readonly names: AnnotationNames,
    /** By page and name. */
    readonly originals: Map<number, Map<string, string>>,
  ) {}

  of(pageKey: number, name: string): string | undefined {
    return this.originals.get(pageKey)?.get(name);
  }

  /** The annotation says this from now on. Gives as much of it as the engine may see meanwhile. */
  shorten(pageKey: number, name: string, words: string): string {
    this.originals.get(pageKey)?.delete(name);
    const truncated = truncateText(words);
    if (truncated === words) return words;
    this.originals.set(pageKey, (this.originals.get(pageKey) ?? new Map()).set(name, words));
    return truncated;
  }

  truncatePage(pageKey: number) {
    const { raw } = this.pdfium;
    const onPage = this.originals.get(pageKey) ?? new Map<string, string>();
    let room = maxLaidOutBytes;
    forEachAnnotation(this.pdfium, this.file, indexOfPage(this.file, pageKey), (annotation) => {
      const size = sizeOfEntry(this.pdfium, annotation, 'Contents');
      // The words of a text are its look, and it has no window.
      if (size === 0 || raw.FPDFAnnot_GetSubtype(annotation) === PdfAnnotationSubtype.FREETEXT) return;
      const laidOut = size + sizeOfEntry(this.pdfium, annotation, 'T');
      if (laidOut <= room) {
        room -= laidOut;
        return;
      }
      if (onPage.size === 0) this.names.ensureUniqueNames();
      onPage.set(this.names.of(annotation), readFullEntry(this.pdfium, annotation, 'Contents'));
      writeEntry(this.pdfium, annotation, 'Contents', '');
    });
    if (onPage.size > 0) this.originals.set(pageKey, onPage);
  }

  /** Gives the keys of the pages from which they are to be taken again. */
  restore(): number[] {
    const pages = [...this.originals];
    this.originals.clear();
    for (const [pageKey, onPage] of pages) {
      forEachAnnotation(this.pdfium, this.file, indexOfPage(this.file, pageKey), (annotation) => {
        const words = onPage.get(this.names.of(annotation));
        if (words !== undefined) writeEntry(this.pdfium, annotation, 'Contents', words);
      });
    }
    return pages.map(([pageKey]) => pageKey);
  }
}
