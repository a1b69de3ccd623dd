/*
 * Draws the first page of a stored PDF as a PNG that is 300 pixels wide. PDFium runs as
 * WebAssembly, is started by the first request and then reused. Finished thumbnails are cached by
 * file object.
 */
import { readFile } from 'node:fs/promises';
import { createRequire } from 'node:module';
import type { WrappedPdfiumModule } from '@embedpdf/pdfium';
import { encodePng } from './png';
import type { Storage, StoredFile } from './Storage';

const width = 300;
/**
 * Holds the promise and not the module, so that requests during the start wait for the same
 * engine.
 */
let engine: Promise<WrappedPdfiumModule> | undefined;

async function startEngine(): Promise<WrappedPdfiumModule> {
  const wasm = await readFile(createRequire(__filename).resolve('@embedpdf/pdfium/pdfium.wasm'));
  const { init }: typeof import('@embedpdf/pdfium') = require('@embedpdf/pdfium');
  const pdfium = await init({ wasmBinary: new Uint8Array(wasm).buffer });
  pdfium.PDFiumExt_Init();
  return pdfium;
}

/**
 * Memory inside the WebAssembly module isn't garbage collected, so everything created here is
 * released by hand.
 */
function renderFirstPage(pdfium: WrappedPdfiumModule, bytes: Uint8Array): Uint8Array {
  const memory = pdfium.pdfium as typeof pdfium.pdfium & { HEAPU8: Uint8Array };
  const file = memory.wasmExports.malloc(bytes.length);
  // PDFium reads from this memory as long as the document is open. It must therefore be freed
  // after closing the document.
  memory.HEAPU8.set(bytes, file);
  const document = pdfium.FPDF_LoadMemDocument(file, bytes.length, '');
  if (!document) {
    memory.wasmExports.free(file);
    throw new Error('Damaged or protected: there is no page to draw');
  }
  const page = pdfium.FPDF_LoadPage(document, 0);
  // Keeps the proportions: a page of 595 by 842 points becomes 300 by 425 pixels.
  const height = Math.round((width * pdfium.FPDF_GetPageHeightF(page)) / pdfium.FPDF_GetPageWidthF(page));
  const bitmap = pdfium.FPDFBitmap_Create(width, height, 0);
  // Pages rarely paint their own background, so the bitmap is made opaque white first.
  pdfium.FPDFBitmap_FillRect(bitmap, 0, 0, width, height, 0xffffffff);
  pdfium.FPDF_RenderPageBitmap(bitmap, page, 0, 0, width, height, 0, 1);
  const start = pdfium.FPDFBitmap_GetBuffer(bitmap);
  // A view and not a copy, with four bytes per pixel. The colours must be copied out before the
  // bitmap is destroyed.
  const drawn = memory.HEAPU8.subarray(start, start + width * height * 4);
  const pixels = new Uint8Array(width * height * 3);
  for (let point = 0; point < width * height; point += 1) {
    // PDFium renders BGRA, PNG needs RGB.
    pixels[point * 3] = drawn[point * 4 + 2];
    pixels[point * 3 + 1] = drawn[point * 4 + 1];
    pixels[point * 3 + 2] = drawn[point * 4];
  }
  pdfium.FPDFBitmap_Destroy(bitmap);
  pdfium.FPDF_ClosePage(page);
  pdfium.FPDF_CloseDocument(document);
  memory.wasmExports.free(file);
  return encodePng(width, height, pixels);
}

/**
 * Weak keys let a thumbnail disappear together with its file. A different file object under the
 * same key is drawn anew.
 */
const thumbnails = new WeakMap<StoredFile, StoredFile>();

/** Renders the first page as a thumbnail, for seeded files and cloud drives. The app uploads its own thumbnails. */
export async function thumbnailOf(storage: Storage, key: string): Promise<StoredFile> {
  engine ??= startEngine();
  const [pdfium, file] = await Promise.all([engine, storage.get(key)]);
  if (!file) throw new Error('There is no file to draw');
  const thumbnail = thumbnails.get(file) ?? { bytes: renderFirstPage(pdfium, file.bytes), mimeType: 'image/png' };
  thumbnails.set(file, thumbnail);
  return thumbnail;
}
