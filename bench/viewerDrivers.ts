/*
 * Starts the app's viewer and the one of `pdfjs-dist` in browsers of their own and gives both the
 * same controls. A benchmark calls `prepare`, then `show` for one or more files, and `close` at
 * the end. The app's viewer is controlled through `Viewer` and real touch events. The other runs
 * in a small page that is served from `node_modules` by intercepting requests. Memory is summed
 * from `/proc`, so that figure needs Linux.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { chromium, type Frame, type Page } from '@playwright/test';
import { Viewer } from '../e2e/viewerPage';
import { nameFunctions } from './tools';

/**
 * Used for the browser and for the check whether a canvas is sharp, so the two can't drift apart.
 */
export const screenDensity = 2;
const phone = {
  viewport: { width: 375, height: 812 },
  hasTouch: true,
  isMobile: true,
  deviceScaleFactor: screenDensity,
};

/** Controls a viewer in a separate browser process, so that its memory can be measured. */
export interface ViewerDriver {
  page: Page;
  /** Page or frame that contains the rendered pages. */
  frame(): Page | Frame;
  /** Selector of the scroll container. */
  scroller: string;
  /** Loads the viewer without a file. */
  prepare(): Promise<unknown>;
  /**
   * Needs `prepare` first. A later call replaces the file shown before.
   */
  show(file: Uint8Array): Promise<unknown>;
  /** Zooms in by a factor of 2.5. Resolves when the fingers are lifted. */
  zoomIn(): Promise<unknown>;
  /** In megabytes. */
  memory(): number;
  close(): Promise<void>;
}

async function startBrowser() {
  // A launched server gives access to the browser's process, whose id is the root for counting
  // memory.
  const server = await chromium.launchServer({ executablePath: process.env.CHROMIUM });
  const browser = await chromium.connect(server.wsEndpoint());
  const page = await (await browser.newContext(phone)).newPage();
  await page.addInitScript(nameFunctions);
  return { page, memory: () => memoryBelow(server.process().pid ?? 0), close: () => server.close() };
}

function readProcess(path: string, line: RegExp): number {
  try {
    // Takes the first group of the expression, or 0 if no line matches.
    return Number(line.exec(readFileSync(`/proc/${path}`, 'utf8'))?.[1] ?? 0);
  } catch {
    // The process has ended, or its memory can't be read.
    return 0;
  }
}

/** Returns the memory of a process and all its children in MB. Shared memory is divided among the processes (PSS). */
function memoryBelow(root: number): number {
  // Processes are the entries with a number as their name. Others, such as `self`, become NaN and
  // are dropped.
  const ids = readdirSync('/proc').map(Number).filter(Boolean);
  const parents = new Map(ids.map((id) => [id, readProcess(`${id}/status`, /^PPid:\s+(\d+)/m)]));
  // Climbs from parent to parent. With root 10, process 30 with parent 20 counts if the parent of
  // 20 is 10. The climb ends without a match at 0, which also stands for a parent that couldn't be
  // read.
  const isBelow = (id: number | undefined): boolean => id === root || (!!id && isBelow(parents.get(id)));
  // The kernel gives kB, hence the division by 1024.
  return ids.filter(isBelow).reduce((sum, id) => sum + readProcess(`${id}/smaps_rollup`, /^Pss:\s+(\d+)/m), 0) / 1024;
}

/**
 * Also returns the `Viewer` itself, for measurements that need more than the common controls.
 */
export async function startOurs(service: string): Promise<ViewerDriver & { viewer: Viewer }> {
  const { page, ...browser } = await startBrowser();
  const viewer = new Viewer(page, service);
  return {
    ...browser,
    page,
    viewer,
    frame: () => viewer.frame,
    scroller: '.viewport',
    prepare: () => viewer.start(),
    show: (file) => viewer.show(file),
    async zoomIn() {
      const input = await page.context().newCDPSession(page);
      // Places two fingers at equal distances left and right of x = 187, the middle of the screen.
      // Without `spread` the list is empty, as the end of a touch requires.
      const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', spread?: number) =>
        input.send('Input.dispatchTouchEvent', {
          type,
          touchPoints: spread ? [-spread, spread].map((away, id) => ({ x: 187 + away, y: 400, id })) : [],
        });
      // The fingers start 80 pixels apart and end 200 apart, which is the factor 2.5. The steps
      // between make it a movement instead of a jump.
      await touch('touchStart', 40);
      for (let spread = 50; spread <= 100; spread += 10) await touch('touchMove', spread);
      await touch('touchEnd');
    },
  };
}

/**
 * The viewer module expects the library in `pdfjsLib`, so it is imported dynamically after that is
 * set. `show` removes the old document first, so that its pages can't pass for the new ones.
 * `isBusy` covers the visible pages and their sharper detail views. `isReady` is set last, once
 * the worker runs, and ends the wait in `prepare`.
 */
const otherPage = `<!doctype html><meta name="viewport" content="width=device-width,initial-scale=1">
<link rel="stylesheet" href="web/pdf_viewer.css">
<style>body{margin:0}#container{position:absolute;inset:0;overflow:auto}</style>
<div id="container"><div id="viewer" class="pdfViewer"></div></div>
<script type="module">
import * as library from './build/pdf.min.mjs';
globalThis.pdfjsLib = library;
const { EventBus, PDFLinkService, PDFViewer } = await import('./web/pdf_viewer.mjs');
library.GlobalWorkerOptions.workerSrc = 'build/pdf.worker.min.mjs';
const eventBus = new EventBus();
const linkService = new PDFLinkService({ eventBus });
const viewer = new PDFViewer({ container: document.getElementById('container'), eventBus, linkService });
linkService.setViewer(viewer);
eventBus.on('pagesinit', () => { viewer.currentScaleValue = 'page-width'; });
const worker = new library.PDFWorker();
const isDone = ({ renderingState, detailView }) => renderingState === 3 && (!detailView || detailView.renderingState === 3);
globalThis.isBusy = () => !viewer._getVisiblePages().views.every(({ view }) => isDone(view));
globalThis.zoomIn = () => viewer.updateScale({ scaleFactor: 2.5, origin: [187, 400] });
globalThis.show = async (url) => {
  viewer.setDocument(null);
  const file = await library.getDocument({ url, worker }).promise;
  viewer.setDocument(file);
  linkService.setDocument(file, null);
};
await worker.promise;
globalThis.isReady = true;
</script>`;

/**
 * Types for what the script in `otherPage` puts on the window. The names must match those there.
 */
interface OtherWindow extends Window {
  isReady: boolean;
  show(url: string): Promise<void>;
  zoomIn(): void;
}

/** Starts a page with the viewer component of `pdfjs-dist`, for comparison. */
export async function startOther(service: string): Promise<ViewerDriver> {
  const { page, ...browser } = await startBrowser();
  const base = `${service}/other/`;
  // Gives each file a URL of its own, so a file shown later can't come from a cache or an earlier
  // route.
  let files = 0;
  return {
    ...browser,
    page,
    frame: () => page,
    scroller: '#container',
    async prepare() {
      // Answers everything below `/other/` here, so the service never gets these requests. The
      // empty path is the page itself, and `build/pdf.min.mjs` is read from the package. URLs such
      // as `/other-file1` don't match, as they lack the slash.
      await page.route(`${base}**`, (route) => {
        const path = new URL(route.request().url()).pathname.slice('/other/'.length);
        if (!path) return route.fulfill({ contentType: 'text/html', body: otherPage });
        // Browsers refuse module scripts that don't have a JavaScript type.
        const contentType = path.endsWith('.css') ? 'text/css' : 'text/javascript';
        return route.fulfill({ contentType, body: readFileSync(`node_modules/pdfjs-dist/${path}`) });
      });
      await page.goto(base);
      await page.waitForFunction(() => (window as unknown as OtherWindow).isReady);
    },
    async show(file) {
      const url = `${service}/other-file${++files}`;
      await page.route(url, (route) => route.fulfill({ body: Buffer.from(file) }));
      await page.evaluate((given) => (window as unknown as OtherWindow).show(given), url);
    },
    // Sets the scale in one step, without touches, around the same point as the fingers in
    // `startOurs`.
    zoomIn: () => page.evaluate(() => (window as unknown as OtherWindow).zoomIn()),
  };
}
