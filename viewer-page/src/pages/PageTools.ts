import type { PageFile } from '@/viewer-bridge/document-view/messages';
import { type PageChange, type PageStep, pageIndexAfter, readPageSteps, StoredFile, validStep } from '@/xfdf/pageSteps';
import { MAXIMUM_FILE_BYTES, WOULD_BECOME_TOO_LARGE } from '@/xfdf/sizeLimit';
import type { AnnotationStore } from '../annotations/AnnotationStore';
import type { EngineAnnotations } from '../annotations/EngineAnnotations';
import type { Bookmarks } from '../bookmarks/Bookmarks';
import type { AppBridge } from '../bridge/AppBridge';
import { pdfFile } from '../bridge/pdfFile';
import { type EncodedImage, isImage, toPageImage } from '../document/imageFile';
import type { OpenDocument } from '../document/OpenDocument';
import type { EngineClient } from '../engine/EngineClient';
import { EngineError, type PageInfo } from '../engine/protocol';
import type { Permissions } from '../Permissions';
import { type PickSource, pickFiles } from '../pickFile';
import { Signal } from '../Signal';
import type { Toasts } from '../Toasts';

const mergeTypes: Record<PickSource, number> = { camera: 0, library: 1, file: 2 };

interface Parts {
  bridge: AppBridge;
  engine: EngineClient;
  document: OpenDocument;
  store: AnnotationStore;
  engineAnnotations: EngineAnnotations;
  bookmarks: Bookmarks;
  permissions: Permissions;
  toasts: Toasts;
  endOpenEdits(): void;
  saveFile<T>(use: (bytes: ArrayBuffer) => T): Promise<T>;
}

function readChanges(text: string): PageChange[] {
  const content: PageChange | PageChange[] = JSON.parse(text);
  return Array.isArray(content) ? content : [content];
}

/** After a crash of PDFium, the call can be repeated: the change wasn't applied, and the file is open again. */
const isEngineCrash = (error: unknown) =>
  error instanceof EngineError && (error.kind === 'stopped' || error.kind === 'cancelled');

/**
 * Requests page changes and applies them. The server decides their order, so the user's own changes are also applied
 * only when they come back from it.
 */
export class PageTools {
  /** True from a request until the app reports that it was completed or rejected. */
  readonly isBusy = new Signal(false);
  private requestedStep?: PageStep;
  /** Changes received but not applied yet. Later ones build on them, so none may be skipped, even after an error. */
  private pendingChanges: PageChange[] = [];
  /** True if the stored file lacks page changes of this user. */
  private hasUnsavedSteps = false;
  private isSaving = false;
  private storing: Promise<void> = Promise.resolve();
  /** Called after pages were moved, added, deleted or rotated. */
  onChange?: () => void;

  constructor(private readonly parts: Parts) {}

  get isAvailable() {
    return !this.parts.bridge.properties.value.disabledElements?.includes('editPagesButton');
  }

  private get count() {
    return this.parts.document.pages.value.length;
  }

  /** Called when another file opens. */
  forget() {
    this.pendingChanges = [];
    this.hasUnsavedSteps = false;
    this.endBusy();
  }

  private endBusy() {
    this.requestedStep = undefined;
    this.isBusy.value = false;
  }

  /**
   * Applies the page changes that the opened file lacks. Annotations and bookmarks already refer to the pages after
   * them.
   */
  async complete(text: string | undefined) {
    for (const step of readPageSteps(text)) {
      const fitting = validStep(step, this.count);
      if (fitting) this.parts.document.pages.value = await this.changeFile(fitting);
    }
  }

  /**
   * Applies page changes from the server. An empty list means that the request is finished, and enables the tools
   * again.
   */
  async replay(text: string) {
    const changes = readChanges(text);
    await this.parts.engineAnnotations.runExclusive(async () => {
      this.pendingChanges.push(...changes);
      try {
        for (; this.pendingChanges.length > 0; this.pendingChanges.shift())
          await this.applyChange(this.pendingChanges[0]);
      } catch (error) {
        this.parts.toasts.show('The pages could not be changed');
        throw error;
      }
      if (changes.length === 0) this.endBusy();
    });
  }

  private async applyChange(change: PageChange) {
    const { bridge, document, bookmarks } = this.parts;
    const [read] = readPageSteps(JSON.stringify(change));
    const step = read && validStep(read, this.count);
    const pages = step && (await this.changeFile(step));
    // Don't `await` below: events must never see the new revision together with the old pages.
    bridge.pageRevision = change.pageRevision ?? bridge.pageRevision;
    if ((Object.values(StoredFile) as string[]).includes(change.type)) this.hasUnsavedSteps = false;
    if (!pages) return;
    if (JSON.stringify(step) === JSON.stringify(this.requestedStep)) this.hasUnsavedSteps = true;
    document.pages.value = pages;
    bookmarks.renumber((index) => pageIndexAfter(step, index));
    this.removeAnnotationsOfDeletedPages();
    this.onChange?.();
  }

  /** Returns the pages after the change. */
  private async changeFile(step: PageStep): Promise<PageInfo[]> {
    const { engine, document } = this.parts;
    const pages = await engine.changePages(step).catch((error) => {
      if (isEngineCrash(error)) return engine.changePages(step);
      throw error;
    });
    document.appliedChanges.push(step);
    return pages;
  }

  private removeAnnotationsOfDeletedPages() {
    const { store, engineAnnotations } = this.parts;
    engineAnnotations.withoutEngine(() => {
      for (const annotation of store.all()) if (!store.hasPage(annotation.pageKey)) store.remove(annotation.name);
    });
  }

  /** Calls `tell` with the current indexes of the pages. Does nothing if one of them was deleted. */
  private requestStep(keys: number[], tell: (indexes: number[]) => PageStep) {
    const { document, permissions, toasts } = this.parts;
    if (this.isBusy.value) toasts.show('The last page change is not finished yet');
    if (this.isBusy.value || !permissions.ensureCanChangePages()) return;
    if (document.isProtectedBySignature) {
      void document.confirmSignatureLoss().then((isConfirmed) => isConfirmed && this.requestStep(keys, tell));
      return;
    }
    const indexes = keys.map((key) => document.indexOfPage(key)).sort((a, b) => a - b);
    if (indexes.includes(-1)) return;
    this.isBusy.value = true;
    this.requestedStep = tell(indexes);
  }

  insertBlank(after: number) {
    this.requestStep([after], ([pageIndex]) => {
      this.parts.bridge.emit('onAddedBlankedPages', { pageNumbers: [pageIndex + 2], totalPages: this.count + 1 });
      return { kind: 'insertBlank', indexes: [pageIndex + 1] };
    });
  }

  rotate(keys: number[]) {
    this.requestStep(keys, (indexes) => {
      this.parts.bridge.emit('onRotatePages', { pageNumbers: indexes.map((index) => index + 1) });
      return { kind: 'rotate', indexes };
    });
  }

  /** Moves a page to the position of the page `target`. */
  move(key: number, target: number) {
    const { bridge, document } = this.parts;
    if (key === target) return;
    this.requestStep([key, target], () => {
      const [from, to] = [document.indexOfPage(key), document.indexOfPage(target)];
      bridge.emit('onMovePages', { pagesToMove: from + 1, insertBeforePage: to + 1 });
      return { kind: 'move', from, to };
    });
  }

  delete(keys: number[]) {
    const { store, bridge, engineAnnotations, toasts } = this.parts;
    return engineAnnotations.runExclusive(() => {
      if (keys.length >= this.count) {
        toasts.show('A document keeps at least one page');
        return;
      }
      this.requestStep(keys, (indexes) => {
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
    const { bridge, permissions, document } = this.parts;
    if (!permissions.ensureCanChangePages()) return;
    const [file] = await pickFiles(source);
    if (!file) return;
    if (await document.confirmSignatureLoss()) await this.insert(after, source, file);
    bridge.discardPhoto(file);
  }

  private async insert(after: number, source: PickSource, file: File) {
    const { document, bridge, toasts, engineAnnotations, endOpenEdits } = this.parts;
    if (this.isBusy.value) return;
    if (document.size + file.size >= MAXIMUM_FILE_BYTES) {
      bridge.emit('onTrackingEvents', { eventName: 'Page Tools', eventInfo: 'bannerViewed' });
      toasts.show(WOULD_BECOME_TOO_LARGE);
      return;
    }
    this.isBusy.value = true;
    endOpenEdits();
    try {
      const bytes = await file.arrayBuffer();
      const added = isImage(bytes) ? await toPageImage(bytes) : bytes;
      await engineAnnotations.runExclusive(async () => {
        const pageIndex = document.indexOfPage(after) + 1;
        if (pageIndex === 0) return this.endBusy();
        const { pageCount, path } = await this.writeWith(added, pageIndex);
        this.beginSaving();
        bridge.emit('onFileAdded', {
          pageNumber: pageIndex + 1,
          mimeType: file.type || 'application/pdf',
          fileURL: file.name,
          totalPagesBeforeMerge: this.count,
          totalPages: pageCount,
          typeMergePage: mergeTypes[source],
          path,
        });
      });
    } catch (error) {
      this.endBusy();
      const isProtected = error instanceof EngineError && error.kind === 'password';
      toasts.show(isProtected ? 'This file is protected by a password' : 'This file cannot be added');
    }
  }

  /**
   * Writes a copy that includes the added file. The open document doesn't change: the app stores the copy and opens it.
   */
  private async writeWith(added: ArrayBuffer | EncodedImage, pageIndex: number) {
    const { engine, engineAnnotations } = this.parts;
    const { written, replaced } = await engineAnnotations.collect();
    const { bytes, pageCount } = await engine.extendFile(pageIndex, added, written, replaced);
    return { pageCount, path: pdfFile(bytes) };
  }

  private beginSaving() {
    this.hasUnsavedSteps = false;
    this.isSaving = true;
  }

  /** Has the app upload the file if the stored one lacks page changes of this user. Resolves once it is sent. */
  store(): Promise<void> {
    if (this.hasUnsavedSteps) this.storing = this.write();
    return this.storing;
  }

  private async write() {
    this.beginSaving();
    const { bridge, toasts, saveFile } = this.parts;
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
      toasts.show('The document could not be saved');
      tell('');
      bridge.emit('onDismissLoading', { onDismissLoadingStatus: true });
    }
  }

  /**
   * Skips saving, because the user is leaving or another user has saved a newer file. The server still has the changes.
   */
  leaveUnsaved() {
    this.hasUnsavedSteps = false;
  }

  /** Called with the result of an upload. After a failure, closing the panel saves again. */
  onStored(isStored: boolean) {
    if (this.isSaving && !isStored) this.hasUnsavedSteps = true;
    this.isSaving = false;
  }
}
