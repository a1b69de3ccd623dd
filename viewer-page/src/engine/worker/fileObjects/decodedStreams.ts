import { PDFContext, PDFName, PDFRawStream, PDFString, PDFWriter } from '@cantoo/pdf-lib';
import { EngineError } from '../../protocol';
import { heap, type Pdfium, withMemory } from '../pdfium';
import { withWrittenFile } from '../saving';

export type ReadStream = (stream: PDFRawStream) => Uint8Array;

/**
 * Lets `use` read the decoded contents of all streams except images. PDFium decodes them, because many are damaged and
 * it matters what PDFium reads. It only returns the contents of embedded files, so the streams are embedded in a
 * temporary file.
 */
export async function withDecodedStreams<T>(
  pdfium: Pdfium,
  context: PDFContext,
  use: (read: ReadStream) => T,
): Promise<T> {
  const { raw } = pdfium;
  const copy = PDFContext.create();
  const indexes = new Map<PDFRawStream, number>();
  const Names = copy.obj([]);
  for (const [reference, object] of context.enumerateIndirectObjects()) {
    if (object instanceof PDFRawStream) {
      if (object.dict.get(PDFName.of('Subtype')) === PDFName.of('Image')) continue;
      indexes.set(object, indexes.size);
      Names.push(PDFString.of(''));
      Names.push(copy.obj({ F: PDFString.of('a'), EF: { F: reference } }));
    }
    // Streams may refer to other objects for their filters.
    copy.assign(reference, object);
  }
  copy.trailerInfo.Root = copy.register(copy.obj({ Type: 'Catalog', Names: { EmbeddedFiles: { Names } } }));
  const file = await PDFWriter.forContext(copy, Number.POSITIVE_INFINITY).serializeToBuffer();
  return withWrittenFile(pdfium, file, '', (document) => {
    const fill = (index: number, content: number, size: number) =>
      withMemory(pdfium, 4, (length) => {
        const attachment = raw.FPDFDoc_GetAttachment(document, index);
        const isRead = raw.FPDFAttachment_GetFile(attachment, content, size, length);
        // An empty result would look like a stream without text or resources.
        if (!isRead) throw new EngineError('other', 'The written file could not be read');
        return raw.pdfium.getValue(length, 'i32');
      });
    return use((stream) => {
      const index = indexes.get(stream) ?? -1;
      const size = fill(index, 0, 0);
      return withMemory(pdfium, Math.max(1, size), (content) => {
        fill(index, content, size);
        return heap(pdfium).slice(content, content + size);
      });
    });
  });
}
