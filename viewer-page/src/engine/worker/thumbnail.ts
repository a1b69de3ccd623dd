/*
 * Draws the first page of a file as raw pixels, in a document of its own that is closed again even
 * if drawing fails.
 */
import type { Drawing } from '../protocol';
import { loadFile } from './openFile';
import { type Pdfium, settle } from './pdfium';

export async function drawFirstPage(
  pdfium: Pdfium,
  bytes: ArrayBuffer,
  password: string,
  longSide: number,
): Promise<Drawing> {
  const started = performance.now();
  const file = await loadFile(pdfium, 'thumbnail', bytes, password);
  try {
    const [page] = file.pages;
    // The longer side decides: for 600 by 800 and a `longSide` of 200 the factor is 0.25, which
    // gives 150 by 200.
    const scaleFactor = longSide / Math.max(page.size.width, page.size.height);
    const options = { scaleFactor, rotation: page.rotation, withAnnotations: true, withForms: true };
    const { data, width, height } = await settle(pdfium.native.renderPageRaw(file, page, options));
    return { width, height, pixels: data.buffer as ArrayBuffer, milliseconds: performance.now() - started };
  } finally {
    await settle(pdfium.native.closeDocument(file));
  }
}
