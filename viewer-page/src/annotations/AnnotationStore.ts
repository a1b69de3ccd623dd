import { Listeners } from '@/platform/basics/listeners';
import type { PageInfo } from '../engine/protocol';
import type { Signal } from '../Signal';
import { clampAnnotation } from './clampAnnotation';
import { isHidden, isReply, withAttributes, type XfdfElement } from './XfdfElement';

export interface Annotation {
  readonly name: string;
  /** Undefined if the page has been deleted. */
  readonly pageKey?: number;
  readonly element: XfdfElement;
  /** The annotation in the open file. If `element` is the same object, PDFium renders the annotation with the page. */
  readonly inFile?: XfdfElement;
  /** Its page in the open file. It may have been moved to another page since. */
  readonly pageKeyInFile?: number;
  /** PDFium can't render it completely, so the viewer does. */
  readonly isUnsupportedByEngine?: boolean;
  /** Created by another program. PDFium can move it without rewriting it. */
  readonly isForeign?: boolean;
  /** The file contains an appearance stream from another program. */
  readonly hasForeignAppearance?: boolean;
  /** The full text in the file. The text in `element` may be truncated. */
  readonly contentsInFile?: string;
}

export interface AnnotationChange {
  name: string;
  before?: Annotation;
  after?: Annotation;
}

/** All annotations of the document by name, with the latest local and remote changes. */
export class AnnotationStore {
  private readonly annotations = new Map<string, Annotation>();
  private readonly namesOnPage = new Map<number, Set<string>>();
  private readonly watchers = new Listeners<[AnnotationChange]>();
  /** Annotations that were deleted, but are still in the open file. */
  readonly removedFromFile = new Map<string, Annotation>();
  /** Names of annotations whose original in the open file is outdated, was moved, or may have been redacted. */
  readonly replacedInFile = new Set<string>();
  /** Names of annotations in the file that the viewer can't show. Replies may refer to them. */
  readonly unknownInFile = new Set<string>();

  constructor(private readonly pages: Signal<PageInfo[]>) {}

  readonly watch = this.watchers.add;

  get(name: string): Annotation | undefined {
    return this.annotations.get(name);
  }

  all(): Annotation[] {
    return [...this.annotations.values()];
  }

  onPage(pageKey: number): Annotation[] {
    const names = this.namesOnPage.get(pageKey) ?? [];
    return [...names].flatMap((name) => this.annotations.get(name) ?? []).sort(byAge);
  }

  /** Includes replies to replies. */
  withReplies(names: Iterable<string>): Set<string> {
    const replies = new Map<string, string[]>();
    for (const { name, element } of this.annotations.values()) {
      const { inreplyto } = element.attributes;
      const known = replies.get(inreplyto);
      if (known) known.push(name);
      else if (inreplyto) replies.set(inreplyto, [name]);
    }
    const found = new Set(names);
    // The loop also visits names that are added while it runs.
    for (const name of found) for (const reply of replies.get(name) ?? []) found.add(reply);
    return found;
  }

  /** Returns replies to deleted annotations. They are hidden, but reappear if the deletion is undone. */
  repliesToDeleted(): string[] {
    const deleted = this.all().flatMap(({ inFile, element }) => {
      const { inreplyto } = element.attributes;
      const isThere = this.annotations.has(inreplyto) || this.unknownInFile.has(inreplyto);
      const isDeleted = inFile ? this.removedFromFile.has(inreplyto) : isReply(element) && !isThere;
      return isDeleted ? inreplyto : [];
    });
    // Some files define other kinds of annotations as replies, too. These are still shown on the page.
    return [...this.withReplies(deleted)].filter((name) => this.annotations.get(name)?.element.name === 'text');
  }

  hasPage(pageKey: number | undefined): boolean {
    return this.pages.value.some(({ key }) => key === pageKey);
  }

  pageIndexOf({ pageKey }: Annotation): number {
    return this.pages.value.findIndex(({ key }) => key === pageKey);
  }

  pageOf({ pageKey }: Pick<Annotation, 'pageKey'>): PageInfo | undefined {
    return this.pages.value.find(({ key }) => key === pageKey);
  }

  /** Commands contain the current index of the page. */
  forCommand(annotation: Annotation): XfdfElement {
    const index = this.pageIndexOf(annotation);
    return index < 0 ? annotation.element : withAttributes(annotation.element, { page: String(index) });
  }

  /** `pageKey` is optional if the page index in the element is up to date. */
  put(given: XfdfElement, pageKey?: number): Annotation {
    const { name, page } = given.attributes;
    const before = this.annotations.get(name);
    // A restored annotation may still be in the file.
    const known = before ?? this.removedFromFile.get(name);
    const key = pageKey ?? this.pages.value[Number(page)]?.key ?? (page === undefined ? before?.pageKey : undefined);
    const element = clampAnnotation(given, this.pageOf({ pageKey: key }));
    const annotation = { ...known, name, pageKey: key, element };
    this.removedFromFile.delete(name);
    this.replace(name, before, annotation);
    return annotation;
  }

  /** If a command has already set the annotation, its version wins over the one in the file. */
  putFromFile(
    given: XfdfElement,
    pageKey: number,
    facts: Pick<Annotation, 'isUnsupportedByEngine' | 'isForeign' | 'hasForeignAppearance' | 'contentsInFile'> = {},
  ) {
    const inFile = clampAnnotation(given, this.pageOf({ pageKey }));
    const { name } = inFile.attributes;
    const known = this.annotations.get(name);
    if (known?.inFile || this.removedFromFile.has(name)) return;
    const element = this.replacedInFile.has(name) ? withAttributes(inFile, {}) : inFile;
    const annotation = { name, pageKey, element, ...known, inFile, pageKeyInFile: pageKey, ...facts };
    this.replace(name, known, annotation);
  }

  /** Makes the viewer render an annotation instead of PDFium, so that the user can move it. */
  renderInViewer(name: string) {
    const annotation = this.annotations.get(name);
    if (annotation && annotation.inFile === annotation.element)
      this.replace(name, annotation, { ...annotation, element: { ...annotation.element } });
  }

  /** Call this if the original annotation may have been in a redacted area. PDFium may no longer have it. */
  markReplaced(name: string) {
    this.replacedInFile.add(name);
    const [annotation, removed] = [this.annotations.get(name), this.removedFromFile.get(name)];
    if (removed) this.removedFromFile.set(name, { ...removed, isForeign: false });
    if (annotation?.isForeign) this.replace(name, annotation, { ...annotation, isForeign: false });
  }

  /** Makes PDFium render the annotation again if the user hasn't changed it. */
  renderInEngine(name: string) {
    const annotation = this.annotations.get(name);
    if (annotation?.inFile && isAsInFile(annotation))
      this.replace(name, annotation, { ...annotation, element: annotation.inFile });
  }

  /** Notifies watchers that the image or the permissions of an annotation have changed. */
  refresh(name: string) {
    const annotation = this.annotations.get(name);
    if (annotation) this.replace(name, annotation, { ...annotation });
  }

  remove(name: string) {
    const before = this.annotations.get(name);
    if (!before) return;
    if (before.inFile) this.removedFromFile.set(name, before);
    this.replace(name, before, undefined);
  }

  /** Discards all changes since the file was opened. */
  reset(name: string) {
    const removed = this.removedFromFile.get(name);
    this.removedFromFile.delete(name);
    // Restore it as a changed annotation first. Watchers then notice that it becomes the original again.
    if (removed?.inFile) this.replace(name, this.annotations.get(name), { ...removed, element: { ...removed.inFile } });
    const annotation = this.annotations.get(name);
    const { inFile, pageKeyInFile: pageKey } = annotation ?? {};
    const element = inFile && this.replacedInFile.has(name) ? withAttributes(inFile, {}) : inFile;
    this.replace(name, annotation, annotation && element && { ...annotation, pageKey, element });
  }

  /** Replaces the keys of pages whose order is the same. */
  rekey(keys: ReadonlyMap<number, number>) {
    for (const [name, annotation] of [...this.annotations]) {
      const [pageKey, pageKeyInFile] = [annotation.pageKey, annotation.pageKeyInFile].map(
        (key) => keys.get(key ?? 0) ?? key,
      );
      if (pageKey !== annotation.pageKey) this.replace(name, annotation, { ...annotation, pageKey, pageKeyInFile });
    }
  }

  clear() {
    for (const [name, annotation] of [...this.annotations]) this.replace(name, annotation, undefined);
    this.removedFromFile.clear();
    this.replacedInFile.clear();
    this.unknownInFile.clear();
  }

  private replace(name: string, before: Annotation | undefined, after: Annotation | undefined) {
    if (before?.pageKey !== undefined) this.namesOnPage.get(before.pageKey)?.delete(name);
    if (after) this.annotations.set(name, after);
    else this.annotations.delete(name);
    if (after?.pageKey !== undefined) {
      const names = this.namesOnPage.get(after.pageKey) ?? new Set();
      this.namesOnPage.set(after.pageKey, names.add(name));
    }
    this.watchers.emit({ name, before, after });
  }
}

/** Newer annotations lie above older ones, for all users and in saved files. */
export function byAge(a: Annotation, b: Annotation): number {
  const [first, second] = [a, b].map(({ name, element }) => `${element.attributes.creationdate ?? ''} ${name}`);
  return first < second ? -1 : first > second ? 1 : 0;
}

/** Replies are only shown in the comment panel. */
export const isDrawn = ({ element }: Annotation) => !isHidden(element) && !isReply(element);

export const isAsInFile = ({ inFile, element }: Annotation) =>
  inFile !== undefined && inFile.attributes === element.attributes && inFile.children === element.children;

/** PDFium's icons for notes are too small to tap. */
export const isDrawnByEngine = (annotation: Annotation) =>
  annotation.inFile === annotation.element && annotation.element.name !== 'text' && !annotation.isUnsupportedByEngine;
