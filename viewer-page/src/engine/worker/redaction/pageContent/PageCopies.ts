import type { PdfDocumentObject } from '@embedpdf/models';
import type { Box } from '../../../../view/pageSpace';
import { pageInfoOf } from '../../openFile';
import { documentPointer, type Pdfium, withMemory } from '../../pdfium';
import { removePathsUnder } from '../../vectorPaths';
import { isSameRendering } from './compareRenderings';
import { findDamagedObjects } from './findDamagedObjects';
import { flattenForms } from './flattenForms';
import { PageObjects } from './PageObjects';

/** Copies of one page, to try changes on before they are made to the page itself. */
export class PageCopies {
  private readonly document: number;
  private readonly visibleBox: Box;
  /** Copies of images without the redacted areas, with the parts of the page that look different for that. */
  readonly redactedImages = new Map<number, Box[]>();

  constructor(
    private readonly pdfium: Pdfium,
    file: PdfDocumentObject,
    private readonly pageIndex: number,
    private readonly redactedAreas: Box[] = [],
  ) {
    const { left, bottom, width, height } = pageInfoOf(file.pages[pageIndex]);
    this.document = documentPointer(pdfium, file);
    this.visibleBox = [left, bottom, left + width, bottom + height];
  }

  private objectsOf = (pagePtr: number, document = this.document) =>
    new PageObjects(this.pdfium, document, pagePtr, this.visibleBox, this.redactedAreas, this.redactedImages);

  /** Calls `use` with a second copy of the page, loaded from the open file or another version of it. */
  withCopy<T>(use: (copy: PageObjects) => T, document = this.document): T {
    return this.withPageOf(document, this.pageIndex, use);
  }

  /** Changes a copy of the page, and calls `use` with what PDFium has written of it. Shows what PDFium loses. */
  withRewritten<T>(change: (copy: PageObjects) => void, use: (rewritten: PageObjects) => T): T {
    return this.withSeparateFile((document) => {
      this.withPageOf(document, 0, (copy) => {
        change(copy);
        copy.rewrite();
      });
      return this.withPageOf(document, 0, use);
    });
  }

  /**
   * Flattens the forms under the redacted areas and removes paths there. Returns the boxes of what is removed
   * completely.
   */
  simplify = (page: PageObjects): Box[] => {
    flattenForms(page);
    return removePathsUnder(this.pdfium, page.pagePtr, this.redactedAreas);
  };

  withSimplifiedCopy<T>(use: (copy: PageObjects) => T): T {
    return this.withCopy((copy) => {
      this.simplify(copy);
      return use(copy);
    });
  }

  /**
   * Returns the indexes of objects on the simplified page that look different after `change` and after PDFium has
   * written the page.
   */
  findDamaged(change: (copy: PageObjects) => void = () => {}): number[] {
    const simplifyAndChange = (copy: PageObjects) => {
      this.simplify(copy);
      change(copy);
    };
    return this.withRewritten(simplifyAndChange, (rewritten) =>
      this.withSimplifiedCopy((copy) => findDamagedObjects(copy, rewritten)),
    );
  }

  /** True if the page looks the same in another file. */
  isSameIn = (document: number): boolean =>
    this.withCopy((page) =>
      this.withCopy((other) => isSameRendering(page.renderer.preview(), other.renderer.preview()), document),
    );

  private withPageOf<T>(document: number, pageIndex: number, use: (page: PageObjects) => T): T {
    const { raw } = this.pdfium;
    const pagePtr = raw.EPDF_LoadPageNormalized(document, pageIndex, 0);
    try {
      return use(this.objectsOf(pagePtr, document));
    } finally {
      raw.FPDF_ClosePage(pagePtr);
    }
  }

  /** Calls `use` with a new file that contains only this page. */
  private withSeparateFile<T>(use: (document: number) => T): T {
    const { raw } = this.pdfium;
    const document = raw.FPDF_CreateNewDocument();
    try {
      withMemory(this.pdfium, 4, (index) => {
        raw.pdfium.setValue(index, this.pageIndex, 'i32');
        raw.FPDF_ImportPagesByIndex(document, this.document, index, 1, 0);
      });
      return use(document);
    } finally {
      raw.FPDF_CloseDocument(document);
    }
  }
}
