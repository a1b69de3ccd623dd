/*
 * Answers the viewer's calls on one open PDF: reading, rendering, filling in, changing, redacting
 * and saving. `call` is the entrance. It hands rendering to a `RenderQueue` and sends the other
 * methods through a `SerialQueue`, except that a search queues page by page. `openFile` has to
 * come first, because it sets the state that the others share: the file, its annotations and form,
 * its password, and what saving needs to know. Saved bytes come from `write`, which also sees to
 * redacted text, signatures and size. Methods call each other directly, not through `call`,
 * because they already hold the queue.
 */
import type { PdfDocumentObject } from '@embedpdf/models';
import { SerialQueue } from '@/platform/basics/serialQueue';
import type {
  EngineMethods,
  EngineProgress,
  EngineSource,
  RedactedArea,
  RedactedFile,
  RenderedImage,
  RenderRequest,
} from '../protocol';
import { EngineError } from '../protocol';
import { FileAnnotations } from './annotations/FileAnnotations';
import { readAnnotations } from './annotations/readAnnotations';
import { renderAnnotation } from './annotations/renderAnnotation';
import { updateAnnotations } from './annotations/updateAnnotations';
import { withAnnotationsWritten } from './annotations/withAnnotationsWritten';
import { withSteps } from './annotations/withSteps';
import { withoutDrawingRequest } from './drawingRequest';
import { appendChanges } from './fileObjects/appendChanges';
import { inspectFile } from './inspectFile';
import { restoreMetadataType } from './metadataType';
import {
  describeFile,
  indexOfPage,
  isSigned,
  keyOfPage,
  loadFile,
  mayHaveObjectStreams,
  pageInfosOf,
} from './openFile';
import { PdfForm } from './PdfForm';
import { deletePages, imageToPdf, insertBlankPages, insertFile, insertImagePage, movePage, rotatePages } from './pages';
import { documentPointer, type Pdfium, startPdfium, toPromise } from './pdfium';
import { withPdfLibrary } from './pdfLibrary/withPdfLibrary';
import { hasTextUnder } from './redaction/pageContent/markedText';
import { PageCopies } from './redaction/pageContent/PageCopies';
import { redactPages } from './redaction/redactPages';
import { changedAppearance } from './redaction/restoreAppearance';
import { RenderQueue } from './rendering/RenderQueue';
import { loadRepairedFile, repairFile } from './repairedFile';
import { removeSecurityFlag, resaveFile, withWrittenFile, writeFile } from './saving';
import { foldText, readLinks, readOutline, readPageText, searchPage } from './text';

/** Like `EngineMethods`, but with a callback for intermediate results. */
type Methods = {
  /**
   * The three excluded methods have no entry in the table: `start` is a static method, and `call`
   * handles `render` and `cancel` itself. Of the rest, `search` gets the callback as its last
   * parameter.
   */
  [Name in Exclude<keyof EngineMethods, 'start' | 'render' | 'cancel'>]: (
    ...given: Name extends keyof EngineProgress
      ? [...Parameters<EngineMethods[Name]>, progress: (news: EngineProgress[Name]) => void]
      : Parameters<EngineMethods[Name]>
  ) => ReturnType<EngineMethods[Name]> | Promise<ReturnType<EngineMethods[Name]>>;
};

/**
 * `priority` and the partial images matter only for `render`; other methods get `progress` after
 * their own parameters.
 */
interface Call {
  id: number;
  method: string;
  parameters: unknown[];
  priority: number;
  progress(value: unknown): void;
}

/**
 * The `require` stands inside the callback, so that the module is evaluated only when
 * `withPdfLibrary` asks for it. The import in the type leaves nothing behind at run time.
 */
const loadSanitizer = () =>
  withPdfLibrary<typeof import('./redaction/sanitizeFile')>(() => require('./redaction/sanitizeFile'));

const loadPacker = () =>
  withPdfLibrary<typeof import('./fileObjects/packObjects')>(() => require('./fileObjects/packObjects'));

/**
 * The methods that the viewer can call. They run one after the other, because some restore an earlier state of the file
 * if they fail. Rendering pauses meanwhile.
 */
export class Engine {
  private file?: PdfDocumentObject;
  /**
   * Both belong to the same file and are replaced together, because the form is built with these
   * annotations.
   */
  private opened?: { annotations: FileAnnotations; form: PdfForm };
  private readonly drawings: RenderQueue;
  private readonly queue = new SerialQueue();
  /**
   * The number of the newest search. A running search compares it with its own to notice that it
   * is outdated.
   */
  private searchNumber = 0;
  /**
   * Gives each opened file an id of its own, since the previous file is still open while the next
   * one loads.
   */
  private openedCount = 0;
  private password = '';
  /** In bytes. Without its object streams, a file can become ten times as large. */
  private maxUnpackedSize = Number.POSITIVE_INFINITY;
  /** The original file if it has a valid digital signature. Undefined once pages have changed. */
  private signed?: Uint8Array<ArrayBuffer>;
  /** The redacted text; undefined if nothing was redacted. */
  private redacted?: string[];

  static async start(source: EngineSource) {
    return new Engine(await startPdfium(source));
  }

  private constructor(private readonly pdfium: Pdfium) {
    // The callback looks up `opened` at each call, so the one queue also serves files that are
    // opened later.
    this.drawings = new RenderQueue(pdfium, (pageKey) => this.opened?.annotations.prepare(pageKey));
  }

  async call({ id, method, parameters, priority, progress }: Call): Promise<unknown> {
    if (method === 'render') {
      const [request, wantsPartialImages] = parameters as [RenderRequest, boolean];
      return this.render(id, priority, request, wantsPartialImages ? progress : undefined);
    }
    // Doesn't wait in the queue, where it could come too late for the rendering that it should
    // stop.
    if (method === 'cancel') return this.drawings.cancel(parameters[0] as number);
    const own = this.methods as unknown as Record<string, (...given: unknown[]) => unknown>;
    // Inherited names such as "toString" are no methods of the engine, so only own properties
    // count.
    if (!Object.hasOwn(own, method)) throw new EngineError('other', `No such method: ${method}`);
    // `progress` comes after the given parameters, so the sender must fill in every declared one.
    // Otherwise the callback would take the place of a missing parameter.
    const answer = () => own[method](...parameters, progress);
    // A search enters the queue once for each page. If it also held the queue as a whole, its
    // first page would wait for the search itself to end.
    return method === 'search' ? answer() : this.runExclusive(answer);
  }

  /**
   * Never call this from within an action that it runs: the inner action would wait for the outer
   * one, which waits for it.
   */
  private runExclusive<T>(act: () => T | Promise<T>): Promise<T> {
    return this.queue.run(() => this.drawings.pauseWhile(act));
  }

  private render(
    id: number,
    priority: number,
    request: RenderRequest,
    onPartialImage?: Call['progress'],
  ): Promise<RenderedImage> {
    // The promise is settled by the queue, which gets `resolve` and `reject` together with the
    // request.
    return new Promise((resolve, reject) =>
      this.drawings.add({ id, priority, request, resolve, reject, onPartialImage }),
    );
  }

  private get open(): PdfDocumentObject {
    if (!this.file) throw new EngineError('other', 'No file is open');
    return this.file;
  }

  private get annotations(): FileAnnotations {
    if (!this.opened) throw new EngineError('other', 'No file is open');
    return this.opened.annotations;
  }

  private get form(): PdfForm {
    if (!this.opened) throw new EngineError('other', 'No file is open');
    return this.opened.form;
  }

  /**
   * Puts the backup in the place of the open file. The annotations have to be restored before the
   * form, which refers to them. The snapshots must be older than the changes that are to be
   * undone.
   */
  private async restoreBackup(
    backup: ArrayBuffer,
    restoreAnnotations: ReturnType<FileAnnotations['snapshot']>,
    restoreForm: ReturnType<PdfForm['snapshot']>,
  ) {
    const broken = this.open;
    // Both files are open for a moment, so the id has to differ. If loading fails, `file` and
    // `opened` still refer to the old document.
    const file = await loadFile(this.pdfium, `${broken.id}-again`, backup, this.password);
    this.file = file;
    const annotations = restoreAnnotations(file);
    this.opened = { annotations, form: restoreForm(file, annotations) };
    this.drawings.switchTo(file);
    // Comes last, when neither the fields nor the render queue refer to the old document any more.
    await toPromise(this.pdfium.native.closeDocument(broken));
  }

  /** `original` is a copy of the open file. Returns the redacted text and the fields that were cleared. */
  private async redactAreas(areas: RedactedArea[], original: Uint8Array) {
    const clearedFields: RedactedFile['clearedFields'] = [];
    for (const { pageKey, boxes } of areas) {
      const pageIndex = indexOfPage(this.open, pageKey);
      // An area is skipped if its page isn't found in the open file.
      if (pageIndex < 0) continue;
      this.annotations.prepare(pageKey);
      const fields = await this.form.clearUnder(pageIndex, boxes);
      clearedFields.push(...fields.map((field) => ({ pageIndex, field })));
    }
    // The contents of cleared fields count as redacted text too, line by line: "Anna\r\nBern"
    // gives "Anna" and "Bern". Check boxes and radio buttons are left out, as their values are
    // states and not text that was typed.
    const values = clearedFields.flatMap(({ field }) =>
      field.kind === 'check' || field.kind === 'radio' ? [] : field.value.split(/[\r\n]+/),
    );
    // A page of the open file wouldn't do: PDFium damages objects that all copies of the page share.
    const words = await withWrittenFile(this.pdfium, original, this.password, (document) =>
      redactPages(this.pdfium, this.open, document, this.annotations, areas, values),
    );
    clearedFields.push(...(await this.form.clearHidden(words)));
    // Adds to the words of earlier redactions, since every later save has to look for them as
    // well. A new array is made, so the one that `redact` has kept for a failure stays unchanged.
    this.redacted = [...(this.redacted ?? []), ...words];
    return { words, clearedFields };
  }

  /** Reads the saved file again. Throws if it still contains redacted text, or doesn't show what is left. */
  private async verifyRedaction(areas: RedactedArea[], words: string[], bytes: ArrayBuffer) {
    const { pdfium, open } = this;
    // Looks at the open file first, which needs neither pdf-lib nor another copy of the document.
    const hasTextLeft = areas.some(({ pageKey, boxes }) => {
      const pageIndex = indexOfPage(open, pageKey);
      return pageIndex >= 0 && hasTextUnder(readPageText(pdfium, open, pageIndex), boxes);
    });
    if (hasTextLeft) throw new EngineError('area', 'The redacted words are still on the page');
    const { findLeakedText } = await loadSanitizer();
    const written = await this.decrypted(new Uint8Array(bytes));
    const leak = await findLeakedText(pdfium, open, written, words);
    if (leak) throw new EngineError('repeated', 'The redacted words are still in the file', leak.attachment);
    // Several areas may be on the same page, which needs to be compared only once.
    const pageIndexes = new Set(areas.map(({ pageKey }) => indexOfPage(open, pageKey)).filter((index) => index >= 0));
    const isIntact = await withWrittenFile(pdfium, written, '', (document) =>
      [...pageIndexes].every((index) => new PageCopies(pdfium, open, index).isSameIn(document)),
    );
    if (!isIntact) throw new EngineError('area', changedAppearance);
  }

  /**
   * Turns the open file into the bytes to save. `hasNewPages` is set while `extendFile` has added
   * pages. It rules out appending to a signed original and makes sure that the file is sanitized.
   */
  private async write(hasNewPages = false) {
    const written = this.annotations.generatedAppearances.withoutKeys(await this.writeSanitized(hasNewPages));
    if (this.open.isEncrypted) restoreMetadataType(written);
    // After a redaction, the original would bring the redacted text back.
    if (this.signed && !this.redacted && !hasNewPages) {
      // The original goes through the same resaving as the changed file, so `appendChanges` gets
      // two files that were written alike, together with the signed bytes.
      const unchanged = await resaveFile(this.pdfium, this.signed, this.password);
      return appendChanges(this.signed, written, unchanged).buffer;
    }
    if (this.open.isEncrypted) return written.buffer;
    // Packing only reduces the size, so if it fails, the larger file is returned instead of an
    // error. The limit is infinite for files without object streams, which are therefore not
    // packed.
    if (written.length > this.maxUnpackedSize) {
      const { packObjects } = await loadPacker();
      return (await packObjects(written).catch(() => written)).buffer;
    }
    return written.buffer;
  }

  /**
   * Writes the open file and passes it through pdf-lib if something may have to be removed from
   * it. The result is encrypted again with the same password if the sanitizer has changed
   * anything.
   */
  private async writeSanitized(hasNewPages: boolean) {
    const { pdfium, open, password, redacted: words } = this;
    const { isChanged: isFormChanged } = this.form;
    const { removed } = this.annotations;
    const document = documentPointer(pdfium, open);
    // PDFium also encrypts the old cross-reference stream. pdf-lib would fail on it, so it has to be dropped first.
    const written = await resaveFile(pdfium, writeFile(pdfium, document), password);
    // An empty list of words isn't the same as undefined: after a redaction that found no text,
    // the file is still sanitized.
    const isClean = !words && removed.size === 0 && !hasNewPages && pdfium.raw.FPDF_GetFormType(document) <= 0;
    // Most files don't have to wait for pdf-lib.
    if (isClean) return written;
    const { sanitizeFile } = await loadSanitizer();
    const clearedFields = new Set(this.form.clearedFields.values());
    // Decrypting costs another pass through PDFium, so it is done only if there are words to look
    // for.
    const decrypted = words ? await this.decrypted(written) : written;
    const removals = { words, removed, clearedFields, isFormChanged };
    const file = await sanitizeFile(pdfium, open, written, decrypted, removals);
    return file.isChanged ? resaveFile(pdfium, await file.save(), password) : written;
  }

  /**
   * A file without encryption comes back as the same array, not as a copy.
   */
  private decrypted = async (bytes: Uint8Array<ArrayBuffer>) =>
    this.open.isEncrypted ? resaveFile(this.pdfium, bytes, this.password, removeSecurityFlag) : bytes;

  private readonly methods: Methods = {
    // The new file is loaded completely before any field changes. If that fails, for example
    // because of a wrong password, the previous file stays open and usable.
    openFile: async (bytes, password) => {
      this.openedCount += 1;
      const id = `viewer-${this.openedCount}`;
      const { file: stated, content, wasRepaired } = await loadRepairedFile(this.pdfium, id, bytes, password);
      const { file, isUndrawn } = await withoutDrawingRequest(this.pdfium, stated, content, password);
      const previous = this.file;
      this.file = file;
      this.password = password;
      this.redacted = undefined;
      const hasForm = this.pdfium.raw.FPDF_GetFormType(documentPointer(this.pdfium, file)) > 0;
      // A signature is only kept in mind if the file has a form.
      this.signed = hasForm && isSigned(content) ? new Uint8Array(content) : undefined;
      // A file of 400,000 bytes may grow to 1,000,000 before it is packed, since 1.5 times its
      // size is less than that. One of 2,000,000 bytes may grow to 3,000,000.
      this.maxUnpackedSize = mayHaveObjectStreams(content)
        ? Math.max(1_000_000, content.byteLength * 1.5)
        : Number.POSITIVE_INFINITY;
      const annotations = new FileAnnotations(this.pdfium, file);
      const form = new PdfForm(this.pdfium, file, annotations);
      this.opened = { annotations, form };
      // Even if that fails, everything else in the file can be read.
      if (isUndrawn) await form.draw().catch(() => undefined);
      this.drawings.open(file);
      // Closed only now, because the render queue used the previous file until `open` was called.
      if (previous) await toPromise(this.pdfium.native.closeDocument(previous));
      return { ...describeFile(file, content), wasRepaired, isSigned: this.signed !== undefined };
    },

    openImage: (picture) => this.methods.openFile(imageToPdf(this.pdfium, picture), ''),

    readPageText: (pageIndex) => readPageText(this.pdfium, this.open, pageIndex),
    readOutline: () => readOutline(this.pdfium, this.open),
    readLinks: (pageIndex) => {
      this.annotations.prepare(keyOfPage(this.open.pages[pageIndex]));
      return readLinks(this.pdfium, this.open, pageIndex);
    },

    /**
     * Reports hits page by page, starting with the visible page. Other calls can run in between. A newer search cancels
     * this one.
     */
    search: async (words, firstPage, progress) => {
      const number = ++this.searchNumber;
      const folded = foldText(words).trim();
      const count = this.open.pageCount;
      // Wraps around at the end: with 5 pages and `firstPage` 3, the order is 3, 4, 0, 1, 2. If
      // nothing is left of the words after folding, the loop doesn't run and the search counts as
      // complete.
      for (let step = 0; folded && step < count; step++) {
        const hits = await this.runExclusive(() =>
          searchPage(this.pdfium, this.open, (firstPage + step) % count, folded),
        );
        if (hits.length > 0) progress(hits);
        // After every eighth page, a timer lets the worker receive messages. Promises that are
        // already resolved wouldn't give it the chance, so a newer search might not be noticed.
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
    readFieldMaxLength: (pageIndex, fieldName) => this.form.readMaxLength(pageIndex, fieldName),
    setFieldValues: async (settings) => {
      this.drawings.interrupt();
      return this.form.set(settings);
    },
    hasChangedFields: () => this.form.isChanged,

    readAnnotations: () => readAnnotations(this.annotations),
    hideAnnotations: (pageKey, hidden, shown) => {
      this.drawings.interrupt();
      this.annotations.hidden.hide(pageKey, hidden);
      this.annotations.hidden.show(pageKey, shown);
    },
    renderAnnotation: (pageKey, name, box) => renderAnnotation(this.annotations, pageKey, name, box),

    saveFile: async (written, replaced) => {
      this.drawings.interrupt();
      return withAnnotationsWritten(this.annotations, written, replaced, () => this.write());
    },

    redact: async (areas, written, replaced) => {
      this.drawings.interrupt();
      // Leave generated appearances out of the backup. Once saved, they couldn't be told from those of the file.
      const { generatedAppearances } = this.annotations;
      const { buffer: backup } = await withSteps([generatedAppearances.whileSaving()], () =>
        generatedAppearances.withoutKeys(writeFile(this.pdfium, documentPointer(this.pdfium, this.open))),
      );
      // Both snapshots have to be taken before `updateAnnotations`, which already changes the open
      // file.
      const restoreAnnotations = this.annotations.snapshot();
      const restoreForm = this.form.snapshot();
      const before = this.redacted;
      try {
        // Some annotations were in the areas when the file was opened, but the user has moved them since.
        updateAnnotations(this.annotations, written);
        const { words, clearedFields } = await this.redactAreas(areas, new Uint8Array(backup));
        // Has to follow `redactAreas`, which sets the words that `write` removes from the file.
        // The result is returned only after `verifyRedaction` has accepted it.
        const bytes = await this.methods.saveFile(written, replaced);
        await this.verifyRedaction(areas, words, bytes);
        return { bytes, clearedFields };
      } catch (error) {
        // Without this, later saves would look for words that are still allowed in the restored
        // file.
        this.redacted = before;
        await this.restoreBackup(backup, restoreAnnotations, restoreForm);
        throw error;
      }
    },

    changePages: (step) => {
      this.drawings.interrupt();
      this.form.clearCache();
      // The signature covers the original pages, so the next save writes a whole file instead of
      // appending to the signed one.
      this.signed = undefined;
      const { pdfium, open } = this;
      if (step.kind === 'insertBlank') insertBlankPages(pdfium, open, step.indexes);
      else if (step.kind === 'rotate') rotatePages(pdfium, open, step.indexes);
      else if (step.kind === 'move') movePage(pdfium, open, step.from, step.to);
      else {
        // The indexes refer to the pages before the deletion, so the annotations have to go first.
        this.annotations.removeOnPages(step.indexes);
        deletePages(pdfium, open, step.indexes);
      }
      return pageInfosOf(open);
    },
    /** Call this after the file was opened again, to restore the state before PDFium crashed. */
    reapplyChanges: async (changes) => {
      // The order matters, because the indexes in each change count the pages as the changes
      // before it left them.
      for (const change of changes) {
        if (change.kind !== 'redact') {
          this.methods.changePages(change);
          continue;
        }
        // The names of some annotations depend on their position among the others, which may be removed now.
        this.annotations.names.ensureUniqueNames();
        const { pages } = this.open;
        // The copy is written anew for each redaction, so that it contains the changes repeated so
        // far. The words are collected again too, and later saves look for them.
        await this.redactAreas(
          change.areas.map(({ pageIndex, boxes }) => ({ pageKey: keyOfPage(pages[pageIndex]), boxes })),
          writeFile(this.pdfium, documentPointer(this.pdfium, this.open)),
        );
      }
      return pageInfosOf(this.open);
    },

    /** The open file contains the new pages only while the copy is written. */
    extendFile: async (index, added, written, replaced) => {
      const { pdfium, open } = this;
      this.drawings.interrupt();
      // Read before the insertion, while the form has only the fields of the open file.
      const fieldNames = await this.form.names();
      const before = open.pageCount;
      // Counts at the moment of the call. If the insertion fails halfway, exactly the pages that
      // have arrived are deleted.
      const countAdded = () => open.pageCount - before;
      return withAnnotationsWritten(this.annotations, written, replaced, async () => {
        try {
          // Tells the two types apart: an image has `bytes`, an `ArrayBuffer` doesn't.
          if ('bytes' in added) insertImagePage(pdfium, open, index, added);
          else await insertFile(pdfium, open, index, added, fieldNames);
          this.annotations.names.renew(index, countAdded());
          // The count is taken before `finally` deletes the pages again: 3 pages added to 10 give
          // 13.
          return { bytes: await this.write(true), pageCount: open.pageCount };
        } finally {
          // Also runs after a failure. With `index` 4 and 3 added pages, it deletes 4, 5 and 6; if
          // none were added, the list is empty.
          deletePages(
            pdfium,
            open,
            Array.from({ length: countAdded() }, (_, offset) => index + offset),
          );
        }
      });
    },

    inspectFile: (bytes, password, longSide) => inspectFile(this.pdfium, bytes, password, longSide),
    repairFile: (bytes) => repairFile(this.pdfium, bytes),
  };
}
