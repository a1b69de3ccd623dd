import { readFileSync } from 'node:fs';
import { PDFDocument, type PDFPage } from '@cantoo/pdf-lib';
import { Engine } from '../viewer-page/src/engine/worker/Engine';
import { loadFile } from '../viewer-page/src/engine/worker/openFile';
import { documentPointer, startPdfium } from '../viewer-page/src/engine/worker/pdfium';
import { writeFile } from '../viewer-page/src/engine/worker/saving';

/** A worker ends with its page; here, an open channel would keep the test run from ending. */
class EndingChannel extends MessageChannel {
  constructor() {
    super();
    setImmediate(() => (this.port1 as unknown as { unref(): void }).unref());
  }
}

const source = () => ({
  module: new WebAssembly.Module(readFileSync(require.resolve('@embedpdf/pdfium/pdfium.wasm'))),
});

/** The viewer's engine as its worker runs it, without a browser. */
export async function startEngine() {
  globalThis.MessageChannel = EndingChannel;
  const engine = await Engine.start(source());
  let id = 0;
  return async <Result = unknown>(method: string, ...parameters: unknown[]) =>
    (await engine.call({ id: ++id, method, parameters, priority: 0, progress() {} })) as Result;
}

/** A file with one page of 400 by 400 points, as `draw` leaves it. */
export async function makeFile(draw: (file: PDFDocument, page: PDFPage) => unknown): Promise<ArrayBuffer> {
  const file = await PDFDocument.create();
  await draw(file, file.addPage([400, 400]));
  return (await file.save({ useObjectStreams: false })).slice().buffer as ArrayBuffer;
}

/** The package that makes our files leaves out a form's XFA data: they are written under another name, "XF_". */
export const withXfa = (bytes: ArrayBuffer): ArrayBuffer =>
  new Uint8Array(Buffer.from(Buffer.from(bytes).toString('latin1').replace('/XF_', '/XFA'), 'latin1')).buffer;

/** The package that makes our files would leave their texts open. */
export async function protectFile(bytes: ArrayBuffer, password: string): Promise<ArrayBuffer> {
  const pdfium = await startPdfium(source());
  const document = documentPointer(pdfium, await loadFile(pdfium, 'open', bytes, ''));
  pdfium.raw.EPDF_SetEncryption(document, password, password, -4);
  return writeFile(pdfium, document);
}
