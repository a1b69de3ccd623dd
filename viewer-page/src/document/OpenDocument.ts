import type { SerialQueue } from '@/platform/serialQueue';
import type { PageProperties } from '@/viewer-bridge/document-view/messages';
import type { AppBridge } from '../bridge/AppBridge';
import type { EngineClient } from '../engine/EngineClient';
import { type AppliedChange, EngineError, type OpenedFile, type PageInfo } from '../engine/protocol';
import { Signal } from '../Signal';
import { isImage, toPageImage } from './imageFile';

type LoadState = 'empty' | 'loading' | 'open' | 'failed';

/** Addresses of stored files are signed anew at every refresh; what stands before the "?" tells the file. */
const withoutQuery = (address: string) => address.split('?')[0];

/** The file in the viewer: fetched, opened, and opened again when the app names another one. */
export class OpenDocument {
  readonly pages = new Signal<PageInfo[]>([]);
  readonly state = new Signal<LoadState>('empty');
  /** Rises with every file that was opened. */
  readonly generation = new Signal(0);
  /** Everything that changed the file in the engine for good. */
  readonly appliedChanges: AppliedChange[] = [];
  /** Kept for a new engine: what lies at the address may be a later file by then. */
  private content = new Blob();
  openedFile?: Pick<OpenedFile, 'isEncrypted' | 'isLinearized'>;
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

  /** In bytes. */
  get size() {
    return this.content.size;
  }

  indexOfPage(pageKey: number): number {
    return this.pages.value.findIndex(({ key }) => key === pageKey);
  }

  /** Ends when a file is open, or can't be. */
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

  /** Ends with the first page that is drawn whole, so that work for later doesn't delay it; not much later in any case. */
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

  /** Runs after opening and before the first page is drawn. */
  beforeFirstPage(prepare: (properties: PageProperties) => Promise<void>) {
    this.preparations.push(prepare);
  }

  private applyProperties(properties: PageProperties) {
    const { document } = properties;
    if (!document || withoutQuery(document) === this.shownFile) return;
    this.shownFile = withoutQuery(document);
    this.load(document, properties);
  }

  private async load(address: string, properties: PageProperties) {
    const number = ++this.loading;
    this.state.value = 'loading';
    try {
      const bytes = await this.bridge.request('readFile', address);
      // Whatever has begun with the last file ends with it.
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
    this.content = content;
    this.appliedChanges.length = 0;
    this.hasPainted = false;
    this.hasFinishedPage.value = false;
    // Whoever keeps something of the last file still finds its pages.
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

  /** The same file for an engine that started anew, with everything that was done to it. */
  async reopen(): Promise<PageInfo[]> {
    await this.open(await this.content.arrayBuffer(), this.bridge.properties.value.password);
    return this.engine.reapplyChanges(this.appliedChanges);
  }

  /** The app measures its opening time by the event, so it comes with the first picture and only once. */
  onPagePainted(isFinished: boolean) {
    if (this.state.value !== 'open') return;
    if (isFinished) this.hasFinishedPage.value = true;
    if (this.hasPainted) return;
    this.hasPainted = true;
    this.bridge.emit('onDocumentLoaded', true);
  }
}
