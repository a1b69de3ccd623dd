import type { PdfDocumentObject } from '@embedpdf/models';
import { EngineError, type FileInspection } from '../protocol';
import { FileAnnotations } from './annotations/FileAnnotations';
import { keyOfPage } from './openFile';
import { type Pdfium, toPromise } from './pdfium';
import { loadProtectedFile } from './repairedFile';

/**
 * Reused, because creating or resizing a canvas waits for the main thread, which is busy while many files are added.
 */
let canvas: OffscreenCanvas | undefined;

function canvasOf(width: number, height: number) {
  if (canvas?.width !== width || canvas.height !== height) canvas = new OffscreenCanvas(width, height);
  return canvas;
}

/** Returns a JPEG. Encodes it in the worker, because browsers delay that on the main thread until it is idle. */
async function renderFirstPage(pdfium: Pdfium, file: PdfDocumentObject, longSide: number): Promise<ArrayBuffer> {
  const [page] = file.pages;
  new FileAnnotations(pdfium, file).prepare(keyOfPage(page));
  const scaleFactor = longSide / Math.max(page.size.width, page.size.height);
  const options = { scaleFactor, rotation: page.rotation, withAnnotations: true, withForms: true };
  const { data, width, height } = await toPromise(pdfium.native.renderPageRaw(file, page, options));
  const canvas = canvasOf(width, height);
  const pixels = new Uint8ClampedArray(data.buffer as ArrayBuffer);
  canvas.getContext('2d')?.putImageData(new ImageData(pixels, width, height), 0, 0);
  return (await canvas.convertToBlob({ type: 'image/jpeg', quality: 0.85 })).arrayBuffer();
}

let inspectionCount = 0;

/** Checks the file and renders its first page in one call, because transferring each file is slow. */
export async function inspectFile(
  pdfium: Pdfium,
  bytes: ArrayBuffer,
  password: string,
  longSide: number,
): Promise<FileInspection> {
  inspectionCount += 1;
  try {
    const { file } = await loadProtectedFile(pdfium, `look-${inspectionCount}`, bytes, password);
    // The file is valid even if its first page can't be rendered.
    const firstPage = await renderFirstPage(pdfium, file, longSide).catch(() => undefined);
    await toPromise(pdfium.native.closeDocument(file));
    return { state: 'open', firstPage };
  } catch (error) {
    const isOfFile = error instanceof EngineError && (error.kind === 'password' || error.kind === 'damaged');
    if (isOfFile) return { state: error.kind as FileInspection['state'] };
    throw error;
  }
}
