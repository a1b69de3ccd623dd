import { readFileSync } from 'node:fs';
import { PDFDocument, PDFName, StandardFonts } from '@cantoo/pdf-lib';
import type { Page } from '@playwright/test';
import { Viewer } from '../e2e/viewerPage';
import { type Bench, inMs, type Tools } from './tools';

const words = 'Dates are binding unless both sides agree otherwise in writing. ';

async function textFile(pages: number): Promise<Uint8Array> {
  const file = await PDFDocument.create();
  const font = await file.embedFont(StandardFonts.TimesRoman);
  for (let number = 0; number < pages; number++) {
    const page = file.addPage([595, 842]);
    for (let line = 0; line < 45; line++) page.drawText(words, { x: 60, y: 780 - line * 16, size: 12, font });
  }
  return file.save();
}

/** One page of lines, as plans and maps have them. */
async function drawingFile(curves: number): Promise<Uint8Array> {
  const file = await PDFDocument.create();
  const page = file.addPage([595, 842]);
  const point = (index: number) => `${(index * 37) % 595} ${(index * 91) % 842}`;
  const paths = Array.from(
    { length: curves },
    (_, index) => `${point(index)} m ${[1, 2, 3].map((step) => point(index + step)).join(' ')} c S`,
  );
  page.node.set(PDFName.of('Contents'), file.context.register(file.context.flateStream(`0.3 w\n${paths.join('\n')}`)));
  return file.save();
}

/** The usual way to show a PDF in a browser, for comparison: the time from its bytes to the first page drawn. */
async function firstPageElsewhere(page: Page, bytes: Uint8Array): Promise<number> {
  const folder = 'node_modules/pdfjs-dist/legacy/build';
  await page.route('http://other.test/**', (route) => {
    const path = new URL(route.request().url()).pathname;
    if (path === '/') return route.fulfill({ contentType: 'text/html', body: '<canvas></canvas>' });
    if (path === '/file') return route.fulfill({ body: Buffer.from(bytes) });
    return route.fulfill({ contentType: 'text/javascript', body: readFileSync(`${folder}${path}`) });
  });
  await page.goto('http://other.test/');
  return page.evaluate(async () => {
    const started = performance.now();
    const address = '/pdf.min.mjs';
    const library = await import(address);
    library.GlobalWorkerOptions.workerSrc = '/pdf.worker.min.mjs';
    const file = await library.getDocument('/file').promise;
    const first = await file.getPage(1);
    const viewport = first.getViewport({ scale: (375 * devicePixelRatio) / first.getViewport({ scale: 1 }).width });
    const canvas = document.querySelector('canvas') as HTMLCanvasElement;
    canvas.width = viewport.width;
    canvas.height = viewport.height;
    await first.render({ canvas, viewport }).promise;
    return performance.now() - started;
  });
}

async function compare({ openPage, report }: Tools, title: string, bytes: Uint8Array) {
  const page = await openPage({ deviceScaleFactor: 2 });
  const viewer = new Viewer(page);
  let started = Date.now();
  await viewer.open(bytes);
  const first = Date.now() - started;
  started = Date.now();
  await viewer.save();
  const saved = Date.now() - started;
  const other = await firstPageElsewhere(await openPage({ deviceScaleFactor: 2 }), bytes);
  await page.close();
  report(title, {
    'first page, from an empty page, engine included': inMs(first),
    'the same with pdf.js': inMs(other),
    'whole file saved': inMs(saved),
  });
}

export const viewerBench: Bench = async (tools) => {
  await compare(tools, 'Viewer: 1 page of text', await textFile(1));
  await compare(tools, 'Viewer: 300 pages of text', await textFile(300));
  await compare(tools, 'Viewer: 40,000 curves on a page', await drawingFile(40_000));
};
