import type { PageFile } from '@/viewer-bridge/document-view/messages';
import { fittingStep, type PageChange, type PageStep, placeAfter, readPageSteps, StoredFile } from '@/xfdf/pageSteps';
import type { EngineMarks } from '../annotations/EngineMarks';
import type { MarkStore } from '../annotations/MarkStore';
import type { Bookmarks } from '../bookmarks/Bookmarks';
import type { AppBridge } from '../bridge/AppBridge';
import { pdfFile } from '../bridge/pdfFile';
import type { OpenDocument } from '../document/OpenDocument';
import { isPicture, type PicturePage, pictureAsPage } from '../document/pictureFile';
import type { EngineClient } from '../engine/EngineClient';
import { EngineFailure, type PageFacts } from '../engine/protocol';
import type { Notices } from '../Notices';
import { type PickSource, pickFiles } from '../pickFile';
import type { Rights } from '../Rights';
import { Signal } from '../Signal';

/** The service takes no file of this size or more. */
const tooLarge = 209_715_200;
const mergeTypes: Record<PickSource, number> = { camera: 0, library: 1, file: 2 };

interface Parts {
  bridge: AppBridge;
  engine: EngineClient;
  document: OpenDocument;
  store: MarkStore;
  engineMarks: EngineMarks;
  bookmarks: Bookmarks;
  rights: Rights;
  notices: Notices;
  endOpenEdits(): void;
  saveFile<T>(use: (bytes: ArrayBuffer) => T): Promise<T>;
}

function readChanges(text: string): PageChange[] {
  const content: PageChange | PageChange[] = JSON.parse(text);
  return Array.isArray(content) ? content : [content];
}

/** An engine that broke down over a call has done nothing of it; the next one has the file again. */
const hasBrokenDown = (error: unknown) =>
  error instanceof EngineFailure && (error.kind === 'stopped' || error.kind === 'cancelled');

/**
 * The service orders all changes of the pages. What somebody wants to do with them is only told here; it happens when it
 * comes back, like everybody's.
 */
export class PageTools {
  /** From the use of a tool until the app says that its step is done, or refused. */
  readonly isBusy = new Signal(false);
  private asked?: PageStep;
  /** Told by the service, but not done here yet. None may be left out: all later ones count on it. */
  private waiting: PageChange[] = [];
  /** Own steps that the stored file lacks. */
  private hasUnsavedSteps = false;
  private isBeingStored = false;
  private storing: Promise<void> = Promise.resolve();
  /** The pages have other numbers or look different now. */
  onChange?: () => void;

  constructor(private readonly parts: Parts) {}

  get isOffered() {
    return !this.parts.bridge.properties.value.disabledElements?.includes('editPagesButton');
  }

  private get count() {
    return this.parts.document.pages.value.length;
  }

  /** Another file is open. */
  forget() {
    this.waiting = [];
    this.hasUnsavedSteps = false;
    this.free();
  }

  private free() {
    this.asked = undefined;
    this.isBusy.value = false;
  }

  /** The steps that a file lacks as it is opened. Everything else that is known of its pages counts them already. */
  async complete(text: string | undefined) {
    for (const step of readPageSteps(text)) {
      const fitting = fittingStep(step, this.count);
      if (fitting) this.parts.document.pages.value = await this.changeFile(fitting);
    }
  }

  /** The only way in which the pages of an open document change. An empty list frees the tools. */
  async replay(text: string) {
    const changes = readChanges(text);
    await this.parts.engineMarks.inTurn(async () => {
      this.waiting.push(...changes);
      try {
        for (; this.waiting.length > 0; this.waiting.shift()) await this.take(this.waiting[0]);
      } catch (error) {
        this.parts.notices.show('The pages could not be changed');
        throw error;
      }
      if (changes.length === 0) this.free();
    });
  }

  private async take(change: PageChange) {
    const { bridge, document, bookmarks } = this.parts;
    const [read] = readPageSteps(JSON.stringify(change));
    const step = read && fittingStep(read, this.count);
    const pages = step && (await this.changeFile(step));
    // Nothing waits from here on: whatever is told of the pages is told of those before, or of those after.
    bridge.pageRevision = change.pageRevision ?? bridge.pageRevision;
    if ((Object.values(StoredFile) as string[]).includes(change.type)) this.hasUnsavedSteps = false;
    if (!pages) return;
    if (JSON.stringify(step) === JSON.stringify(this.asked)) this.hasUnsavedSteps = true;
    document.pages.value = pages;
    bookmarks.renumber((index) => placeAfter(step, index));
    this.dropMarksOfGonePages();
    this.onChange?.();
  }

  /** Gives the pages as they are afterwards. */
  private async changeFile(step: PageStep): Promise<PageFacts[]> {
    const { engine, document } = this.parts;
    const pages = await engine.changePages(step).catch((error) => {
      if (hasBrokenDown(error)) return engine.changePages(step);
      throw error;
    });
    document.done.push(step);
    return pages;
  }

  private dropMarksOfGonePages() {
    const { store, engineMarks } = this.parts;
    engineMarks.withoutEngine(() => {
      for (const mark of store.all()) if (!store.hasPage(mark.pageKey)) store.remove(mark.name);
    });
  }

  /** `tell` gets the numbers that the chosen pages have now. Nothing happens once one of them is gone. */
  private ask(keys: number[], tell: (indexes: number[]) => PageStep) {
    const { document, rights } = this.parts;
    if (this.isBusy.value || !rights.askToChangePages()) return;
    const indexes = keys.map((key) => document.indexOfPage(key)).sort((a, b) => a - b);
    if (indexes.includes(-1)) return;
    this.isBusy.value = true;
    this.asked = tell(indexes);
  }

  insertBlank(after: number) {
    this.ask([after], ([place]) => {
      this.parts.bridge.emit('onAddedBlankedPages', { pageNumbers: [place + 2], totalPages: this.count + 1 });
      return { kind: 'insertBlank', indexes: [place + 1] };
    });
  }

  rotate(keys: number[]) {
    this.ask(keys, (indexes) => {
      this.parts.bridge.emit('onRotatePages', { pageNumbers: indexes.map((index) => index + 1) });
      return { kind: 'rotate', indexes };
    });
  }

  /** To where another page stands. */
  move(key: number, target: number) {
    const { bridge, document } = this.parts;
    if (key === target) return;
    this.ask([key, target], () => {
      const [from, to] = [document.indexOfPage(key), document.indexOfPage(target)];
      bridge.emit('onMovePages', { pagesToMove: from + 1, insertBeforePage: to + 1 });
      return { kind: 'move', from, to };
    });
  }

  delete(keys: number[]) {
    const { store, bridge, engineMarks, notices } = this.parts;
    return engineMarks.inTurn(() => {
      if (keys.length >= this.count) {
        notices.show('A document keeps at least one page');
        return;
      }
      this.ask(keys, (indexes) => {
        bridge.emit('onDeletePages', {
          pageNumbers: indexes.map((index) => index + 1),
          deletedAnnotIds: keys.flatMap((key) => store.onPage(key).map(({ name }) => name)),
          totalPages: this.count - keys.length,
        });
        return { kind: 'delete', indexes };
      });
    });
  }

  async insertFile(after: number, source: PickSource) {
    const { bridge, rights } = this.parts;
    if (!rights.askToChangePages()) return;
    const [file] = await pickFiles(source);
    if (!file) return;
    await this.insert(after, source, file);
    bridge.dropPhoto(file);
  }

  private async insert(after: number, source: PickSource, file: File) {
    const { document, bridge, notices, engineMarks, endOpenEdits } = this.parts;
    if (this.isBusy.value) return;
    if (document.size + file.size >= tooLarge) {
      bridge.emit('onTrackingEvents', { eventName: 'Page Tools', eventInfo: 'bannerViewed' });
      notices.show('The document would become larger than 200 MB');
      return;
    }
    this.isBusy.value = true;
    endOpenEdits();
    try {
      const bytes = await file.arrayBuffer();
      const added = isPicture(bytes) ? await pictureAsPage(bytes) : bytes;
      await engineMarks.inTurn(async () => {
        const place = document.indexOfPage(after) + 1;
        if (place === 0) return this.free();
        const { pageCount, path } = await this.writeWith(added, place);
        this.beginStoring();
        bridge.emit('onFileAdded', {
          pageNumber: place + 1,
          mimeType: file.type || 'application/pdf',
          fileURL: file.name,
          totalPagesBeforeMerge: this.count,
          totalPages: pageCount,
          typeMergePage: mergeTypes[source],
          path,
        });
      });
    } catch (error) {
      this.free();
      const isProtected = error instanceof EngineFailure && error.kind === 'password';
      notices.show(isProtected ? 'This file is protected by a password' : 'This file cannot be added');
    }
  }

  /** The document as it would be. The open one stays as it is: the app opens anew what it has stored. */
  private async writeWith(added: ArrayBuffer | PicturePage, place: number) {
    const { engine, engineMarks } = this.parts;
    const { marks, replaced } = await engineMarks.collect();
    const { bytes, pageCount } = await engine.extendFile(place, added, marks, replaced);
    return { pageCount, path: pdfFile(bytes) };
  }

  private beginStoring() {
    this.hasUnsavedSteps = false;
    this.isBeingStored = true;
  }

  /** The file goes to the service if it lacks own steps. Ends when the app has it. */
  store(): Promise<void> {
    if (this.hasUnsavedSteps) this.storing = this.write();
    return this.storing;
  }

  private async write() {
    this.beginStoring();
    const { bridge, notices, saveFile } = this.parts;
    const tell = (path: '' | PageFile) =>
      bridge.emit('onShowConfirmApplyRedactPopUp', {
        redactionMode: 'saveRedactionDocument',
        isFromPageTool: true,
        path,
      });
    bridge.emit('onDismissLoading', { onDismissLoadingStatus: false });
    try {
      await saveFile((bytes) => tell(pdfFile(bytes)));
    } catch {
      this.hasUnsavedSteps = true;
      notices.show('The document could not be saved');
      tell('');
      bridge.emit('onDismissLoading', { onDismissLoadingStatus: true });
    }
  }

  /** The user is on the way out, or a colleague's file is newer: the service has the steps themselves. */
  leaveUnsaved() {
    this.hasUnsavedSteps = false;
  }

  /** The app says whether the service has them; without them the next closing saves again. */
  noticeStored(isStored: boolean) {
    if (this.isBeingStored && !isStored) this.hasUnsavedSteps = true;
    this.isBeingStored = false;
  }
}
