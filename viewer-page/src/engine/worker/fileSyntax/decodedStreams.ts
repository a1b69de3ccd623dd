import { EngineError } from '../../protocol';
import { heap, type Pdfium, withMemory } from '../pdfium';
import { binaryStringToBytes, bytesToBinaryString, readXref, writePdf, type XrefEntry } from './compactFile';

const streamEnd = '\r\nendstream\r\nendobj\r\n';

export const isStream = (bytes: Uint8Array, { end }: XrefEntry) =>
  bytesToBinaryString(bytes.subarray(end - streamEnd.length, end)) === streamEnd;

/**
 * Lends what some streams of an unprotected file hold. They are packed in many ways, often badly, and what counts is how
 * the engine reads them. It tells that of attached files only, so they are attached to a file of their own.
 */
export function withDecodedStreams<T>(
  pdfium: Pdfium,
  bytes: Uint8Array,
  ids: Iterable<number>,
  use: (read: (id: number) => Uint8Array) => T,
): T {
  const { raw } = pdfium;
  const { entries = new Map<number, XrefEntry>() } = readXref(bytes) ?? {};
  const streams = [...new Set(ids)].filter((id) => {
    const entry = entries.get(id);
    return entry && isStream(bytes, entry);
  });
  const places = new Map(streams.map((id, place) => [id, place]));
  // Others may say how a stream is packed.
  const needed = [...entries.values()].filter((entry) => places.has(entry.id) || !isStream(bytes, entry));
  const root = needed.reduce((highest, { id }) => Math.max(highest, id), 0) + 1;
  const attached = streams.map((id) => `()<</F(a)/EF<</F ${id} 0 R>>>>`).join('');
  const catalog = binaryStringToBytes(
    `${root} 0 obj<</Type/Catalog/Names<</EmbeddedFiles<</Names[${attached}]>>>>>>\r\nendobj\r\n`,
  );
  const bodies = needed.map((entry) => ({ ...entry, body: bytes.subarray(entry.start, entry.end) }));
  const file = writePdf(
    binaryStringToBytes('%PDF-1.7\n%\x80\x80\x80\x80\n'),
    [...bodies, { id: root, generation: '00000', body: catalog }],
    `<</Size 0/Root ${root} 0 R>>`,
  );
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
    const read = (id: number) => {
      const place = places.get(id);
      // Broken files name what they don't have.
      if (place === undefined) return new Uint8Array();
      const size = fill(place, 0, 0);
      return withMemory(pdfium, Math.max(1, size), (content) => {
        fill(place, content, size);
        return heap(pdfium).slice(content, content + size);
      });
    };
    try {
      return use(read);
    } finally {
      if (document) raw.FPDF_CloseDocument(document);
    }
  });
}
