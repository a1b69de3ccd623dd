import { PDFName, PDFRawStream, PDFRef } from '@cantoo/pdf-lib';
import { EngineError } from '../../protocol';
import { heap, type Pdfium, withMemory } from '../pdfium';
import { binaryStringToBytes } from './bytes';
import { readLayout, writeFileOf } from './fileLayout';
import type { WrittenFile } from './WrittenFile';

export type ReadStream = (stream: PDFRawStream) => Uint8Array;

const rangeOf = (text: string) => ({ bytes: binaryStringToBytes(text), start: 0, end: text.length });

/**
 * Lends what all streams but pictures hold. They are packed in many ways, often badly, and what counts is how the engine
 * reads them. It tells that of attached files only, so they are attached to a file of their own.
 */
export function withDecodedStreams<T>(
  pdfium: Pdfium,
  { decrypted, context }: WrittenFile,
  use: (read: ReadStream) => T,
): T {
  const { raw } = pdfium;
  const layout = readLayout(decrypted);
  if (!layout) throw new EngineError('other', 'The written file could not be read');
  const { objects, header } = layout;
  const places = new Map<PDFRawStream, number>();
  let attached = '';
  for (const { id, generation } of objects.values()) {
    const object = context.lookup(PDFRef.of(id, generation));
    if (!(object instanceof PDFRawStream)) continue;
    if (object.dict.get(PDFName.of('Subtype')) === PDFName.of('Image')) objects.delete(id);
    else {
      places.set(object, places.size);
      attached += `()<</F(a)/EF<</F ${id} 0 R>>>>`;
    }
  }
  const id = context.largestObjectNumber + 1;
  const catalog = `${id} 0 obj<</Type/Catalog/Names<</EmbeddedFiles<</Names[${attached}]>>>>>>\r\nendobj\r\n`;
  objects.set(id, { id, generation: 0, ...rangeOf(catalog) });
  const file = writeFileOf({ header, objects, trailer: rangeOf(`<</Size 0/Root ${id} 0 R>>`) });
  return withMemory(pdfium, file.length, (pointer) => {
    heap(pdfium).set(file, pointer);
    const document = raw.FPDF_LoadMemDocument(pointer, file.length, '');
    const fill = (place: number, content: number, size: number) =>
      withMemory(pdfium, 4, (length) => {
        const attachment = raw.FPDFDoc_GetAttachment(document, place);
        const isRead = raw.FPDFAttachment_GetFile(attachment, content, size, length);
        // Taken for empty, it would seem to need nothing and to say nothing.
        if (!isRead) throw new EngineError('other', 'The written file could not be read');
        return raw.pdfium.getValue(length, 'i32');
      });
    try {
      return use((stream) => {
        const place = places.get(stream) ?? -1;
        const size = fill(place, 0, 0);
        return withMemory(pdfium, Math.max(1, size), (content) => {
          fill(place, content, size);
          return heap(pdfium).slice(content, content + size);
        });
      });
    } finally {
      if (document) raw.FPDF_CloseDocument(document);
    }
  });
}
