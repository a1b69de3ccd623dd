import type { PdfDocumentObject } from '@embedpdf/models';
import { loadFile } from './openFile';
import { documentPointer, type Pdfium, toPromise } from './pdfium';
import { writeFile } from './saving';

const latin = new TextDecoder('latin1');
const request = /\/NeedAppearances\s+true\b/;

/** True if an object stream contains the request. Streams that can't be decompressed here count as empty. */
async function isCompressedIn(text: string, bytes: ArrayBuffer): Promise<boolean> {
  for (const { index } of text.matchAll(/\/ObjStm\b/g)) {
    const start = text.indexOf('stream', index) + 'stream'.length;
    const content = start + (text[start] === '\r' ? 2 : 1);
    const dictionary = text.slice(text.lastIndexOf('obj', index - 8), start);
    const length = Number(/\/Length\s+(\d+)(?!\d*\s+\d+\s+R)/.exec(dictionary)?.[1] ?? 0);
    if (content + length > bytes.byteLength) continue;
    const { body } = new Response(new Uint8Array(bytes, content, length));
    const objects = new Response(body?.pipeThrough(new DecompressionStream('deflate')));
    if (request.test(latin.decode(await objects.arrayBuffer().catch(() => new ArrayBuffer(0))))) return true;
  }
  return false;
}

/** Returns a copy of a form without the request; undefined if it has none. */
async function withoutRequest(pdfium: Pdfium, file: PdfDocumentObject, bytes: ArrayBuffer) {
  const document = documentPointer(pdfium, file);
  if (pdfium.raw.FPDF_GetFormType(document) <= 0) return undefined;
  let copy = new Uint8Array(bytes);
  let text = latin.decode(copy);
  const mayHide = file.isEncrypted ? /\/ObjStm\b/.test(text) : await isCompressedIn(text, bytes);
  // Files that PDFium writes have no object streams, so the request can be found and removed there.
  if (mayHide && !request.test(text)) {
    copy = writeFile(pdfium, document);
    text = latin.decode(copy);
  }
  if (!request.test(text)) return undefined;
  if (copy.buffer === bytes) copy = copy.slice();
  for (const { index, 0: entry } of text.matchAll(new RegExp(request, 'g'))) {
    // An entry that is null counts as missing, and no other byte moves.
    copy.set(new TextEncoder().encode('null'), index + entry.length - 'null'.length);
  }
  return copy.buffer;
}

/**
 * Office programs leave it to viewers to draw the fields of their forms. PDFium would do so whenever it loads a page,
 * and replace the appearances of fields for which it lacks characters. So the file is loaded again without the request,
 * and `isUndrawn` is true if the fields still have to be drawn once.
 */
export async function withoutDrawingRequest(
  pdfium: Pdfium,
  file: PdfDocumentObject,
  bytes: ArrayBuffer,
  password: string,
): Promise<{ file: PdfDocumentObject; isUndrawn: boolean }> {
  const copy = await withoutRequest(pdfium, file, bytes);
  if (!copy) return { file, isUndrawn: false };
  const again = await loadFile(pdfium, `${file.id}-form`, copy, password).catch(() => undefined);
  if (!again) return { file, isUndrawn: false };
  await toPromise(pdfium.native.closeDocument(file));
  return { file: again, isUndrawn: true };
}
