import { PdfAnnotationSubtype, type PdfDocumentObject } from '@embedpdf/models';
import type { Box } from '../../../view/pageSpace';
import { indexOfPage, pageInfoOf } from '../openFile';
import { forEachAnnotation, type Pdfium, readFilled, withFormEnvironment, withPage } from '../pdfium';
import { AnnotationNames } from './AnnotationNames';
import { isTooComplex } from './complexAnnotations';
import { GeneratedAppearances } from './GeneratedAppearances';
import { HiddenAnnotations } from './HiddenAnnotations';
import { OversizedContents } from './OversizedContents';
import { OversizedFieldValues } from './OversizedFieldValues';

const ignoredSubtypes = new Set<PdfAnnotationSubtype>([
  PdfAnnotationSubtype.WIDGET,
  PdfAnnotationSubtype.LINK,
  PdfAnnotationSubtype.POPUP,
  PdfAnnotationSubtype.XFAWIDGET,
]);

/** True for what the viewer shows as an annotation; fields and links are read elsewhere. */
export const isMarkup = (subtype: PdfAnnotationSubtype) => !ignoredSubtypes.has(subtype);

const copyOf = <Value>(byPage: Map<number, Map<string, Value>>) =>
  new Map([...byPage].map(([pageKey, byName]) => [pageKey, new Map(byName)]));

/**
 * The annotations of the open file, and the original flags and texts that were changed for PDFium and are restored
 * while saving. `readAnnotations` reads them, `withAnnotationsWritten` saves them.
 */
export class FileAnnotations {
  readonly names: AnnotationNames;
  readonly hidden: HiddenAnnotations;
  readonly generatedAppearances: GeneratedAppearances;
  readonly oversizedContents: OversizedContents;
  readonly oversizedFieldValues: OversizedFieldValues;
  /** Names of annotations that would take PDFium forever to render. */
  readonly tooComplex = new Set<string>();
  private readonly prepared = new Set<number>();

  constructor(
    readonly pdfium: Pdfium,
    readonly file: PdfDocumentObject,
    hiddenFlags = new Map<number, Map<string, number>>(),
    originalContents = new Map<number, Map<string, string>>(),
    originalFieldValues = new Map<number, string>(),
    /**
     * Object numbers of removed annotations. The document's structure tree may still refer to them, which would keep
     * their text in the file.
     */
    readonly removed = new Set<number>(),
  ) {
    this.names = new AnnotationNames(pdfium, file);
    this.hidden = new HiddenAnnotations(pdfium, this.names, hiddenFlags);
    this.generatedAppearances = new GeneratedAppearances(pdfium, file);
    this.oversizedContents = new OversizedContents(pdfium, file, this.names, originalContents);
    this.oversizedFieldValues = new OversizedFieldValues(pdfium, file, originalFieldValues);
  }

  /** Returns a function that recreates the present state for a backup of the file, which is loaded after a failure. */
  snapshot(): (file: PdfDocumentObject) => FileAnnotations {
    const hiddenFlags = copyOf(this.hidden.flags);
    const originalContents = copyOf(this.oversizedContents.originals);
    const originalFieldValues = new Map(this.oversizedFieldValues.originals);
    const removed = new Set(this.removed);
    return (file) =>
      new FileAnnotations(this.pdfium, file, hiddenFlags, originalContents, originalFieldValues, removed);
  }

  /** Call this before the page is rendered or its annotations are read for the first time. */
  prepare(pageKey: number) {
    const page = this.file.pages[indexOfPage(this.file, pageKey)];
    if (!page || this.prepared.has(pageKey)) return;
    this.prepared.add(pageKey);
    // Rendering assigns object numbers, on which the names of unnamed annotations depend. They must not change with the
    // order in which pages are rendered.
    this.names.nameUnnamed(page.index);
    this.oversizedFieldValues.truncatePage(pageKey, page.index);
    this.oversizedContents.truncatePage(pageKey);
    const tooComplex: string[] = [];
    this.generatedAppearances.recordFrames(pageKey, (annotation) => {
      if (!isTooComplex(this.pdfium, annotation, pageInfoOf(page))) return;
      // If two had the same name, only the first would be hidden.
      if (tooComplex.length === 0) this.names.ensureUniqueNames();
      tooComplex.push(this.names.of(annotation));
    });
    for (const name of tooComplex) this.tooComplex.add(name);
    if (tooComplex.length > 0) this.hidden.hide(pageKey, tooComplex);
    if (!this.hasMarkup(page.index, (annotation) => !this.pdfium.raw.EPDFAnnot_GetObjectNumber(annotation))) return;
    // Names of duplicates depend on object numbers, too.
    this.names.ensureUniqueNames();
    this.generatedAppearances.assignObjectNumbers(page.index);
  }

  hasMarkup(pageIndex: number, matches = (_annotation: number) => true): boolean {
    let has = false;
    forEachAnnotation(this.pdfium, this.file, pageIndex, (annotation) => {
      has ||= isMarkup(this.pdfium.raw.FPDFAnnot_GetSubtype(annotation)) && matches(annotation);
    });
    return has;
  }

  /** The annotation's `Rect` in the file. PDFium may have changed the present one to fit a generated appearance. */
  frameOf(annotation: number): Box {
    const readFrame = (pointer: number) => this.pdfium.raw.FPDFAnnot_GetRect(annotation, pointer);
    const frame = this.generatedAppearances.frameOf(annotation) ?? readFilled(this.pdfium, 4, readFrame);
    const [left, top, right, bottom] = frame;
    return [left, Math.min(top, bottom), right, Math.max(top, bottom)];
  }

  /** Follows a reference to another annotation, such as `Popup`. Returns undefined if there is none. */
  withLinked<T>(annotation: number, key: string, use: (linked: number) => T): T | undefined {
    const { raw } = this.pdfium;
    const linked = raw.FPDFAnnot_GetLinkedAnnot(annotation, key);
    if (!linked) return undefined;
    try {
      return use(linked);
    } finally {
      raw.FPDFPage_CloseAnnot(linked);
    }
  }

  removeWhere(pageKey: number, matches: (annotation: number) => boolean) {
    this.forEachWithPopup(pageKey, matches, (object, remove) => {
      this.removed.add(object);
      remove();
    });
  }

  /**
   * Call this before pages are deleted: the form and the structure tree would keep their fields and comments in the
   * file. A field stays if another page shows it, too.
   */
  removeOnPages(pageIndexes: number[]) {
    const { raw } = this.pdfium;
    const kept = new Set<number>();
    /** The field of each widget. Other annotations stand for themselves. */
    const deleted = new Map<number, number>();
    withFormEnvironment(this.pdfium, this.file, (form) => {
      for (const { index } of this.file.pages) {
        forEachAnnotation(this.pdfium, this.file, index, (annotation) => {
          const object = raw.EPDFAnnot_GetObjectNumber(annotation);
          const field = raw.EPDFAnnot_GetFormFieldObjectNumber(form, annotation) || object;
          if (pageIndexes.includes(index)) deleted.set(object, field);
          else kept.add(field);
        });
      }
    });
    for (const [object, field] of deleted) if (!kept.has(field)) this.removed.add(object).add(field);
  }

  /** Calls `use` with the object number of every matching annotation, and with that of its popup. */
  forEachWithPopup(
    pageKey: number,
    matches: (annotation: number) => boolean,
    use: (object: number, remove: () => void) => void,
  ) {
    const { raw } = this.pdfium;
    const pageIndex = indexOfPage(this.file, pageKey);
    if (pageIndex < 0) return;
    const isPopupOfMatch = (annotation: number) =>
      raw.FPDFAnnot_GetSubtype(annotation) === PdfAnnotationSubtype.POPUP &&
      this.withLinked(annotation, 'Parent', matches);
    /** Object numbers: not every popup has a `Parent`. */
    const popups = new Set<number>();
    forEachAnnotation(this.pdfium, this.file, pageIndex, (annotation) => {
      if (!matches(annotation)) return;
      this.withLinked(annotation, 'Popup', (popup) => popups.add(raw.EPDFAnnot_GetObjectNumber(popup)));
    });
    withPage(this.pdfium, this.file, pageIndex, ({ pagePtr }) => {
      for (let index = raw.FPDFPage_GetAnnotCount(pagePtr) - 1; index >= 0; index--) {
        const annotation = raw.FPDFPage_GetAnnot(pagePtr, index);
        const object = raw.EPDFAnnot_GetObjectNumber(annotation);
        const isMatch = matches(annotation) || popups.has(object) || isPopupOfMatch(annotation);
        raw.FPDFPage_CloseAnnot(annotation);
        if (isMatch) use(object, () => raw.FPDFPage_RemoveAnnot(pagePtr, index));
      }
    });
  }
}
