import type { SerialQueue } from '@/platform/basics/serialQueue';
import type { OpenDocument } from '../document/OpenDocument';
import type { EngineClient } from '../engine/EngineClient';
import type { FileAnnotation, PageInfo, ReplacedAnnotation, WrittenAnnotation } from '../engine/protocol';
import type { StampImages } from '../stamps/StampImages';
import type { PageLayers } from '../view/PageLayers';
import type { AnnotationEditor } from './AnnotationEditor';
import {
  type Annotation,
  type AnnotationChange,
  type AnnotationStore,
  byAge,
  isAsInFile,
  isDrawnByEngine,
} from './AnnotationStore';
import { clampAnnotation } from './clampAnnotation';
import {
  contentsForFile,
  fromPdfAnnotation,
  hasOutdatedAppearance,
  isOwn,
  movedInFile,
  toPdfAnnotation,
} from './pdfAnnotation';
import { canKeepAppearance, withCorrectRect } from './pdfAppearance';
import { textBlock } from './textBlock';
import { canEngineWrite } from './textLayout';
import { childNamed, textOf } from './XfdfElement';

/**
 * Synchronizes annotations with PDFium: reads those of the file, hides the ones that the viewer renders, and writes all
 * of them into saved files.
 */
export class EngineAnnotations {
  private readonly visibilityChanges = new Map<string, { pageKey: number; isHidden: boolean }>();
  private isIgnoring = false;
  private loaded: Promise<void> = Promise.resolve();

  constructor(
    private readonly engine: EngineClient,
    private readonly document: OpenDocument,
    private readonly queue: SerialQueue,
    private readonly store: AnnotationStore,
    private readonly editor: AnnotationEditor,
    private readonly stampImages: StampImages,
    private readonly layers: PageLayers,
  ) {
    store.watch((change) => this.onStoreChange(change));
  }

  load(): Promise<void> {
    this.loaded = this.document.whenPainted().then(() => this.read());
    return this.loaded;
  }

  /**
   * Runs `act` after earlier calls, once the file is open and its annotations are loaded. Don't nest calls: they would
   * deadlock.
   */
  async runExclusive<T>(act: () => T | Promise<T>): Promise<T> {
    await this.document.whenSettled();
    await this.loaded.catch(() => undefined);
    return this.queue.run(act);
  }

  private async read() {
    this.visibilityChanges.clear();
    const pages = new Map(this.document.pages.value.map((page) => [page.key, page]));
    const annotations = await this.engine.readAnnotations();
    await this.replaceOutdated(annotations, pages);
    for (const { name, annotation, pageKey, hasAppearance, isTooComplex, lacksFont, isOnField } of annotations) {
      const page = pages.get(pageKey);
      const read = page && fromPdfAnnotation(name, annotation, page);
      if (!read) {
        this.store.unknownInFile.add(name);
        continue;
      }
      const bounded = hasAppearance ? read : clampAnnotation(read, page);
      const element = hasAppearance ? read : withCorrectRect(bounded);
      const text = element.name === 'freetext' && !hasAppearance ? textOf(childNamed(element, 'contents')) : '';
      // The viewer can't render predefined stamps without an appearance, so the user wouldn't see them move.
      const isPredefinedStamp = element.name === 'stamp' && !hasAppearance && !annotation.custom;
      const isCovered = isOnField && !isPredefinedStamp;
      this.store.putFromFile(element, pageKey, {
        isUnsupportedByEngine: isTooComplex || lacksFont || isCovered || element !== read || !canEngineWrite(text),
        // PDFium can't move an annotation correctly if its `Rect` is wrong.
        isForeign: !isOwn(annotation) && !isTooComplex && element === bounded,
        hasForeignAppearance: hasAppearance && !isOwn(annotation),
        contentsInFile: annotation.contents,
      });
      if (isPredefinedStamp) this.editor.setSelectable(name, false);
    }
  }

  /** Makes the viewer draw outdated texts, and write them again when it saves the file. */
  private async replaceOutdated(annotations: FileAnnotation[], pages: ReadonlyMap<number, PageInfo>) {
    const outdated = annotations.filter(({ annotation, pageKey }) => {
      const page = pages.get(pageKey);
      return page && hasOutdatedAppearance(annotation, page);
    });
    if (outdated.length === 0 || this.document.openedFile?.isSigned) return;
    for (const { name } of outdated) this.store.replacedInFile.add(name);
  }

  /**
   * Hides an annotation in PDFium when the viewer starts to render it, and shows it again once it is back to its
   * original.
   */
  private onStoreChange({ name, before, after }: AnnotationChange) {
    if (this.isIgnoring || !(before?.inFile ?? after?.inFile)) return;
    const wasHidden = before?.inFile !== undefined && !isDrawnByEngine(before);
    const isHidden = after === undefined || !isDrawnByEngine(after);
    const pageKey = (after ?? before)?.pageKeyInFile;
    if (wasHidden === isHidden || pageKey === undefined) return;
    if (this.visibilityChanges.size === 0) queueMicrotask(() => this.updateEngine());
    this.visibilityChanges.set(name, { pageKey, isHidden });
  }

  private async updateEngine() {
    const pages = new Map<number, { hidden: string[]; shown: string[] }>();
    for (const [name, { pageKey, isHidden }] of this.visibilityChanges) {
      const page = pages.get(pageKey) ?? { hidden: [], shown: [] };
      pages.set(pageKey, page);
      page[isHidden ? 'hidden' : 'shown'].push(name);
    }
    this.visibilityChanges.clear();
    for (const [pageKey, { hidden, shown }] of pages) {
      await this.engine.hideAnnotations(pageKey, hidden, shown).catch(() => undefined);
      this.layers.redraw(pageKey);
    }
  }

  /** Call this after PDFium was restarted, to hide the annotations that the viewer renders. */
  async restore() {
    const present = new Set((await this.engine.readAnnotations()).map(({ name }) => name));
    // After a restart, redactions are applied again while annotations are at their original positions. That also
    // removes those that the user had moved out of the area.
    for (const { name, isForeign } of [...this.store.all(), ...this.store.removedFromFile.values()])
      if (isForeign && !present.has(name)) this.store.markReplaced(name);
    const hidden = new Map<number, string[]>();
    const hide = (pageKey: number | undefined, name: string) => {
      if (pageKey === undefined) return;
      const names = hidden.get(pageKey);
      if (names) names.push(name);
      else hidden.set(pageKey, [name]);
    };
    for (const annotation of this.store.all())
      if (!isDrawnByEngine(annotation)) hide(annotation.pageKeyInFile, annotation.name);
    for (const [name, { pageKeyInFile }] of this.store.removedFromFile) hide(pageKeyInFile, name);
    for (const [pageKey, names] of hidden) await this.engine.hideAnnotations(pageKey, names, []);
  }

  /**
   * Runs `act` without updating PDFium. Needed for annotations of deleted pages and closed files: their names may be in
   * use again.
   */
  withoutEngine(act: () => void) {
    this.isIgnoring = true;
    try {
      act();
    } finally {
      this.isIgnoring = false;
    }
  }

  /**
   * Returns the file with all annotations, except for notes without text. If nothing has changed, that is the original,
   * because writing it again would invalidate digital signatures.
   */
  async saveFile(): Promise<ArrayBuffer> {
    const { written, replaced } = await this.collect();
    const isChanged = written.length + replaced.length > 0 || (await this.engine.hasChangedFields());
    return (!isChanged && (await this.document.readUnchanged())) || this.engine.saveFile(written, replaced);
  }

  /**
   * Returns the annotations to write, and those of the open file that they replace. Leaves out the names in `gone`,
   * which are being redacted.
   */
  async collect(gone: ReadonlySet<string> = new Set()) {
    await this.engine.ready();
    const written: WrittenAnnotation[] = [];
    const replaced: ReplacedAnnotation[] = [];
    const replace = ({ name, pageKeyInFile: pageKey }: Annotation) => {
      if (pageKey !== undefined) replaced.push({ pageKey, name });
    };
    this.store.removedFromFile.forEach(replace);
    const left = new Set([...this.store.repliesToDeleted(), ...gone]);
    for (const annotation of this.store.all().sort(byAge)) {
      const page = this.store.pageOf(annotation);
      const isKept = !left.has(annotation.name) && !this.editor.isUnfinished(annotation);
      if (!page || (isKept && isAsInFile(annotation))) continue;
      const pageIndex = this.store.pageIndexOf(annotation);
      if (isKept && canKeepAppearance(annotation.element, annotation)) {
        // PDFium is about to move the annotation, and its appearance couldn't be read at the old position any more.
        await this.stampImages.renderFromFile(annotation);
        written.push({ annotation: movedInFile(annotation, page, pageIndex), pageIndex, isMoved: true });
        this.store.replacedInFile.add(annotation.name);
        continue;
      }
      replace(annotation);
      if (!isKept) continue;
      const picture = await this.stampImages.forFile(annotation);
      const inPdf = toPdfAnnotation(this.store.forCommand(annotation), page, pageIndex, Boolean(picture));
      const text = annotation.element.name === 'freetext' && !picture ? textBlock(annotation.element) : undefined;
      written.push({ annotation: { ...inPdf, contents: contentsForFile(annotation) }, pageIndex, picture, text });
    }
    return { written, replaced };
  }
}
