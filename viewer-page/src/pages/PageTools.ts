import type { PageFile } from '@/viewer-bridge/document-view/messages';
import { fittingStep, type PageStep, placeAfter, readPageSteps } from '@/xfdf/pageSteps';
import type { EngineMarks } from '../annotations/EngineMarks';
import type { MarkEditor } from '../annotations/MarkEditor';
import type { MarkStore } from '../annotations/MarkStore';
import type { Bookmarks } from '../bookmarks/Bookmarks';
import type { AppBridge } from '../bridge/AppBridge';
import { pdfFile } from '../bridge/pdfFile';
import type { OpenDocument } from '../document/OpenDocument';
import { isPicture, pictureAsPage } from '../document/pictureFile';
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
  editor: MarkEditor;
  engineMarks: EngineMarks;
  bookmarks: Bookmarks;
  rights: Rights;
  notices: Notices;
  saveFile(): Promise<ArrayBuffer>;
}

/** Changes the pages of the open file, here and for everybody else. */
export class PageTools {
  readonly isBusy = new Signal(false);
  /** Steps that the stored file lacks. */
  private hasUnsavedSteps = false;
  private isBeingStored = false;
  /** Everything that happened to the pages since the file was opened. */
  private taken: PageStep[] = [];
  /** The pages have other numbers or look different now. */
  onChange?: () => void;

  constructor(private readonly parts: Parts) {}

  get isOffered() {
    return !this.parts.bridge.properties.value.disabledElements?.includes('editPagesButton');
  }

  private get count() {
    return this.parts.document.pages.value.length;
  }

  forget() {
    this.taken = [];
    this.hasUnsavedSteps = false;
  }

  /** Brings the file of a new engine to where the lost one was. */
  async catchUp(pages: PageFacts[]): Promise<PageFacts[]> {
    let latest = pages;
    for (const step of this.taken) {
      const fitting = fittingStep(step, latest.length);
      if (fitting) latest = await this.parts.engine.changePages(fitting);
    }
    return latest;
  }

  private async take(step: PageStep) {
    const { engine, bookmarks, document } = this.parts;
    const pages = await engine.changePages(step);
    this.taken.push(step);
    // While a file opens, the app's list has the pages as they will be.
    if (document.state.value === 'open') bookmarks.renumber((index) => placeAfter(step, index));
    this.show(pages);
  }

  private show(pages: PageFacts[]) {
    const { document, store, engineMarks } = this.parts;
    document.pages.value = pages;
    engineMarks.withoutEngine(() => {
      for (const mark of store.all()) if (!store.hasPage(mark.pageKey)) store.remove(mark.name);
    });
    this.onChange?.();
  }

  /** Steps of others, and those of the service that the file doesn't hold yet. */
  async replay(text: string | undefined) {
    for (const step of readPageSteps(text)) {
      const fitting = fittingStep(step, this.count);
      if (fitting) await this.take(fitting);
    }
  }

  private async change(step: PageStep, tell: () => void) {
    const { rights, notices } = this.parts;
    if (this.isBusy.value || !rights.askToChangePages()) return;
    this.isBusy.value = true;
    try {
      await this.take(step);
      this.hasUnsavedSteps = true;
      tell();
    } catch {
      notices.show('The pages could not be changed');
    } finally {
      this.isBusy.value = false;
    }
  }

  insertBlank(index: number) {
    return this.change({ kind: 'insertBlank', indexes: [index] }, () =>
      this.parts.bridge.emit('onAddedBlankedPages', { pageNumbers: [index + 1], totalPages: this.count }),
    );
  }

  rotate(indexes: number[]) {
    return this.change({ kind: 'rotate', indexes }, () =>
      this.parts.bridge.emit('onRotatePages', { pageNumbers: indexes.map((index) => index + 1) }),
    );
  }

  move(from: number, to: number) {
    if (from === to) return Promise.resolve();
    return this.change({ kind: 'move', from, to }, () =>
      this.parts.bridge.emit('onMovePages', { pagesToMove: from + 1, insertBeforePage: to + 1 }),
    );
  }

  async delete(indexes: number[]) {
    const { store, editor, bridge, engineMarks, notices, document } = this.parts;
    if (indexes.length >= this.count) {
      notices.show('A document keeps at least one page');
      return;
    }
    await engineMarks.known();
    const keys = indexes.map((index) => document.pages.value[index].key);
    const names = keys.flatMap((key) => store.onPage(key).map(({ name }) => name));
    await this.change({ kind: 'delete', indexes }, () => {
      // Their comments would else stay in everybody's lists, without a page.
      for (const name of names) editor.tellGone(name);
      const pageNumbers = indexes.map((index) => index + 1);
      bridge.emit('onDeletePages', { pageNumbers, deletedAnnotIds: names, totalPages: this.count });
    });
  }

  async insertFiles(index: number, source: PickSource) {
    if (!this.parts.rights.askToChangePages()) return;
    const [file] = await pickFiles(source);
    if (!file || this.isBusy.value) return;
    this.isBusy.value = true;
    try {
      await this.insertFile(index, file, source);
    } catch (error) {
      const isProtected = error instanceof EngineFailure && error.kind === 'password';
      this.parts.notices.show(isProtected ? 'This file is protected by a password' : 'This file cannot be added');
    } finally {
      this.isBusy.value = false;
    }
  }

  private async insertFile(index: number, file: File, source: PickSource) {
    const { engine, document, bridge, notices, bookmarks, engineMarks } = this.parts;
    if (document.size + file.size >= tooLarge) {
      bridge.emit('onTrackingEvents', { eventName: 'Page Tools', eventInfo: 'bannerViewed' });
      notices.show('The document would become larger than 200 MB');
      return;
    }
    const bytes = await file.arrayBuffer();
    const before = this.count;
    const pages = isPicture(bytes)
      ? await engine.insertPicture(index, await pictureAsPage(bytes))
      : await engine.insertFile(index, bytes);
    const added = pages.length - before;
    bookmarks.renumber((page) => (page < index ? page : page + added));
    document.size += file.size;
    this.show(pages);
    await engineMarks.load();
    bridge.emit('onFileAdded', {
      pageNumber: index + 1,
      mimeType: file.type || 'application/pdf',
      fileURL: file.name,
      totalPagesBeforeMerge: before,
      totalPages: pages.length,
      typeMergePage: mergeTypes[source],
    });
  }

  /** The thumbnails were closed: the changed file goes to the service. */
  async finish() {
    if (!this.hasUnsavedSteps) return;
    this.hasUnsavedSteps = false;
    this.isBeingStored = true;
    const { bridge, notices, saveFile } = this.parts;
    const tell = (path: '' | PageFile) =>
      bridge.emit('onShowConfirmApplyRedactPopUp', {
        redactionMode: 'saveRedactionDocument',
        isFromPageTool: true,
        path,
      });
    bridge.emit('onDismissLoading', { onDismissLoadingStatus: false });
    try {
      tell(pdfFile(await saveFile()));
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
