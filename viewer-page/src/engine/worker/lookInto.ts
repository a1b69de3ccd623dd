import type { PdfDocumentObject } from '@embedpdf/models';
import { type Drawing, EngineFailure, type FileLook } from '../protocol';
import { loadFile } from './openFile';
import { type Pdfium, settle } from './pdfium';

async function drawFirstPage(pdfium: Pdfium, file: PdfDocumentObject, longSide: number): Promise<Drawing> {
  const started = performance.now();
  const [page] = file.pages;
  const scaleFactor = longSide / Math.max(page.size.width, page.size.height);
  const options = { scaleFactor, rotation: page.rotation, withAnnotations: true, withForms: true };
  const { data, width, height } = await settle(pdfium.native.renderPageRaw(file, page, options));
  return { width, height, pixels: data.buffer as ArrayBuffer, milliseconds: performance.now() - started };
}

/** Whether the file opens, and how its first page looks: both at once, since each file comes a long way. */
export async function lookInto(
  pdfium: Pdfium,
  bytes: ArrayBuffer,
  password: string,
  longSide: number,
): Promise<FileLook> {
  try {
    const file = await loadFile(pdfium, 'look', bytes, password);
    // A page that can't be drawn leaves the file as good as it is.
    const drawing = await drawFirstPage(pdfium, file, longSide).catch(() => undefined);
    await settle(pdfium.native.closeDocument(file));
    return { state: 'open', drawing };
  } catch (error) {
    const isOfFile = error instanceof EngineFailure && (error.kind === 'password' || error.kind === 'damaged');
    if (isOfFile) return { state: error.kind as FileLook['state'] };
    throw error;
  }
}
