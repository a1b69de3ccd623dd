/*
 * Draws page tiles with PDFium, one job at a time, in slices that each run in a message event of
 * their own. `add` queues a job and posts a message; `work` then takes up the running job or
 * begins the most urgent one, and posts the next message after each slice. A job goes through
 * `begin`, `start`, as many calls of `proceed` as PDFium needs, and `finish`, which copies the
 * pixels out of PDFium's memory and resolves it. An interrupted job goes back to the waiting ones
 * and starts from nothing, so only `running` ever holds a page, a bitmap and a buffer.
 */
import { PdfAnnotationSubtype, type PdfDocumentObject } from '@embedpdf/models';
import { EngineError, type RenderedImage, type RenderRequest } from '../../protocol';
import { indexOfPage } from '../openFile';
import { heap, openPageHandle, type PageHandle, type Pdfium, subtypesOnPage } from '../pdfium';
import { drawMissingGlyphs, findMissingGlyphs } from './missingGlyphs';
import { findMaxTileSize } from './slowImages';

const drawAnnotations = 0x01;
const reverseByteOrder = 0x10;
/** Four bytes per pixel. The last one stays 255, because pages are rendered on white. */
const bgrx = 3;
const white = 0xffffffff;
/**
 * PDFium's status for a page that isn't finished yet. Any other status leads to `finish`.
 */
const toBeContinued = 1;
/** Short enough to react to calls and cancellations in time. */
const timeSliceMs = 24;
/** When a slow page is first shown unfinished. The time doubles for each further image. */
const firstPartialImageMs = 60;

interface RenderJob {
  id: number;
  priority: number;
  request: RenderRequest;
  resolve(drawing: RenderedImage): void;
  /** Only set if the user would see a blank page meanwhile, because each partial image copies all pixels. */
  onPartialImage?(drawing: RenderedImage): void;
  reject(error: unknown): void;
}

/**
 * Owns a page handle, a bitmap and a pixel buffer, which must be given back through `release`.
 */
interface Running {
  job: RenderJob;
  pageIndex: number;
  page: PageHandle;
  bitmap: number;
  /**
   * The address of the buffer in PDFium's memory, not a count.
   */
  pixels: number;
  spentMs: number;
  nextPartialImageMs: number;
  isFresh: boolean;
}

/**
 * Renders pages in short time slices, the most urgent first. In between, the worker handles other calls, and can cancel
 * a complex page if the user has scrolled on.
 */
export class RenderQueue {
  private waiting: RenderJob[] = [];
  private running?: Running;
  private file?: PdfDocumentObject;
  /**
   * Kept by page key until `switchTo`, unlike the missing glyphs, which every interruption
   * discards.
   */
  private readonly pagesWithFields = new Map<number, boolean>();
  private readonly maxTileSizes = new Map<number, RenderedImage['maxTileSize']>();
  private readonly missingGlyphs = new Map<number, ReturnType<typeof findMissingGlyphs>>();
  /**
   * PDFium reads this through the callback below, so it must be set before each slice.
   */
  private deadline = 0;
  private readonly pause: number;
  private readonly wake = new MessageChannel();
  private isWoken = false;
  private isPaused = false;

  constructor(
    private readonly pdfium: Pdfium,
    /** Called before a page is rendered. */
    private readonly prepare: (pageKey: number) => void,
  ) {
    const { wasmExports, addFunction, setValue } = pdfium.raw.pdfium;
    const needsPause = addFunction(() => (performance.now() > this.deadline ? 1 : 0), 'ii');
    // PDFium's pause structure: a version, a function pointer and a user pointer, four bytes each.
    // PDFium calls the function while it draws, and stops at the next possible point once it
    // returns 1.
    this.pause = wasmExports.malloc(12);
    setValue(this.pause, 1, 'i32');
    setValue(this.pause + 4, needsPause, 'i32');
    setValue(this.pause + 8, 0, 'i32');
    this.wake.port1.onmessage = () => this.work();
  }

  open(file: PdfDocumentObject) {
    // This moves the running job to the waiting ones, so that the next line rejects it as well.
    this.interrupt();
    for (const job of this.waiting.splice(0)) job.reject(new EngineError('cancelled', 'Another file was opened'));
    this.switchTo(file);
  }

  /** Continues with a copy of the same file. Waiting jobs aren't cancelled. */
  switchTo(file: PdfDocumentObject) {
    // Must come first, because the open page belongs to the file that is about to be replaced.
    this.interrupt();
    this.pagesWithFields.clear();
    this.maxTileSizes.clear();
    this.file = file;
  }

  add(job: RenderJob) {
    this.waiting.push(job);
    this.continue();
  }

  cancel(id: number) {
    // Puts the job among the waiting ones, where the next lines find and reject it. An unknown id
    // changes nothing.
    if (this.running?.job.id === id) this.interrupt();
    const index = this.waiting.findIndex((job) => job.id === id);
    if (index >= 0) this.waiting.splice(index, 1)[0].reject(new EngineError('cancelled', 'No longer needed'));
  }

  /** Call this before the file changes. The current job starts again afterwards. */
  interrupt() {
    // Comes before the early return, because the glyphs may be outdated even if nothing is being
    // rendered.
    this.missingGlyphs.clear();
    if (!this.running) return;
    this.waiting.push(this.running.job);
    this.release(this.running);
    this.continue();
  }

  /** Renders nothing until `act` has finished. */
  async pauseWhile<T>(act: () => T | Promise<T>): Promise<T> {
    // A job that has begun keeps its page and bitmap meanwhile, and goes on afterwards unless
    // `act` interrupts it.
    this.isPaused = true;
    try {
      return await act();
    } finally {
      this.isPaused = false;
      this.continue();
    }
  }

  private continue() {
    // At most one message is under way, however many jobs are added at once.
    if (this.isWoken) return;
    this.isWoken = true;
    this.wake.port2.postMessage(0);
  }

  private work() {
    // Reset before anything else, or the calls of `continue` below would post nothing and the
    // queue would stand still.
    this.isWoken = false;
    if (this.isPaused) return;
    const running = this.running ?? this.begin();
    if (!running) return;
    const started = performance.now();
    this.deadline = started + timeSliceMs;
    try {
      const state = running.isFresh ? this.start(running) : this.proceed(running);
      // Counts only the time spent drawing, not the time between slices.
      running.spentMs += performance.now() - started;
      if (state !== toBeContinued) this.finish(running);
      else if (running.job.onPartialImage && running.spentMs > running.nextPartialImageMs) {
        // Partial images are due after more than 60, 120, 240 ms and so on.
        running.nextPartialImageMs *= 2;
        running.job.onPartialImage(this.copyOf(running));
      }
    } catch (error) {
      this.release(running);
      running.job.reject(error);
    }
    this.continue();
  }

  private begin(): Running | undefined {
    if (!this.file || this.waiting.length === 0) return undefined;
    // The lowest number is the most urgent, and the lower id wins a tie. A job that is already
    // running isn't displaced by this.
    this.waiting.sort((a, b) => a.priority - b.priority || a.id - b.id);
    const job = this.waiting.shift() as RenderJob;
    const { width, height, pageKey } = job.request;
    const { raw } = this.pdfium;
    try {
      this.prepare(pageKey);
      const pageIndex = indexOfPage(this.file, pageKey);
      if (pageIndex < 0) throw new EngineError('cancelled', 'The page is gone');
      const pixels = raw.pdfium.wasmExports.malloc(width * height * 4);
      if (!pixels) throw new EngineError('memory', 'Not enough memory to draw the page');
      // The bitmap draws straight into the buffer, in rows of `width * 4` bytes without gaps.
      const bitmap = raw.FPDFBitmap_CreateEx(width, height, bgrx, pixels, width * 4);
      const page = openPageHandle(this.pdfium, this.file, pageIndex);
      this.running = {
        job,
        pageIndex,
        page,
        bitmap,
        pixels,
        spentMs: 0,
        nextPartialImageMs: firstPartialImageMs,
        isFresh: true,
      };
      return this.running;
    } catch (error) {
      job.reject(error);
      // `work` stops if it gets no job, so the next one needs a message of its own.
      this.continue();
      return undefined;
    }
  }

  /**
   * Shifts the whole scaled page so that the tile's corner lands on the bitmap's origin. A page of
   * 600 by 800 with rotation 1, scale 0.5, x 100 and y 50 gives -100, -50, 400, 300, 1.
   */
  private placement({ pageIndex, job }: Running) {
    const { scale, x, y } = job.request;
    const { size, rotation } = (this.file as PdfDocumentObject).pages[pageIndex];
    const [width, height] = rotation % 2 ? [size.height, size.width] : [size.width, size.height];
    return [-x, -y, Math.round(width * scale), Math.round(height * scale), rotation] as const;
  }

  private start(running: Running) {
    // From here on, `release` has to close PDFium's rendering, too.
    running.isFresh = false;
    const { raw } = this.pdfium;
    const { request } = running.job;
    raw.FPDFBitmap_FillRect(running.bitmap, 0, 0, request.width, request.height, white);
    return raw.FPDF_RenderPageBitmap_Start(
      running.bitmap,
      running.page.pagePtr,
      ...this.placement(running),
      drawAnnotations | reverseByteOrder,
      this.pause,
    );
  }

  private proceed(running: Running) {
    return this.pdfium.raw.FPDF_RenderPage_Continue(running.page.pagePtr, this.pause);
  }

  private finish(running: Running) {
    const { raw } = this.pdfium;
    // Fields are drawn on top of the finished page, and before the pixels are copied.
    if (this.hasFields(running)) {
      running.page.withFormHandle((form) => {
        const placement = this.placement(running);
        raw.FPDF_FFLDraw(form, running.bitmap, running.page.pagePtr, ...placement, reverseByteOrder);
      });
    }
    // The copy, the tile size and the glyphs all need the page or its buffer, so they precede
    // `release`.
    const drawing = { ...this.copyOf(running), maxTileSize: this.maxTileSizeOf(running) };
    const glyphs = this.missingGlyphsOf(running);
    this.release(running);
    const { request, resolve } = running.job;
    resolve(glyphs.length > 0 ? drawMissingGlyphs(drawing, glyphs, this.file as PdfDocumentObject, request) : drawing);
  }

  private maxTileSizeOf({ page, job }: Running) {
    const key = job.request.pageKey;
    // Asks `has`, because `undefined` is a valid result, too: the page has no limit.
    if (!this.maxTileSizes.has(key)) this.maxTileSizes.set(key, findMaxTileSize(this.pdfium, page.pagePtr));
    return this.maxTileSizes.get(key);
  }

  private missingGlyphsOf({ page, job }: Running) {
    const key = job.request.pageKey;
    const glyphs = this.missingGlyphs.get(key) ?? findMissingGlyphs(this.pdfium, page);
    this.missingGlyphs.set(key, glyphs);
    return glyphs;
  }

  private copyOf({ pixels, spentMs, job }: Running): RenderedImage {
    const { width, height } = job.request;
    // `slice` copies, so the image outlives the buffer and later slices don't change it.
    const copy = heap(this.pdfium).slice(pixels, pixels + width * height * 4).buffer as ArrayBuffer;
    return { width, height, pixels: copy, milliseconds: spentMs };
  }

  /** PDFium renders form fields in a separate step, which is slow to set up. */
  private hasFields({ page, job }: Running) {
    const key = job.request.pageKey;
    let has = this.pagesWithFields.get(key);
    if (has === undefined) {
      has = subtypesOnPage(this.pdfium, page.pagePtr).includes(PdfAnnotationSubtype.WIDGET);
      this.pagesWithFields.set(key, has);
    }
    return has;
  }

  private release({ page, bitmap, pixels, isFresh }: Running) {
    const { raw } = this.pdfium;
    // There is no rendering to close before `start` has run.
    if (!isFresh) raw.FPDF_RenderPage_Close(page.pagePtr);
    raw.FPDFBitmap_Destroy(bitmap);
    // The bitmap was made on memory from `malloc`, which destroying it doesn't free.
    raw.pdfium.wasmExports.free(pixels);
    page.release();
    this.running = undefined;
  }
}
