import type { PageStep } from '@/xfdf/pageSteps';
import type { EncodedImage } from '../document/imageFile';
import type { Box } from '../view/pageSpace';
import type {
  AppliedChange,
  EngineMethods,
  EngineProgress,
  FormFieldValue,
  RedactedArea,
  RenderedBitmap,
  RenderedImage,
  RenderRequest,
  ReplacedAnnotation,
  SearchHit,
  WorkerRequest,
  WorkerResponse,
  WrittenAnnotation,
} from './protocol';
import { EngineError } from './protocol';

interface PendingCall {
  resolve(value: unknown): void;
  reject(error: unknown): void;
  progress?(value: unknown): void;
}

/** Renderings arrive as bitmaps. */
type Received<Value> = Value extends RenderedImage ? RenderedBitmap : Value;

interface Options<Name> {
  priority?: number;
  transfer?: Transferable[];
  progress?(news: Name extends keyof EngineProgress ? Received<EngineProgress[Name]> : never): void;
  id?: number;
}

/** The embedded files follow the page's script, which can start while the browser still reads them. */
const whenPageIsParsed = () =>
  new Promise<unknown>((resolve) => {
    if (document.readyState === 'loading') document.addEventListener('DOMContentLoaded', resolve, { once: true });
    else resolve(undefined);
  });

const readEmbeddedAsset = (id: string) => document.getElementById(id)?.textContent ?? '';

declare global {
  interface Window {
    /** On the web, a script in the page's head starts to compile PDFium before anything else has loaded. */
    compiledEngine?: Promise<WebAssembly.Module>;
    /** Fetches and compiles PDFium again after a failure. */
    compileEngine?(): Promise<WebAssembly.Module>;
  }
}

/** Calls that restore the open file after a restart. All others wait until it is restored. */
const restoringMethods = new Set<keyof EngineMethods>([
  'openFile',
  'openImage',
  'reapplyChanges',
  'readAnnotations',
  'hideAnnotations',
  'setFieldValues',
]);
/** Prevents a restart loop if PDFium crashes again and again. */
const minRestartIntervalMs = 5000;

/**
 * Runs PDFium in a web worker, so that it never blocks scrolling. If a file crashes PDFium, a new worker is started and
 * the file is opened again.
 */
export class EngineClient {
  /** Restores the open file in the new worker. */
  onRestart?: () => Promise<void>;
  private readonly waiting = new Map<number, PendingCall>();
  private lastId = 0;
  private worker?: Worker;
  /**
   * Undefined if the worker couldn't start. The next call tries again, because network or memory may be back by then.
   */
  private started?: Promise<void>;
  private restored?: Promise<void>;
  private mustRestore = false;
  private startedAt = 0;

  constructor() {
    this.begin();
  }

  private begin(pause = 0) {
    const started = pause
      ? new Promise((resolve) => setTimeout(resolve, pause)).then(() => this.start())
      : this.start();
    const restored = started.then(async () => {
      if (this.mustRestore) await this.onRestart?.();
      this.mustRestore = false;
    });
    this.started = started;
    this.restored = restored;
    started.catch(() => {
      if (this.started !== started) return;
      this.worker?.terminate();
      this.worker = undefined;
      this.started = undefined;
    });
    restored.catch(() => undefined);
  }

  private async start() {
    await whenPageIsParsed();
    const url = URL.createObjectURL(new Blob([readEmbeddedAsset('engine-worker')], { type: 'text/javascript' }));
    const worker = new Worker(url);
    URL.revokeObjectURL(url);
    this.worker = worker;
    this.startedAt = performance.now();
    worker.onmessage = ({ data }: MessageEvent<WorkerResponse>) => this.receive(data);
    worker.onerror = () => this.restart(worker);
    const module = await window.compiledEngine?.catch(() => window.compileEngine?.());
    // The worker decompresses PDFium and pdf-lib, because that would block scrolling here.
    const engine = module ? { module } : { compressed: readEmbeddedAsset('engine-wasm') };
    await this.send('start', [engine, readEmbeddedAsset('pdf-library')]);
  }

  private restart(broken: Worker) {
    if (broken !== this.worker) return;
    broken.terminate();
    this.worker = undefined;
    const waiting = [...this.waiting.values()];
    this.waiting.clear();
    this.mustRestore = true;
    this.begin(Math.max(0, minRestartIntervalMs - (performance.now() - this.startedAt)));
    for (const { reject } of waiting) reject(new EngineError('cancelled', 'The engine stopped'));
  }

  private receive(message: WorkerResponse) {
    const waiting = this.waiting.get(message.id);
    if (!waiting) return;
    if ('progress' in message) {
      waiting.progress?.(message.progress);
      return;
    }
    this.waiting.delete(message.id);
    if ('failure' in message && message.failure.kind === 'stopped' && this.worker) this.restart(this.worker);
    if ('failure' in message) {
      const { kind, message: text, attachment } = message.failure;
      waiting.reject(new EngineError(kind, text, attachment));
    } else waiting.resolve(message.value);
  }

  private send<Name extends keyof EngineMethods>(
    method: Name,
    parameters: Parameters<EngineMethods[Name]>,
    options: Options<Name> = {},
  ): Promise<Received<ReturnType<EngineMethods[Name]>>> {
    const id = options.id ?? ++this.lastId;
    return new Promise((resolve, reject) => {
      this.waiting.set(id, { resolve, reject, progress: options.progress });
      const message: WorkerRequest = { id, method, parameters, priority: options.priority };
      this.worker?.postMessage(message, options.transfer ?? []);
    });
  }

  /** After a restart, resolves once the file with its pages and annotations is restored. */
  async ready() {
    if (!this.started) this.begin();
    await this.restored;
  }

  private async call<Name extends keyof EngineMethods>(
    method: Name,
    parameters: Parameters<EngineMethods[Name]>,
    options?: Options<Name>,
  ) {
    if (!this.started) this.begin();
    await (restoringMethods.has(method) ? this.started : this.restored);
    return this.send(method, parameters, options);
  }

  openFile(bytes: ArrayBuffer, password: string) {
    return this.call('openFile', [bytes, password], { transfer: [bytes] });
  }

  openImage(picture: EncodedImage) {
    return this.call('openImage', [picture], { transfer: [picture.bytes] });
  }

  /** The lowest `priority` comes first. After `cancel`, the promise rejects with an error of the kind "cancelled". */
  render(request: RenderRequest, priority: number, onPartialImage?: (drawing: RenderedBitmap) => void) {
    const id = ++this.lastId;
    const drawing = this.call('render', [request, onPartialImage !== undefined], {
      priority,
      id,
      progress: onPartialImage,
    });
    return { drawing, cancel: () => void this.call('cancel', [id]).catch(() => undefined) };
  }

  readPageText(pageIndex: number) {
    return this.call('readPageText', [pageIndex]);
  }

  readOutline() {
    return this.call('readOutline', []);
  }

  readLinks(pageIndex: number) {
    return this.call('readLinks', [pageIndex]);
  }

  search(words: string, firstPage: number, onHits: (hits: SearchHit[]) => void) {
    return this.call('search', [words, firstPage], { progress: onHits });
  }

  countFields() {
    return this.call('countFields', []);
  }

  readWidgets(pageIndex: number) {
    return this.call('readWidgets', [pageIndex]);
  }

  readFieldMaxLength(pageIndex: number, fieldName: string) {
    return this.call('readFieldMaxLength', [pageIndex, fieldName]);
  }

  setFieldValues(settings: FormFieldValue[]) {
    return this.call('setFieldValues', [settings]);
  }

  hasChangedFields() {
    return this.call('hasChangedFields', []);
  }

  readAnnotations() {
    return this.call('readAnnotations', []);
  }

  hideAnnotations(pageKey: number, hidden: string[], shown: string[]) {
    return this.call('hideAnnotations', [pageKey, hidden, shown]);
  }

  renderAnnotation(pageKey: number, name: string, box: Box) {
    return this.call('renderAnnotation', [pageKey, name, box]);
  }

  redact(areas: RedactedArea[], written: WrittenAnnotation[], replaced: ReplacedAnnotation[]) {
    return this.call('redact', [areas, written, replaced]);
  }

  changePages(step: PageStep) {
    return this.call('changePages', [step]);
  }

  reapplyChanges(changes: AppliedChange[]) {
    return this.call('reapplyChanges', [changes]);
  }

  extendFile(
    index: number,
    added: ArrayBuffer | EncodedImage,
    written: WrittenAnnotation[],
    replaced: ReplacedAnnotation[],
  ) {
    const transfer = ['bytes' in added ? added.bytes : added];
    return this.call('extendFile', [index, added, written, replaced], { transfer });
  }

  saveFile(written: WrittenAnnotation[], replaced: ReplacedAnnotation[]) {
    return this.call('saveFile', [written, replaced]);
  }

  inspectFile(bytes: ArrayBuffer, password: string, longSide: number) {
    return this.call('inspectFile', [bytes, password, longSide], { transfer: [bytes] });
  }

  repairFile(bytes: ArrayBuffer) {
    return this.call('repairFile', [bytes], { transfer: [bytes] });
  }
}
