import type { PdfDocumentObject } from '@embedpdf/models';
import { SerialQueue } from '@/platform/serialQueue';
import type {
  EngineMethods,
  EngineProgress,
  EngineSource,
  RedactedArea,
  RedactedFile,
  RenderedImage,
  RenderRequest,
} from '../protocol';
import { EngineFailure } from '../protocol';
import { FileAnnotations } from './annotations/fileAnnotations';
import { withoutUnusedResources } from './fileSyntax/unusedResources';
import { FormFile } from './forms';
import { inspectFile } from './inspectFile';
import { describeFile, indexOfPage, keyOfPage, loadFile, pageInfo } from './openFile';
import {
  deletePages,
  insertBlankPages,
  insertFile,
  insertPicture,
  movePage,
  pictureAsFile,
  rotatePages,
} from './pages';
import { documentPointer, type Pdfium, settle, startPdfium } from './pdfium';
import { hasTextUnder } from './redaction/redactedText';
import { redact } from './redaction/redactPages';
import { sanitizeFile } from './redaction/sanitizeFile';
import { hasLeakedText } from './redaction/verifyRedaction';
import { RenderQueue } from './rendering/renderQueue';
import { loadRepairedFile, repairFile } from './repairedFile';
import { withoutProtection, writeCleanFile, writeFile } from './saving';
import { foldText, readLinks, readOutline, readPageText, searchPage } from './text';

/** The methods that need no more than what the page gave, and its ear where they tell something before the end. */
type Methods = {
  [Name in Exclude<keyof EngineMethods, 'start' | 'draw' | 'cancel'>]: (
    ...given: Name extends keyof EngineProgress
      ? [...Parameters<EngineMethods[Name]>, progress: (news: EngineProgress[Name]) => void]
      : Parameters<EngineMethods[Name]>
  ) => ReturnType<EngineMethods[Name]> | Promise<ReturnType<EngineMethods[Name]>>;
};

interface Call {
  id: number;
  method: string;
  parameters: unknown[];
  priority: number;
  progress(value: unknown): void;
}

/**
 * The methods that a page may call. Each has the file to itself until it has ended, since some put it back as it was then;
 * only drawings are laid aside meanwhile.
 */
export class Engine {
  private file?: PdfDocumentObject;
  private opened?: { annotations: FileAnnotations; form: FormFile };
  private readonly drawings: RenderQueue;
  private readonly queue = new SerialQueue();
  private searchNumber = 0;
  private openings = 0;
  private password = '';
  /** The words that were blacked out; absent where nothing was. */
  private redacted?: string[];

  static async start(source: EngineSource, repairScript: string) {
    return new Engine(await startPdfium(source), repairScript);
  }

  private constructor(
    private readonly pdfium: Pdfium,
    private readonly repairScript: string,
  ) {
    this.drawings = new RenderQueue(pdfium, (pageKey) => this.opened?.annotations.prepare(pageKey));
  }

  async call({ id, method, parameters, priority, progress }: Call): Promise<unknown> {
    if (method === 'draw') {
      const [request, isLookedAt] = parameters as [RenderRequest, boolean];
      return this.draw(id, priority, request, isLookedAt ? progress : undefined);
    }
    if (method === 'cancel') return this.drawings.cancel(parameters[0] as number);
    const own = this.methods as unknown as Record<string, (...given: unknown[]) => unknown>;
    if (!Object.hasOwn(own, method)) throw new EngineFailure('other', `No such method: ${method}`);
    const answer = () => own[method](...parameters, progress);
    return method === 'search' ? answer() : this.alone(answer);
  }

  private alone<T>(act: () => T | Promise<T>): Promise<T> {
    return this.queue.run(() => this.drawings.pauseFor(act));
  }

  private draw(
    id: number,
    priority: number,
    request: RenderRequest,
    tellUnfinished?: Call['progress'],
  ): Promise<RenderedImage> {
    return new Promise((settle, fail) => this.drawings.add({ id, priority, request, settle, fail, tellUnfinished }));
  }

  private get open(): PdfDocumentObject {
    if (!this.file) throw new EngineFailure('other', 'No file is open');
    return this.file;
  }

  private get annotations(): FileAnnotations {
    if (!this.opened) throw new EngineFailure('other', 'No file is open');
    return this.opened.annotations;
  }

  private get form(): FormFile {
    if (!this.opened) throw new EngineFailure('other', 'No file is open');
    return this.opened.form;
  }

  private async putBack(backup: ArrayBuffer, annotationsOf: ReturnType<FileAnnotations['remember']>) {
    const broken = this.open;
    const file = await loadFile(this.pdfium, `${broken.id}-again`, backup, this.password);
    this.file = file;
    const annotations = annotationsOf(file);
    this.opened = { annotations, form: this.form.movedTo(file, annotations) };
    this.drawings.goOnWith(file);
    await settle(this.pdfium.native.closeDocument(broken));
  }

  /** Gives the words that went, and the fields that are empty now. */
  private async blackOut(areas: RedactedArea[]) {
    const emptied: RedactedFile['emptied'] = [];
    for (const { pageKey, boxes } of areas) {
      const pageIndex = indexOfPage(this.open, pageKey);
      if (pageIndex < 0) continue;
      this.annotations.prepare(pageKey);
      const fields = await this.form.emptyUnder(pageIndex, boxes);
      emptied.push(...fields.map((field) => ({ pageIndex, field })));
    }
    const values = emptied.flatMap(({ field }) => (field.kind === 'check' ? [] : field.value.split(/[\r\n]+/)));
    const words = await redact(this.pdfium, this.open, this.annotations, areas, values);
    emptied.push(...(await this.form.emptyUnseen(words)));
    this.redacted = [...(this.redacted ?? []), ...words];
    return { words, emptied };
  }

  /** What was blacked out must be gone for everybody: the written file is read once more. */
  private async checkRedacted(areas: RedactedArea[], words: string[], bytes: ArrayBuffer) {
    const { pdfium, open } = this;
    const isUnderBlack = areas.some(({ pageKey, boxes }) => {
      const pageIndex = indexOfPage(open, pageKey);
      return pageIndex >= 0 && hasTextUnder(pdfium, open, pageIndex, boxes);
    });
    if (isUnderBlack) throw new EngineFailure('other', 'The redacted words are still on the page');
    if (await hasLeakedText(pdfium, open, new Uint8Array(await this.readable(bytes)), words)) {
      throw new EngineFailure('repeated', 'The redacted words are still in the file');
    }
  }

  private async write() {
    const { pdfium, open, redacted } = this;
    const { emptied, isChanged: isFormChanged } = this.form;
    const { removed } = this.annotations;
    const takenOut = { removed, emptied: emptied.values(), isFormChanged };
    const bytes = writeCleanFile(pdfium, documentPointer(pdfium, open), takenOut);
    if (!redacted) return bytes;
    const readable = await this.readable(bytes);
    return withoutUnusedResources(pdfium, sanitizeFile(pdfium, open, bytes, readable, redacted), readable);
  }

  private readable = async (bytes: ArrayBuffer) =>
    this.open.isEncrypted ? withoutProtection(this.pdfium, bytes, this.password) : bytes;

  private readonly methods: Methods = {
    openFile: async (bytes, password) => {
      this.openings += 1;
      const id = `viewer-${this.openings}`;
      const { file, content, wasRepaired } = await loadRepairedFile(
        this.pdfium,
        this.repairScript,
        id,
        bytes,
        password,
      );
      const previous = this.file;
      this.file = file;
      this.password = password;
      this.redacted = undefined;
      const annotations = new FileAnnotations(this.pdfium, file);
      this.opened = { annotations, form: new FormFile(this.pdfium, file, annotations) };
      this.drawings.open(file);
      if (previous) await settle(this.pdfium.native.closeDocument(previous));
      return { ...describeFile(file, content), wasRepaired };
    },

    openPicture: (picture) => this.methods.openFile(pictureAsFile(this.pdfium, picture), ''),

    readPageText: (pageIndex) => readPageText(this.pdfium, this.open, pageIndex),
    readOutline: () => readOutline(this.pdfium, this.open),
    readLinks: (pageIndex) => {
      this.annotations.prepare(keyOfPage(this.open.pages[pageIndex]));
      return readLinks(this.pdfium, this.open, pageIndex);
    },

    /** Tells hits page by page, beginning with the page in view, and lets others in between. A newer search ends an older one. */
    search: async (words, firstPage, progress) => {
      const number = ++this.searchNumber;
      const folded = foldText(words.trim());
      const count = this.open.pageCount;
      for (let step = 0; folded && step < count; step++) {
        const hits = await this.alone(() => searchPage(this.pdfium, this.open, (firstPage + step) % count, folded));
        if (hits.length > 0) progress(hits);
        if (step % 8 === 7) await new Promise((resolve) => setTimeout(resolve));
        if (number !== this.searchNumber) return false;
      }
      return true;
    },

    countFields: () => this.form.count(),
    readWidgets: (pageIndex) => {
      this.annotations.prepare(keyOfPage(this.open.pages[pageIndex]));
      return this.form.read(pageIndex);
    },
    readFieldLimit: (pageIndex, fieldName) => this.form.readLimit(pageIndex, fieldName),
    setFields: async (settings) => {
      this.drawings.interrupt();
      return this.form.set(settings);
    },

    readAnnotations: () => this.annotations.read(),
    hideAnnotations: (pageKey, hidden, shown) => {
      this.drawings.interrupt();
      this.annotations.hide(pageKey, hidden);
      this.annotations.show(pageKey, shown);
    },
    drawAnnotation: (pageKey, name, box) => this.annotations.draw(pageKey, name, box),

    saveFile: async (marks, replaced) => {
      this.drawings.interrupt();
      return this.annotations.whileWritten(marks, replaced, () => this.write());
    },

    redact: async (areas, marks, replaced) => {
      this.drawings.interrupt();
      const backup = this.annotations.whileBare(() => writeFile(this.pdfium, documentPointer(this.pdfium, this.open)));
      const annotationsOf = this.annotations.remember();
      const before = this.redacted;
      const { isChanged } = this.form;
      try {
        // Some marks lay under the black when the file was opened, but no longer do.
        this.annotations.move(marks);
        const { words, emptied } = await this.blackOut(areas);
        const bytes = await this.methods.saveFile(marks, replaced);
        await this.checkRedacted(areas, words, bytes);
        return { bytes, emptied };
      } catch (error) {
        this.redacted = before;
        await this.putBack(backup, annotationsOf);
        this.form.isChanged = isChanged;
        throw error;
      }
    },

    changePages: (step) => {
      this.drawings.interrupt();
      this.form.forget();
      const { pdfium, open } = this;
      if (step.kind === 'insertBlank') insertBlankPages(pdfium, open, step.indexes);
      else if (step.kind === 'rotate') rotatePages(pdfium, open, step.indexes);
      else if (step.kind === 'delete') deletePages(pdfium, open, step.indexes);
      else movePage(pdfium, open, step.from, step.to);
      return pageInfo(open);
    },
    /** Brings the file, opened once more, to where it was when the engine was lost. */
    reapplyChanges: async (changes) => {
      for (const change of changes) {
        if (change.kind !== 'redact') {
          this.methods.changePages(change);
          continue;
        }
        // Some are named by their place among the others, which may go now.
        this.annotations.names.nameAll();
        const { pages } = this.open;
        await this.blackOut(
          change.areas.map(({ pageIndex, boxes }) => ({ pageKey: keyOfPage(pages[pageIndex]), boxes })),
        );
      }
      return pageInfo(this.open);
    },

    /** Writes the file with more pages in it. The open one has them just for that while. */
    extendFile: async (index, added, marks, replaced) => {
      const { pdfium, open } = this;
      this.drawings.interrupt();
      const fieldNames = await this.form.names();
      const before = open.pageCount;
      const countAdded = () => open.pageCount - before;
      return this.annotations.whileWritten(marks, replaced, async () => {
        try {
          if ('bytes' in added) insertPicture(pdfium, open, index, added);
          else await insertFile(pdfium, open, index, added, fieldNames);
          this.annotations.names.renew(index, countAdded());
          return { bytes: await this.write(), pageCount: open.pageCount };
        } finally {
          deletePages(
            pdfium,
            open,
            Array.from({ length: countAdded() }, (_, offset) => index + offset),
          );
        }
      });
    },

    inspectFile: (bytes, password, longSide) => inspectFile(this.pdfium, this.repairScript, bytes, password, longSide),
    repairFile: (bytes) => repairFile(this.pdfium, this.repairScript, bytes),
  };
}
