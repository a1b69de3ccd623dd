import type { PdfDocumentObject, PdfPageObject } from '@embedpdf/models';
import type { Turns } from '../../view/pageSpace';
import { EngineError, type OpenedFile, type PageInfo } from '../protocol';
import { withHiddenMetadataType } from './metadataType';
import { documentPointer, type Pdfium, releasePageHandles, toPromise, withMemory, withPage } from './pdfium';
import { withPassword } from './withPassword';

const passwordCode = 4;

function openBytes(pdfium: Pdfium, id: string, bytes: ArrayBuffer, password: string): Promise<PdfDocumentObject> {
  const task = pdfium.native.openDocumentBuffer({ id, content: bytes }, { password, normalizeRotation: true });
  return new Promise((resolve, reject) =>
    task.wait(resolve, ({ reason }) =>
      reject(
        Number(reason?.code) === passwordCode
          ? new EngineError('password', password ? 'Password is incorrect' : 'Password required')
          : new EngineError('damaged', 'The file cannot be read'),
      ),
    ),
  );
}

export async function loadFile(pdfium: Pdfium, id: string, bytes: ArrayBuffer, password: string) {
  if (bytes.byteLength === 0) throw new EngineError('damaged', 'The file is empty');
  const open = (content: ArrayBuffer) => withPassword(password, (given) => openBytes(pdfium, id, content, given));
  let file = await open(bytes);
  const renamed = file.isEncrypted && withHiddenMetadataType(bytes);
  if (renamed) {
    await toPromise(pdfium.native.closeDocument(file));
    file = await open(renamed);
  }
  if (file.pageCount === 0) {
    await toPromise(pdfium.native.closeDocument(file));
    throw new EngineError('damaged', 'The file has no pages');
  }
  resetEmptyCropBoxes(pdfium, file);
  clipToMediaBox(file);
  return file;
}

/** A page whose crop box lies outside the media box would be empty, so it is shown as a whole. */
function resetEmptyCropBoxes(pdfium: Pdfium, file: PdfDocumentObject) {
  const empty = file.pages.filter(({ size }) => size.width <= 0 || size.height <= 0);
  for (const { index, boxes } of empty) {
    if (!boxes) continue;
    const { left, bottom, right, top } = boxes.media;
    withPage(pdfium, file, index, ({ pagePtr }) => pdfium.raw.FPDFPage_SetCropBox(pagePtr, left, bottom, right, top));
  }
  if (empty.length > 0) reloadPages(pdfium, file, documentPointer(pdfium, file));
}

/** A crop box may extend beyond the media box. Only their intersection is visible, and all coordinates start there. */
function clipToMediaBox(file: PdfDocumentObject) {
  for (const { boxes } of file.pages) {
    if (!boxes) continue;
    const { crop, media } = boxes;
    const clipped = {
      left: Math.max(crop.left, media.left),
      bottom: Math.max(crop.bottom, media.bottom),
      right: Math.min(crop.right, media.right),
      top: Math.min(crop.top, media.top),
    };
    boxes.crop = clipped.left < clipped.right && clipped.bottom < clipped.top ? clipped : media;
  }
}

export const keyOfPage = ({ objectNumber, index }: PdfPageObject) => objectNumber || -1 - index;

/** Returns -1 if the page was deleted. */
export const indexOfPage = (file: PdfDocumentObject, pageKey: number) =>
  file.pages.findIndex((page) => keyOfPage(page) === pageKey);

export function pageInfoOf(page: PdfPageObject): PageInfo {
  const { size, boxes, rotation } = page;
  return {
    key: keyOfPage(page),
    left: boxes?.crop.left ?? 0,
    bottom: boxes?.crop.bottom ?? 0,
    width: size.width,
    height: size.height,
    turns: rotation as Turns,
  };
}

export const pageInfosOf = (file: PdfDocumentObject): PageInfo[] => file.pages.map(pageInfoOf);

export function describeFile(
  file: PdfDocumentObject,
  bytes: ArrayBuffer,
): Pick<OpenedFile, 'pages' | 'isEncrypted' | 'isLinearized'> {
  return { pages: pageInfosOf(file), isEncrypted: file.isEncrypted ?? false, isLinearized: isLinearized(bytes) };
}

/** A linearized file says so in its first object, within the first kilobyte. */
function isLinearized(bytes: ArrayBuffer) {
  const head = String.fromCharCode(...new Uint8Array(bytes, 0, Math.min(1024, bytes.byteLength)));
  const stated = /\/Linearized[\s\S]*?\/L\s+(\d+)/.exec(head) ?? /\/L\s+(\d+)[\s\S]*?\/Linearized/.exec(head);
  // After an incremental update, the file is no longer linearized, and its length differs from the stated one.
  return stated !== null && Number(stated[1]) === bytes.byteLength;
}

/**
 * True if the file has a valid digital signature. The signature itself lies in a gap between the bytes that it covers.
 * If it isn't there, the file was written again since, and the signature is invalid.
 */
export function isSigned(bytes: ArrayBuffer): boolean {
  const text = new TextDecoder('latin1').decode(bytes);
  const ranges = text.matchAll(/\/ByteRange\s*\[\s*0\s+(\d+)\s+(\d+)\s+(\d+)\s*\]/g);
  return Array.from(ranges, (range) => range.slice(1).map(Number)).some(
    ([start, end, rest]) => text[start] === '<' && text[end - 1] === '>' && end + rest <= text.length,
  );
}

/** True if the file has a cross-reference stream, as all files with object streams do. */
export function mayHaveObjectStreams(bytes: ArrayBuffer): boolean {
  const read = (start: number, length: number) =>
    String.fromCharCode(...new Uint8Array(bytes).subarray(start, start + length));
  const end = read(Math.max(0, bytes.byteLength - 1024), 1024);
  const start = Number(/startxref\s+(\d+)\s+%%EOF\s*$/.exec(end)?.[1]);
  return /^\s*\d+\s+\d+\s+obj/.test(read(start || 0, 32));
}

/** Call this after pages were added, moved, rotated or deleted. */
export function reloadPages(pdfium: Pdfium, file: PdfDocumentObject, docPtr: number) {
  const { raw } = pdfium;
  releasePageHandles(pdfium, file);
  const count = raw.FPDF_GetPageCount(docPtr);
  const box = (index: number, kind: number, pointer: number) => {
    if (!raw.EPDF_GetPageBoxByIndex(docPtr, index, kind, pointer)) return undefined;
    const [left, top, right, bottom] = [0, 4, 8, 12].map((offset) => raw.pdfium.getValue(pointer + offset, 'float'));
    return { left, top, right, bottom };
  };
  file.pages = withMemory(pdfium, 16, (pointer) =>
    Array.from({ length: count }, (_, index) => {
      raw.EPDF_GetPageSizeByIndexNormalized(docPtr, index, pointer);
      const size = { width: raw.pdfium.getValue(pointer, 'float'), height: raw.pdfium.getValue(pointer + 4, 'float') };
      const media = box(index, 0, pointer);
      const crop = box(index, 1, pointer);
      return {
        index,
        size,
        rotation: raw.EPDF_GetPageRotationByIndex(docPtr, index),
        objectNumber: raw.EPDFDoc_GetPageObjectNumberByIndex(docPtr, index),
        boxes: media && crop ? { media, crop } : undefined,
      };
    }),
  );
  file.pageCount = count;
  clipToMediaBox(file);
}
