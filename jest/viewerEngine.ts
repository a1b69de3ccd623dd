import { readFileSync } from 'node:fs';
import { decodePDFRawStream, PDFDocument, type PDFPage, PDFRawStream } from '@cantoo/pdf-lib';
import { Engine } from '../viewer-page/src/engine/worker/Engine';
import { loadFile } from '../viewer-page/src/engine/worker/openFile';
import { documentPointer, startPdfium } from '../viewer-page/src/engine/worker/pdfium';
import { writeFile } from '../viewer-page/src/engine/worker/saving';

/** An open MessageChannel would keep the test process from exiting. */
class EndingChannel extends MessageChannel {
  constructor() {
    super();
    setImmediate(() => (this.port1 as unknown as { unref(): void }).unref());
  }
}

const source = () => ({
  module: new WebAssembly.Module(readFileSync(require.resolve('@embedpdf/pdfium/pdfium.wasm'))),
});

/**
 * Starts the viewer's PDF engine without a browser or web worker. `onProgress` gets the intermediate results of all
 * calls, such as search hits.
 */
export async function startEngine(onProgress: (value: unknown) => void = () => undefined) {
  globalThis.MessageChannel = EndingChannel;
  const engine = await Engine.start(source());
  let id = 0;
  return async <Result = unknown>(method: string, ...parameters: unknown[]) =>
    (await engine.call({ id: ++id, method, parameters, priority: 0, progress: onProgress })) as Result;
}

/** Creates a PDF with a page of 400 by 400 points, on which `draw` can add content. */
export async function makeFile(draw: (file: PDFDocument, page: PDFPage) => unknown): Promise<ArrayBuffer> {
  const file = await PDFDocument.create();
  await draw(file, file.addPage([400, 400]));
  return (await file.save({ useObjectStreams: false })).slice().buffer as ArrayBuffer;
}

/** pdf-lib drops a form's XFA data, so test files contain it as "XF_" until they are saved. */
export const withXfa = (bytes: ArrayBuffer): ArrayBuffer =>
  new Uint8Array(Buffer.from(Buffer.from(bytes).toString('latin1').replace('/XF_', '/XFA'), 'latin1')).buffer;

/** Encrypts a file with PDFium, because pdf-lib would leave its strings unencrypted. */
export async function protectFile(bytes: ArrayBuffer, password: string): Promise<ArrayBuffer> {
  const pdfium = await startPdfium(source());
  const document = documentPointer(pdfium, await loadFile(pdfium, 'open', bytes, ''));
  pdfium.raw.EPDF_SetEncryption(document, password, password, -4);
  return writeFile(pdfium, document).buffer;
}

/** Returns all objects of a file as text, with decoded streams. */
export const unpacked = ({ context }: PDFDocument) =>
  context
    .enumerateIndirectObjects()
    .map(([, object]) =>
      object instanceof PDFRawStream ? [object.dict, Buffer.from(decodePDFRawStream(object).decode())] : object,
    )
    .join('\n');
