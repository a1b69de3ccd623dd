import {
  flagsToNames,
  namesToFlags,
  type PdfAnnotationObject,
  PdfAnnotationSubtype,
  type PdfDocumentObject,
  type PdfTextAnnoObject,
} from '@embedpdf/models';
import { writeStyledText } from '../../../annotations/kinds/textAndStamps';
import { readPdfDate, writePdfDate } from '../../../annotations/pdfDate';
import type { Box } from '../../../view/pageSpace';
import { boxFromEngine, boxToEngine } from '../../engineSpace';
import type { FileAnnotation, RenderedImage, ReplacedAnnotation, WrittenAnnotation } from '../../protocol';
import { indexOfPage, keyOfPage, pageInfoOf } from '../openFile';
import {
  forEachAnnotation,
  type Pdfium,
  readEntry,
  readFilled,
  readFloats,
  sizeOfEntry,
  toPromise,
  withAnnotationNamed,
  withMemory,
  withPage,
  writeEntry,
} from '../pdfium';
import { AnnotationNames } from './AnnotationNames';
import { applyAppearanceColors } from './appearanceColors';
import { isTooComplex } from './complexAnnotations';
import { GeneratedAppearances } from './GeneratedAppearances';
import { moveAnnotation } from './moveAnnotation';
import { OversizedContents } from './OversizedContents';
import { OversizedFieldValues } from './OversizedFieldValues';

const hiddenFlag = 2;
/** In pixels. */
const maxImageSize = 1600;
const ignoredSubtypes = new Set<PdfAnnotationSubtype>([
  PdfAnnotationSubtype.WIDGET,
  PdfAnnotationSubtype.LINK,
  PdfAnnotationSubtype.POPUP,
  PdfAnnotationSubtype.XFAWIDGET,
]);

/** What was changed is written under the name of the file's own annotation, which has another one meanwhile. */
const replacedName = 'replaced: ';
const originalName = (name: string) => (name.startsWith(replacedName) ? name.slice(replacedName.length) : name);

const copyOf = <Value>(byPage: Map<number, Map<string, Value>>) =>
  new Map([...byPage].map(([pageKey, byName]) => [pageKey, new Map(byName)]));

/**
 * The annotations of the open file. Those that the viewer draws itself, because they were changed here, are hidden from
 * the engine's drawings, and take their place again in the saved file.
 */
export class FileAnnotations {
  readonly names: AnnotationNames;
  private readonly generatedAppearances: GeneratedAppearances;
  private readonly oversizedContents: OversizedContents;
  private readonly oversizedFieldValues: OversizedFieldValues;
  private readonly prepared = new Set<number>();
  /** By name: the engine would draw them for ever. */
  private readonly tooComplex = new Set<string>();

  constructor(
    private readonly pdfium: Pdfium,
    private readonly file: PdfDocumentObject,
    /** By page and name, with the flags that they have in the file. */
    private readonly hidden = new Map<number, Map<string, number>>(),
    originalContents = new Map<number, Map<string, string>>(),
    originalFieldValues = new Map<number, string>(),
    /** By their objects. The text's structure may still refer to them, and would keep their words in the file. */
    readonly removed = new Set<number>(),
  ) {
    this.names = new AnnotationNames(pdfium, file);
    this.generatedAppearances = new GeneratedAppearances(pdfium, file);
    this.oversizedContents = new OversizedContents(pdfium, file, this.names, originalContents);
    this.oversizedFieldValues = new OversizedFieldValues(pdfium, file, originalFieldValues);
  }

  /** For the file as it is now, should it have to be loaded once more: by then, this may know less of it. */
  snapshot(): (file: PdfDocumentObject) => FileAnnotations {
    const hidden = copyOf(this.hidden);
    const originalContents = copyOf(this.oversizedContents.originals);
    const answers = new Map(this.oversizedFieldValues.originals);
    const removed = new Set(this.removed);
    return (file) => new FileAnnotations(this.pdfium, file, hidden, originalContents, answers, removed);
  }

  /** Without the pictures that the engine made for itself: once they were written, they'd be the file's own. */
  withoutGeneratedAppearances<T>(act: () => T): T {
    const restoreAppearances = this.generatedAppearances.remove();
    try {
      return act();
    } finally {
      restoreAppearances();
    }
  }

  /** Before the page is drawn or its annotations are read for the first time. */
  prepare(pageKey: number) {
    const page = this.file.pages[indexOfPage(this.file, pageKey)];
    if (!page || this.prepared.has(pageKey)) return;
    this.prepared.add(pageKey);
    // Drawing it, the engine gives numbers to those that have none, and the names would tell what was drawn first.
    this.names.nameUnnamed(page.index);
    this.oversizedFieldValues.truncatePage(pageKey, page.index);
    this.oversizedContents.truncatePage(pageKey);
    const tooComplex: string[] = [];
    this.generatedAppearances.recordFrames(pageKey, (annotation) => {
      if (!isTooComplex(this.pdfium, annotation, pageInfoOf(page))) return;
      // Of two with the same name, the engine would hide only the first.
      if (tooComplex.length === 0) this.names.ensureUniqueNames();
      tooComplex.push(this.names.of(annotation));
    });
    for (const name of tooComplex) this.tooComplex.add(name);
    if (tooComplex.length > 0) this.hide(pageKey, tooComplex);
    if (!this.hasMarks(page.index, (mark) => !this.pdfium.raw.EPDFAnnot_GetObjectNumber(mark))) return;
    // Their numbers would tell what was drawn first, too.
    this.names.ensureUniqueNames();
    this.generatedAppearances.assignObjectNumbers(page.index);
  }

  /** By name, the frames of those without a picture. */
  private framesWithoutAppearance(pageIndex: number) {
    const frames = new Map<string, Box>();
    forEachAnnotation(this.pdfium, this.file, pageIndex, (annotation) => {
      if (this.generatedAppearances.frameOf(annotation))
        frames.set(this.names.of(annotation), this.frameOf(annotation));
    });
    return frames;
  }

  /** The engine takes every hour for one of Greenwich. */
  private datesOnPage(pageIndex: number) {
    const dates = new Map<string, Pick<PdfAnnotationObject, 'modified' | 'created'>>();
    forEachAnnotation(this.pdfium, this.file, pageIndex, (annotation) => {
      const [modified, created] = ['M', 'CreationDate'].map((key) =>
        readPdfDate(readEntry(this.pdfium, annotation, key)),
      );
      dates.set(this.names.of(annotation), { modified, created });
    });
    return dates;
  }

  private hasMarks(pageIndex: number, isMeant = (_mark: number) => true): boolean {
    let has = false;
    forEachAnnotation(this.pdfium, this.file, pageIndex, (annotation) => {
      has ||= !ignoredSubtypes.has(this.pdfium.raw.FPDFAnnot_GetSubtype(annotation)) && isMeant(annotation);
    });
    return has;
  }

  async read(): Promise<FileAnnotation[]> {
    const found: FileAnnotation[] = [];
    this.names.ensureUniqueNames();
    for (const page of this.file.pages) {
      const { index } = page;
      this.prepare(keyOfPage(page));
      if (!this.hasMarks(index)) continue;
      const onPage = await toPromise(this.pdfium.native.getPageAnnotationsRaw(this.file, page));
      const marks = (onPage as PdfAnnotationObject[]).filter(({ type }) => !ignoredSubtypes.has(type));
      const bare = this.framesWithoutAppearance(index);
      const dates = this.datesOnPage(index);
      this.readBorders(keyOfPage(page), marks, bare);
      for (const annotation of marks) {
        const flags = this.hidden.get(keyOfPage(page))?.get(annotation.id);
        if (flags !== undefined) annotation.flags = flagsToNames(flags);
        const { id: name } = annotation;
        Object.assign(annotation, dates.get(name));
        annotation.contents = this.oversizedContents.of(keyOfPage(page), name) ?? annotation.contents;
        const isTooComplex = this.tooComplex.has(name);
        const frame = bare.get(name);
        if (frame) annotation.rect = boxToEngine(pageInfoOf(page), frame);
        const hasAppearance = !isTooComplex && !frame;
        found.push({ name, pageKey: keyOfPage(page), annotation, hasAppearance, isTooComplex });
      }
    }
    return found;
  }

  /**
   * The engine knows only the newer way to state a line's width. Where neither way says anything, it is 1; but few programs
   * draw one around their texts then. Lines without a colour are drawn black, though the engine says red.
   */
  private readBorders(pageKey: number, marks: PdfAnnotationObject[], bare: ReadonlyMap<string, Box>) {
    const { raw } = this.pdfium;
    const isText = ({ type }: PdfAnnotationObject) => type === PdfAnnotationSubtype.FREETEXT;
    const drawn = new Map(marks.filter((mark) => isText(mark) || 'strokeColor' in mark).map((mark) => [mark.id, mark]));
    if (drawn.size === 0) return;
    this.onPage(pageKey, (pagePtr) =>
      this.forEachNamed(pagePtr, new Set(drawn.keys()), (annotation, name) => {
        const mark = drawn.get(name);
        if (!mark) return;
        applyAppearanceColors(this.pdfium, annotation, mark);
        if (!isText(mark) && !('strokeWidth' in mark)) return;
        if (!isText(mark) && !raw.FPDFAnnot_HasKey(annotation, 'C')) Object.assign(mark, { strokeColor: '#000000' });
        if (raw.FPDFAnnot_HasKey(annotation, 'BS')) return;
        const width = withMemory(this.pdfium, 12, (pointer) =>
          raw.FPDFAnnot_GetBorder(annotation, pointer, pointer + 4, pointer + 8)
            ? readFloats(this.pdfium, pointer + 8, 1)[0]
            : undefined,
        );
        Object.assign(mark, { strokeWidth: width ?? (isText(mark) && !bare.has(name) ? 0 : 1) });
      }),
    );
  }

  /** Hidden ones too. Nothing for those that neither the file nor the engine has a picture of. */
  async render(pageKey: number, name: string, box: Box): Promise<RenderedImage | undefined> {
    const started = performance.now();
    const { raw } = this.pdfium;
    const page = this.file.pages[indexOfPage(this.file, pageKey)];
    if (!page) return undefined;
    const changeFlags = (flags: number) =>
      withPage(this.pdfium, this.file, page.index, (held) =>
        withAnnotationNamed(this.pdfium, held.pagePtr, name, (annotation) => {
          const hasAppearance = () => raw.EPDFAnnot_HasAppearanceStream(annotation, 0);
          const before = raw.FPDFAnnot_GetFlags(annotation);
          raw.FPDFAnnot_SetFlags(annotation, flags);
          // The engine's own ones went when the file was written, and come back when it looks at the page's marks.
          if (!hasAppearance()) held.withFormHandle(() => undefined);
          if (hasAppearance()) return before;
          raw.FPDFAnnot_SetFlags(annotation, before);
          return undefined;
        }),
      );
    const rect = boxToEngine(pageInfoOf(page), box);
    const annotation = { id: name, type: PdfAnnotationSubtype.STAMP, rect } as PdfAnnotationObject;
    const options = { scaleFactor: Math.min(4, maxImageSize / Math.max(rect.size.width, rect.size.height)) };
    const flags = changeFlags(0);
    if (flags === undefined) return undefined;
    try {
      const drawing = await toPromise(this.pdfium.native.renderPageAnnotationRaw(this.file, page, annotation, options));
      const { data, width, height } = drawing;
      return { width, height, pixels: data.buffer as ArrayBuffer, milliseconds: performance.now() - started };
    } finally {
      changeFlags(flags);
    }
  }

  /** Looking one up goes through the whole page, so many are found in one go. */
  private forEachNamed(pagePtr: number, names: ReadonlySet<string>, use: (annotation: number, name: string) => void) {
    const { raw } = this.pdfium;
    if (names.size < 20) {
      for (const name of names) withAnnotationNamed(this.pdfium, pagePtr, name, (annotation) => use(annotation, name));
      return;
    }
    for (let index = raw.FPDFPage_GetAnnotCount(pagePtr) - 1; index >= 0; index--) {
      const annotation = raw.FPDFPage_GetAnnot(pagePtr, index);
      const name = this.names.of(annotation);
      if (names.has(name)) use(annotation, name);
      raw.FPDFPage_CloseAnnot(annotation);
    }
  }

  private onPage(pageKey: number, use: (pagePtr: number) => void) {
    const pageIndex = indexOfPage(this.file, pageKey);
    if (pageIndex >= 0) withPage(this.pdfium, this.file, pageIndex, ({ pagePtr }) => use(pagePtr));
  }

  hide(pageKey: number, names: string[]) {
    const { raw } = this.pdfium;
    const flagsOfPage = this.hidden.get(pageKey) ?? new Map<string, number>();
    this.hidden.set(pageKey, flagsOfPage);
    const shown = new Set(names.filter((name) => !flagsOfPage.has(name)));
    this.onPage(pageKey, (pagePtr) =>
      this.forEachNamed(pagePtr, shown, (annotation, name) => {
        flagsOfPage.set(name, raw.FPDFAnnot_GetFlags(annotation));
        raw.FPDFAnnot_SetFlags(annotation, hiddenFlag);
      }),
    );
  }

  show(pageKey: number, names: string[]) {
    const flagsOfPage = this.hidden.get(pageKey);
    if (!flagsOfPage) return;
    this.onPage(pageKey, (pagePtr) =>
      this.forEachNamed(pagePtr, new Set(names.filter((name) => flagsOfPage.has(name))), (annotation, name) => {
        this.pdfium.raw.FPDFAnnot_SetFlags(annotation, flagsOfPage.get(name) ?? 0);
        flagsOfPage.delete(name);
      }),
    );
  }

  /** Hidden annotations get the flags of the file back while it is written. */
  private setFlags(choose: (flags: number) => number) {
    for (const [pageKey, flagsOfPage] of this.hidden) {
      this.onPage(pageKey, (pagePtr) =>
        this.forEachNamed(pagePtr, new Set(flagsOfPage.keys()), (annotation, name) => {
          this.pdfium.raw.FPDFAnnot_SetFlags(annotation, choose(flagsOfPage.get(name) ?? 0));
        }),
      );
    }
  }

  private rename(pageKey: number, change: (name: string) => string) {
    const follow = <Value>(byName: Map<string, Value> | undefined, name: string, next: string) => {
      const value = byName?.get(name);
      byName?.delete(name);
      if (value === undefined) byName?.delete(next);
      else byName?.set(next, value);
    };
    forEachAnnotation(this.pdfium, this.file, indexOfPage(this.file, pageKey), (annotation) => {
      const name = this.names.of(annotation);
      const next = change(name);
      if (next === name) return;
      writeEntry(this.pdfium, annotation, 'NM', next);
      follow(this.hidden.get(pageKey), name, next);
      follow(this.oversizedContents.originals.get(pageKey), name, next);
    });
  }

  /** They go from the written file alone: whoever takes a change back needs them again. Their objects go to `excluded`. */
  private excludeReplaced(replaced: ReplacedAnnotation[], excluded: Set<number>) {
    const namesOnPage = new Map<number, Set<string>>();
    for (const { pageKey, name } of replaced) {
      namesOnPage.set(pageKey, (namesOnPage.get(pageKey) ?? new Set()).add(name));
    }
    for (const [pageKey, names] of namesOnPage) {
      this.prepare(pageKey);
      // Only windows may still stand in the page itself.
      this.forEachWhere(
        pageKey,
        (annotation) => names.has(this.names.of(annotation)),
        (object, remove) => (object ? excluded.add(object) : remove()),
      );
      this.rename(pageKey, (name) => (names.has(name) ? replacedName + name : name));
    }
    for (const object of excluded) this.removed.add(object);
  }

  private restoreReplaced(replaced: ReplacedAnnotation[], excluded: Set<number>) {
    for (const object of excluded) this.removed.delete(object);
    for (const pageKey of new Set(replaced.map(({ pageKey }) => pageKey))) this.rename(pageKey, originalName);
  }

  /** As the file states it, and so as the page knows it: for a picture of its own, the engine may have moved it. */
  frameOf(annotation: number): Box {
    const readFrame = (pointer: number) => this.pdfium.raw.FPDFAnnot_GetRect(annotation, pointer);
    const frame = this.generatedAppearances.frameOf(annotation) ?? readFilled(this.pdfium, 4, readFrame);
    const [left, top, right, bottom] = frame;
    return [left, Math.min(top, bottom), right, Math.max(top, bottom)];
  }

  private withLinked<T>(annotation: number, key: string, use: (linked: number) => T): T | undefined {
    const { raw } = this.pdfium;
    const linked = raw.FPDFAnnot_GetLinkedAnnot(annotation, key);
    if (!linked) return undefined;
    try {
      return use(linked);
    } finally {
      raw.FPDFPage_CloseAnnot(linked);
    }
  }

  removeWhere(pageKey: number, isMeant: (annotation: number) => boolean) {
    this.forEachWhere(pageKey, isMeant, (object, remove) => {
      this.removed.add(object);
      remove();
    });
  }

  /** With the windows of their words, which are annotations of their own. */
  private forEachWhere(
    pageKey: number,
    isMeant: (annotation: number) => boolean,
    use: (object: number, remove: () => void) => void,
  ) {
    const { raw } = this.pdfium;
    const isPopupOfMatch = (annotation: number) =>
      raw.FPDFAnnot_GetSubtype(annotation) === PdfAnnotationSubtype.POPUP &&
      this.withLinked(annotation, 'Parent', isMeant);
    /** By their objects: not every window says whose it is. */
    const popups = new Set<number>();
    forEachAnnotation(this.pdfium, this.file, indexOfPage(this.file, pageKey), (annotation) => {
      if (!isMeant(annotation)) return;
      this.withLinked(annotation, 'Popup', (popup) => popups.add(raw.EPDFAnnot_GetObjectNumber(popup)));
    });
    this.onPage(pageKey, (pagePtr) => {
      for (let index = raw.FPDFPage_GetAnnotCount(pagePtr) - 1; index >= 0; index--) {
        const annotation = raw.FPDFPage_GetAnnot(pagePtr, index);
        const object = raw.EPDFAnnot_GetObjectNumber(annotation);
        const isOne = isMeant(annotation) || popups.has(object) || isPopupOfMatch(annotation);
        raw.FPDFPage_CloseAnnot(annotation);
        if (isOne) use(object, () => raw.FPDFPage_RemoveAnnot(pagePtr, index));
      }
    });
  }

  /** Those that the file has, and that lie elsewhere now. */
  move(marks: WrittenAnnotation[]) {
    for (const mark of marks) if (mark.isMoved) this.moveOne(mark);
  }

  private moveOne({ pageIndex, annotation }: WrittenAnnotation) {
    const { id, rect, contents = '', flags = [], state } = annotation as PdfTextAnnoObject;
    const page = this.file.pages[pageIndex];
    this.hide(keyOfPage(page), [id]);
    this.hidden.get(keyOfPage(page))?.set(id, namesToFlags(flags));
    this.onPage(keyOfPage(page), (pagePtr) =>
      withAnnotationNamed(this.pdfium, pagePtr, id, (pointer) => {
        this.generatedAppearances.restoreFrame(pointer);
        moveAnnotation(this.pdfium, pointer, boxFromEngine(pageInfoOf(page), rect));
        if (this.generatedAppearances.frameOf(pointer)) this.generatedAppearances.recordFrame(pointer);
        if (state !== undefined && state !== readEntry(this.pdfium, pointer, 'State')) {
          writeEntry(this.pdfium, pointer, 'State', state);
        }
        const present = this.oversizedContents.of(keyOfPage(page), id) ?? readEntry(this.pdfium, pointer, 'Contents');
        if (contents !== present) {
          writeEntry(this.pdfium, pointer, 'Contents', this.oversizedContents.shorten(keyOfPage(page), id, contents));
          // Where there is a styled form of the words, other programs show that.
          if (this.pdfium.raw.FPDFAnnot_HasKey(pointer, 'RC')) {
            writeEntry(this.pdfium, pointer, 'RC', writeStyledText(contents));
          }
          // Its window says the same, whatever some programs write there besides.
          this.withLinked(pointer, 'Popup', (popup) => {
            if (sizeOfEntry(this.pdfium, popup, 'Contents') > 0) writeEntry(this.pdfium, popup, 'Contents', '');
          });
        }
      }),
    );
  }

  /** The engine doesn't write whose hours they are: other programs would take them for those of their own place. */
  private writeDates(marks: WrittenAnnotation[], pageIndexes: Iterable<number>) {
    const written = new Map(marks.map(({ annotation }) => [annotation.id, annotation]));
    for (const pageIndex of pageIndexes) {
      forEachAnnotation(this.pdfium, this.file, pageIndex, (annotation) => {
        const { modified, created } = written.get(this.names.of(annotation)) ?? {};
        if (modified) writeEntry(this.pdfium, annotation, 'M', writePdfDate(modified));
        if (created) writeEntry(this.pdfium, annotation, 'CreationDate', writePdfDate(created));
      });
    }
  }

  private countOn(pageIndex: number): number {
    return withPage(this.pdfium, this.file, pageIndex, ({ pagePtr }) =>
      this.pdfium.raw.FPDFPage_GetAnnotCount(pagePtr),
    );
  }

  /** New annotations stand at the end. */
  private removeAfter(pageIndex: number, count: number) {
    const { raw } = this.pdfium;
    withPage(this.pdfium, this.file, pageIndex, ({ pagePtr }) => {
      for (let last = raw.FPDFPage_GetAnnotCount(pagePtr) - 1; last >= count; last--) {
        raw.FPDFPage_RemoveAnnot(pagePtr, last);
      }
    });
  }

  private async write({ pageIndex, annotation, picture }: WrittenAnnotation) {
    const context = picture && { data: picture.bytes, mimeType: picture.type };
    const page = this.file.pages[pageIndex];
    const contents = this.oversizedContents.shorten(keyOfPage(page), annotation.id, annotation.contents ?? '');
    // The engine would refuse an answer to what it doesn't find: `linkAnswers` looks once everything is there.
    const changes = { contents, inReplyToId: undefined };
    const create = (written: PdfAnnotationObject) =>
      toPromise(this.pdfium.native.createPageAnnotation(this.file, page, { ...written, ...changes }, context as never));
    const count = this.countOn(pageIndex);
    try {
      await create(annotation);
    } catch {
      // Half of it may be there.
      this.removeAfter(pageIndex, count);
      // One odd mark must not keep everybody from saving: a note holds all that is known of it.
      await create({ strokeColor: '#FFFF00', ...annotation, type: PdfAnnotationSubtype.TEXT } as PdfAnnotationObject);
    }
  }

  /** Answers refer to what they answer by its object, and a changed mark is another one while it is written. */
  private linkReplies(pageIndexes: Iterable<number>, parentOf: (answer: string, present: string) => string) {
    const { raw } = this.pdfium;
    const link = (pagePtr: number, annotation: number) => {
      const present = this.withLinked(annotation, 'IRT', (linked) => this.names.of(linked)) ?? '';
      const next = parentOf(this.names.of(annotation), present);
      if (next === present) return;
      withAnnotationNamed(this.pdfium, pagePtr, next, (answered) =>
        raw.EPDFAnnot_SetLinkedAnnot(annotation, 'IRT', answered),
      );
    };
    for (const pageIndex of pageIndexes) {
      withPage(this.pdfium, this.file, pageIndex, ({ pagePtr }) =>
        forEachAnnotation(this.pdfium, this.file, pageIndex, (annotation) => link(pagePtr, annotation)),
      );
    }
  }

  /** Puts the marks into the file while `act` runs, in place of those in `replaced`. */
  async withAnnotationsWritten<T>(
    marks: WrittenAnnotation[],
    replaced: ReplacedAnnotation[],
    act: () => T | Promise<T>,
  ) {
    const excluded = new Set<number>();
    /** By the pages on which something is written. */
    const counts = new Map<number, number>();
    const withWords = new Set<number>();
    let restoreAppearances = () => {};
    try {
      this.excludeReplaced(replaced, excluded);
      for (const pageIndex of new Set(marks.map((mark) => mark.pageIndex))) {
        counts.set(pageIndex, this.countOn(pageIndex));
        withWords.add(keyOfPage(this.file.pages[pageIndex]));
      }
      this.move(marks);
      for (const mark of marks) if (!mark.isMoved) await this.write(mark);
      const answers = new Map(marks.map(({ annotation }) => [annotation.id, annotation.inReplyToId]));
      this.linkReplies(counts.keys(), (answer, present) => answers.get(answer) ?? originalName(present));
      this.writeDates(marks, counts.keys());
      restoreAppearances = this.generatedAppearances.remove();
      // Last: from here on the engine looks at no mark.
      this.setFlags((flags) => flags);
      for (const pageKey of this.oversizedContents.restore()) withWords.add(pageKey);
      this.oversizedFieldValues.restore();
      return await act();
    } finally {
      this.oversizedFieldValues.truncateAgain();
      restoreAppearances();
      const replacedNames = new Set(replaced.map(({ name }) => name));
      this.linkReplies(counts.keys(), (_, present) => (replacedNames.has(present) ? replacedName + present : present));
      for (const [pageIndex, count] of counts) this.removeAfter(pageIndex, count);
      this.restoreReplaced(replaced, excluded);
      this.setFlags(() => hiddenFlag);
      for (const pageKey of withWords) this.oversizedContents.truncatePage(pageKey);
    }
  }
}
