import { Listeners } from '@/platform/listeners';
import type { PageInfo } from '../engine/protocol';
import type { Signal } from '../Signal';
import { clampAnnotation } from './clampAnnotation';
import { isHidden, isReply, withAttributes, type XfdfElement } from './XfdfElement';

export interface Annotation {
  readonly name: string;
  /** Absent once the page is gone. */
  readonly pageKey?: number;
  readonly element: XfdfElement;
  /** As the opened file has it. While it is the element itself, the engine draws the mark with the page. */
  readonly inFile?: XfdfElement;
  /** Where the opened file has it: somebody may have moved it to another page. */
  readonly pageKeyInFile?: number;
  /** The engine would leave out its letters, or all of it. */
  readonly isUnsupportedByEngine?: boolean;
  /** Another program's, which the engine can move as it is. */
  readonly isForeign?: boolean;
  /** The file has a picture of it that another program drew. */
  readonly hasForeignAppearance?: boolean;
  /** As the file has them: the elements hold no more than a page can bear. */
  readonly contentsInFile?: string;
}

export interface AnnotationChange {
  name: string;
  before?: Annotation;
  after?: Annotation;
}

/** Every mark of the document by its name: what commands said last, whoever sent them. */
export class AnnotationStore {
  private readonly marks = new Map<string, Annotation>();
  private readonly namesOnPage = new Map<number, Set<string>>();
  private readonly watchers = new Listeners<[AnnotationChange]>();
  /** Deleted here or by a stored command, but still in the file. */
  readonly removedFromFile = new Map<string, Annotation>();
  /** The engine has them no longer as the file brought them. */
  readonly replacedInFile = new Set<string>();
  /** What only the engine knows. Others may have answered it. */
  readonly unknownInFile = new Set<string>();

  constructor(private readonly pages: Signal<PageInfo[]>) {}

  readonly watch = this.watchers.add;

  get(name: string): Annotation | undefined {
    return this.marks.get(name);
  }

  all(): Annotation[] {
    return [...this.marks.values()];
  }

  onPage(pageKey: number): Annotation[] {
    const names = this.namesOnPage.get(pageKey) ?? [];
    return [...names].flatMap((name) => this.marks.get(name) ?? []).sort(byAge);
  }

  /** With all answers to them, which may have answers of their own. */
  withReplies(names: Iterable<string>): Set<string> {
    const replies = new Map<string, string[]>();
    for (const { name, element } of this.marks.values()) {
      const { inreplyto } = element.attributes;
      const known = replies.get(inreplyto);
      if (known) known.push(name);
      else if (inreplyto) replies.set(inreplyto, [name]);
    }
    const found = new Set(names);
    // The loop also reaches what is added meanwhile.
    for (const name of found) for (const reply of replies.get(name) ?? []) found.add(reply);
    return found;
  }

  /** Nobody sees them any more, but whoever takes the deletion back gets them again. */
  repliesToDeleted(): string[] {
    const deleted = this.all().flatMap(({ inFile, element }) => {
      const { inreplyto } = element.attributes;
      const isThere = this.marks.has(inreplyto) || this.unknownInFile.has(inreplyto);
      const isDeleted = inFile ? this.removedFromFile.has(inreplyto) : isReply(element) && !isThere;
      return isDeleted ? inreplyto : [];
    });
    // In some files other marks are answers, too, and seen all the same.
    return [...this.withReplies(deleted)].filter((name) => this.marks.get(name)?.element.name === 'text');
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

  /** The mark as it goes into a command, with the number that its page has now. */
  forCommand(mark: Annotation): XfdfElement {
    const index = this.pageIndexOf(mark);
    return index < 0 ? mark.element : withAttributes(mark.element, { page: String(index) });
  }

  /** `pageKey` may be left out when the element's own page number is right. */
  put(given: XfdfElement, pageKey?: number): Annotation {
    const { name, page } = given.attributes;
    const before = this.marks.get(name);
    // Deleted and brought back, it is still what the file has.
    const known = before ?? this.removedFromFile.get(name);
    const key = pageKey ?? this.pages.value[Number(page)]?.key ?? (page === undefined ? before?.pageKey : undefined);
    const element = clampAnnotation(given, this.pageOf({ pageKey: key }));
    const mark = { ...known, name, pageKey: key, element };
    this.removedFromFile.delete(name);
    this.replace(name, before, mark);
    return mark;
  }

  /** A mark that commands brought before keeps what they said. */
  putFromFile(
    given: XfdfElement,
    pageKey: number,
    facts: Pick<Annotation, 'isUnsupportedByEngine' | 'isForeign' | 'hasForeignAppearance' | 'contentsInFile'> = {},
  ) {
    const element = clampAnnotation(given, this.pageOf({ pageKey }));
    const { name } = element.attributes;
    const known = this.marks.get(name);
    if (known?.inFile || this.removedFromFile.has(name)) return;
    const mark = { name, pageKey, element, ...known, inFile: element, pageKeyInFile: pageKey, ...facts };
    this.replace(name, known, mark);
  }

  /** Lets the viewer draw a mark that the engine draws, so that it can be moved about. */
  renderInViewer(name: string) {
    const mark = this.marks.get(name);
    if (mark && mark.inFile === mark.element) this.replace(name, mark, { ...mark, element: { ...mark.element } });
  }

  /** The engine may have it no longer: the file's own lay where something was blacked out. */
  markReplaced(name: string) {
    this.replacedInFile.add(name);
    const [mark, removed] = [this.marks.get(name), this.removedFromFile.get(name)];
    if (removed) this.removedFromFile.set(name, { ...removed, isForeign: false });
    if (mark?.isForeign) this.replace(name, mark, { ...mark, isForeign: false });
  }

  /** Gives a lifted mark that stayed as it was back to the engine. */
  renderInEngine(name: string) {
    const mark = this.marks.get(name);
    if (mark?.inFile && isAsInFile(mark)) this.replace(name, mark, { ...mark, element: mark.inFile });
  }

  /** Not the mark changed, but its picture or what may be done with it: whoever shows it looks again. */
  refresh(name: string) {
    const mark = this.marks.get(name);
    if (mark) this.replace(name, mark, { ...mark });
  }

  remove(name: string) {
    const before = this.marks.get(name);
    if (!before) return;
    if (before.inFile) this.removedFromFile.set(name, before);
    this.replace(name, before, undefined);
  }

  /** As if nobody had touched the mark since the file was opened. */
  reset(name: string) {
    const removed = this.removedFromFile.get(name);
    this.removedFromFile.delete(name);
    // Back as a changed mark first, so that whoever watches sees it become the file's own again.
    if (removed?.inFile) this.replace(name, this.marks.get(name), { ...removed, element: { ...removed.inFile } });
    const mark = this.marks.get(name);
    const { inFile, pageKeyInFile: pageKey } = mark ?? {};
    const element = inFile && this.replacedInFile.has(name) ? withAttributes(inFile, {}) : inFile;
    this.replace(name, mark, mark && element && { ...mark, pageKey, element });
  }

  /** The pages got other keys, in the same order. */
  rekey(keys: ReadonlyMap<number, number>) {
    for (const [name, mark] of [...this.marks]) {
      const [pageKey, pageKeyInFile] = [mark.pageKey, mark.pageKeyInFile].map((key) => keys.get(key ?? 0) ?? key);
      if (pageKey !== mark.pageKey) this.replace(name, mark, { ...mark, pageKey, pageKeyInFile });
    }
  }

  clear() {
    for (const [name, mark] of [...this.marks]) this.replace(name, mark, undefined);
    this.removedFromFile.clear();
    this.replacedInFile.clear();
    this.unknownInFile.clear();
  }

  private replace(name: string, before: Annotation | undefined, after: Annotation | undefined) {
    if (before?.pageKey !== undefined) this.namesOnPage.get(before.pageKey)?.delete(name);
    if (after) this.marks.set(name, after);
    else this.marks.delete(name);
    if (after?.pageKey !== undefined) {
      const names = this.namesOnPage.get(after.pageKey) ?? new Set();
      this.namesOnPage.set(after.pageKey, names.add(name));
    }
    this.watchers.emit({ name, before, after });
  }
}

/** On every screen and in the file the younger lies above the older. */
export function byAge(a: Annotation, b: Annotation): number {
  const [first, second] = [a, b].map(({ name, element }) => `${element.attributes.creationdate ?? ''} ${name}`);
  return first < second ? -1 : first > second ? 1 : 0;
}

/** Replies belong to the comment panel; hidden marks are kept for later. */
export const isDrawn = ({ element }: Annotation) => !isHidden(element) && !isReply(element);

export const isAsInFile = ({ inFile, element }: Annotation) =>
  inFile !== undefined && inFile.attributes === element.attributes && inFile.children === element.children;

/** The engine has no picture of notes that would suit a finger. */
export const isDrawnByEngine = (mark: Annotation) =>
  mark.inFile === mark.element && mark.element.name !== 'text' && !mark.isUnsupportedByEngine;
