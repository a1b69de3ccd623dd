import { PDFParser, PDFStreamWriter } from '@cantoo/pdf-lib';

const objectsPerStream = 200;

/** Compresses the objects of an unencrypted file. PDFium can read object streams, but doesn't write them. */
export async function packObjects(bytes: Uint8Array<ArrayBuffer>): Promise<Uint8Array<ArrayBuffer>> {
  const context = await PDFParser.forBytesWithOptions(bytes, Number.POSITIVE_INFINITY, true).parseDocument();
  const writer = PDFStreamWriter.forContext(context, Number.POSITIVE_INFINITY, true, objectsPerStream);
  return writer.serializeToBuffer();
}
