import type { SerialQueue } from '@/platform/basics/serialQueue';
import type { PageProperties } from '@/viewer-bridge/document-view/messages';
import type { AppBridge } from '../bridge/AppBridge';
import type { EngineClient } from '../engine/EngineClient';
import { type AppliedChange, EngineError, type OpenedFile, type PageInfo } from '../engine/protocol';
import { Signal } from '../Signal';
import { isImage, toPageImage } from './imageFile';

type LoadState = 'empty' | 'loading' | 'open' | 'failed';

/** URLs of stored files get a new signature at every refresh. Only the part before the "?" identifies the file. */
const withoutQuery = (url: string) => url.split('?')[0];

/** Loads the file that the app names in `properties`, and loads again when the app names another one. */
export class OpenDocument {
  readonly pages = new Signal<PageInfo[]>([]);
  readonly state = new Signal<LoadState>('empty');
  /** Incremented whenever a file is opened. */
  readonly generation = new Signal(0);
  /** Permanent changes, applied again after PDFium restarts. */
  readonly appliedChanges: AppliedChange[] = [];
  /** The original file, for restarting PDFium. The URL may point to a newer version by then. */
  private content = new Blob();
  openedFile?: Pick<OpenedFile, 'isEncrypted' | 'isLinearized' | 'wasRepaired' | 'isSigned'>;
  /** True once the user has accepted that the file's digital signatures become invalid. */
  private isSignatureLossConfirmed = false;
  private shownFile = '';
  private loading = 0;
  private hasPainted = false;
  private readonly hasFinishedPage = new Signal(false);
  private readonly preparations: ((properties: PageProperties) => Promise<void>)[] = [];

  constructor(
    private readonly engine: EngineClient,
    private readonly bridge: AppBridge,
    private readonly queue: SerialQueue,
  ) {
    bridge.properties.watch((properties) => this.applyProperties(properties));
  }

  /** File size in bytes. */
  get size() {
    return this.content.size;
  }

  indexOfPage(pageKey: number): number {
    return this.pages.value.findIndex(({ key }) => key === pageKey);
  }

  /** Resolves when the file is open or has failed to open. */
  whenSettled(): Promise<void> {
    if (['open', 'failed'].includes(this.state.value)) return Promise.resolve();
    return new Promise((resolve) => {
      const stop = this.state.watch((state) => {
        if (state !== 'open' && state !== 'failed') return;
        stop();
        resolve();
      });
    });
  }

  /** Resolves when the first page is fully rendered, or after 1.5 seconds. Lets background work wait for it. */
  whenPainted(): Promise<void> {
    if (this.hasFinishedPage.value) return Promise.resolve();
    return new Promise((resolve) => {
      const end = () => {
        stop();
        resolve();
      };
      const stop = this.hasFinishedPage.watch((hasFinished) => hasFinished && end());
      setTimeout(end, 1500);
    });
  }

  /** Registers work that runs after opening a file and before its first page is rendered. */
  beforeFirstPage(prepare: (properties: PageProperties) => Promise<void>) {
    this.preparations.push(prepare);
  }

  private applyProperties(properties: PageProperties) {
    const { document } = properties;
    if (!document || withoutQuery(document) === this.shownFile) return;
    this.shownFile = withoutQuery(document);
    this.load(document, properties);
  }

  private async load(url: string, properties: PageProperties) {
    const number = ++this.loading;
    this.state.value = 'loading';
    try {
      const bytes = await this.bridge.request('readFile', url);
      // Wait for operations on the previous file.
      await this.queue.run(async () => {
        if (number === this.loading) await this.show(bytes, properties);
      });
      if (number === this.loading) this.state.value = 'open';
    } catch (error) {
      if (number !== this.loading) return;
      this.state.value = 'failed';
      const isPassword = error instanceof EngineError && error.kind === 'password';
      this.bridge.emit('onDocumentError', isPassword ? error.message : 'Unknown error');
    }
  }

  private async show(bytes: ArrayBuffer, properties: PageProperties) {
    const content = new Blob([bytes]);
    const opened = await this.open(bytes, properties.password);
    this.openedFile = opened;
    this.isSignatureLossConfirmed = false;
    this.content = content;
    this.appliedChanges.length = 0;
    this.hasPainted = false;
    this.hasFinishedPage.value = false;
    // Update `generation` before `pages`: its listeners still need the pages of the previous file.
    this.generation.value++;
    this.bridge.pageRevision = properties.pageRevision;
    this.pages.value = opened.pages;
    if (opened.wasRepaired) this.bridge.emit('onLogCrashEvents', { eventName: 'viewer', eventInfo: 'file repaired' });
    for (const prepare of this.preparations) await prepare(properties);
  }

  private async open(bytes: ArrayBuffer, password = ''): Promise<OpenedFile> {
    if (isImage(bytes)) return this.engine.openImage(await toPageImage(bytes));
    return this.engine.openFile(bytes, password);
  }

  /** Opens the file again after PDFium has restarted, and reapplies all changes. */
  async reopen(): Promise<PageInfo[]> {
    await this.open(await this.content.arrayBuffer(), this.bridge.properties.value.password);
    return this.engine.reapplyChanges(this.appliedChanges);
  }

  /** True if changing pages needs the user's consent, because a digital signature would become invalid. */
  get isProtectedBySignature(): boolean {
    return Boolean(this.openedFile?.isSigned) && this.appliedChanges.length === 0 && !this.isSignatureLossConfirmed;
  }

  /** Call this before pages are changed or redacted. Resolves to false if the user wants to keep a signature valid. */
  async confirmSignatureLoss(): Promise<boolean> {
    if (!this.isProtectedBySignature) return true;
    this.isSignatureLossConfirmed = await this.bridge.request('confirmSignatureLoss').catch(() => false);
    return this.isSignatureLossConfirmed;
  }

  /** Returns undefined if pages have changed, or if the original isn't a valid PDF file. */
  async readUnchanged(): Promise<ArrayBuffer | undefined> {
    if (this.appliedChanges.length > 0 || this.openedFile?.wasRepaired) return undefined;
    const bytes = await this.content.arrayBuffer();
    return isImage(bytes) ? undefined : bytes;
  }

  /** Emits `onDocumentLoaded` once, with the first rendering. The app measures the loading time by it. */
  onPagePainted(isFinished: boolean) {
    if (this.state.value !== 'open') return;
    if (isFinished) this.hasFinishedPage.value = true;
    if (this.hasPainted) return;
    this.hasPainted = true;
    this.bridge.emit('onDocumentLoaded', true);
  }
}
