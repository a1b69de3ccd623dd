import type { PdfDocumentObject } from '@embedpdf/models';
import { EngineError, type FileInspection } from '../protocol';
import { FileAnnotations } from './annotations/FileAnnotations';
import { keyOfPage } from './openFile';
import { type Pdfium, toPromise } from './pdfium';
import { loadProtectedFile } from './repairedFile';

/** Kept, since each new or resized canvas waits for the page's own thread, which is busy while files come in rows. */
let canvas: OffscreenCanvas | undefined;

function canvasOf(width: number, height: number) {
  if (canvas?.width !== width || canvas.height !== height) canvas = new OffscreenCanvas(width, height);
  return canvas;
}

/** A JPEG picture. Written here at once: in a page, browsers put that off until nothing else goes on. */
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

/** Whether the file opens, and how its first page looks: both at once, since each file comes a long way. */
export async function inspectFile(
  pdfium: Pdfium,
  bytes: ArrayBuffer,
  password: string,
  longSide: number,
): Promise<FileInspection> {
  inspectionCount += 1;
  try {
    const { file } = await loadProtectedFile(pdfium, `look-${inspectionCount}`, bytes, password);
    // A page that can't be drawn leaves the file as good as it is.
    const firstPage = await renderFirstPage(pdfium, file, longSide).catch(() => undefined);
    await toPromise(pdfium.native.closeDocument(file));
    return { state: 'open', firstPage };
  } catch (error) {
    const isOfFile = error instanceof EngineError && (error.kind === 'password' || error.kind === 'damaged');
    if (isOfFile) return { state: error.kind as FileInspection['state'] };
    throw error;
  }
}
