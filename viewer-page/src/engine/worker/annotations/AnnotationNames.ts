import type { PdfDocumentObject } from '@embedpdf/models';
import { v4 as newName } from 'uuid';
import { indexOfPage } from '../openFile';
import { forEachAnnotation, type Pdfium, readEntry, withAnnotationNamed, withPage, writeEntry } from '../pdfium';

/** From this many on, one pass through the page is faster than searching it for each name. */
const minNamesForOnePass = 20;

/**
 * The names (`NM`) of the annotations in a file. Annotations without one get it from their position in the file, so
 * that all users know them by the same name.
 */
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

  /** Call this before reading the page's links or fields: PDFium gives random names to unnamed annotations then. */
  nameUnnamed(pageIndex: number) {
    forEachAnnotation(this.pdfium, this.file, pageIndex, (annotation, at) => {
      if (!this.of(annotation)) this.set(annotation, `file-${this.fallbackIdOf(annotation, pageIndex, at)}`);
    });
  }

  /** Names unnamed annotations and renames duplicates, in the whole file. Does so only once. */
  ensureUniqueNames() {
    if (this.isComplete) return;
    this.isComplete = true;
    const taken = new Set<string>();
    for (const { index } of this.file.pages) {
      forEachAnnotation(this.pdfium, this.file, index, (annotation, at) => {
        const name = this.of(annotation);
        const fallbackId = this.fallbackIdOf(annotation, index, at);
        const unique = !name ? `file-${fallbackId}` : taken.has(name) ? `${name}-${fallbackId}` : name;
        if (unique !== name) this.set(annotation, unique);
        taken.add(unique);
      });
    }
  }

  /** Renames all annotations of inserted pages: pages copied from this file would bring the same names again. */
  renew(firstPage: number, pageCount: number) {
    for (let index = firstPage; index < firstPage + pageCount; index++) {
      forEachAnnotation(this.pdfium, this.file, index, (annotation) => this.set(annotation, newName()));
    }
  }

  /** Skips names that the page doesn't have. */
  forEachNamed(pageKey: number, names: ReadonlySet<string>, use: (annotation: number, name: string) => void) {
    const { raw } = this.pdfium;
    const pageIndex = indexOfPage(this.file, pageKey);
    if (pageIndex < 0) return;
    withPage(this.pdfium, this.file, pageIndex, ({ pagePtr }) => {
      if (names.size < minNamesForOnePass) {
        for (const name of names) {
          withAnnotationNamed(this.pdfium, pagePtr, name, (annotation) => use(annotation, name));
        }
        return;
      }
      for (let index = raw.FPDFPage_GetAnnotCount(pagePtr) - 1; index >= 0; index--) {
        const annotation = raw.FPDFPage_GetAnnot(pagePtr, index);
        const name = this.of(annotation);
        if (names.has(name)) use(annotation, name);
        raw.FPDFPage_CloseAnnot(annotation);
      }
    });
  }
}
