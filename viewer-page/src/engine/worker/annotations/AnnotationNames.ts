import type { PdfDocumentObject } from '@embedpdf/models';
import { v4 as newName } from 'uuid';
import { forEachAnnotation, type Pdfium, readEntry, writeEntry } from '../pdfium';

/** The names of the annotations in a file. Everybody who opens it must know the nameless by the same one. */
export class AnnotationNames {
  private isComplete = false;

  constructor(
    private readonly pdfium: Pdfium,
    private readonly file: PdfDocumentObject,
  ) {}

  of(annotation: number) {
    return readEntry(this.pdfium, annotation, 'NM');
  }

  private set(annotation: number, name: string) {
    writeEntry(this.pdfium, annotation, 'NM', name);
  }

  private fallbackIdOf(annotation: number, pageIndex: number, at: number) {
    return this.pdfium.raw.EPDFAnnot_GetObjectNumber(annotation) || `${this.file.pages[pageIndex].objectNumber}-${at}`;
  }

  /** Before the page's links or fields are read: the engine would make up names while it does. */
  nameUnnamed(pageIndex: number) {
    forEachAnnotation(this.pdfium, this.file, pageIndex, (annotation, at) => {
      if (!this.of(annotation)) this.set(annotation, `file-${this.fallbackIdOf(annotation, pageIndex, at)}`);
    });
  }

  /** Afterwards each has a name of its own, and so has whatever is added. */
  ensureUniqueNames() {
    if (this.isComplete) return;
    this.isComplete = true;
    const taken = new Set<string>();
    for (const { index } of this.file.pages) {
      forEachAnnotation(this.pdfium, this.file, index, (annotation, at) => {
        const name = this.of(annotation);
        const place = this.fallbackIdOf(annotation, index, at);
        const unique = !name ? `file-${place}` : taken.has(name) ? `${name}-${place}` : name;
        if (unique !== name) this.set(annotation, unique);
        taken.add(unique);
      });
    }
  }

  /** Pages that were added bring names along; those of a copy of this file would be here twice. */
  renew(firstPage: number, pageCount: number) {
    for (let index = firstPage; index < firstPage + pageCount; index++) {
      forEachAnnotation(this.pdfium, this.file, index, (annotation) => this.set(annotation, newName()));
    }
  }
}
