import { EngineError } from '../protocol';
import { concatBytes } from './fileObjects/bytes';
import { heap, type Pdfium, withMemory } from './pdfium';
import { withPassword } from './withPassword';

/**
 * Collects the file in chunks outside of PDFium's memory. The package's own method keeps a second copy inside, for
 * which large files leave no room.
 */
export function writeFile(pdfium: Pdfium, document: number, flags = 0): Uint8Array<ArrayBuffer> {
  const { addFunction, removeFunction, setValue } = pdfium.raw.pdfium;
  // If the cross-reference table was damaged, PDFium only writes title, author and dates when they have been read.
  pdfium.raw.FPDF_GetMetaText(document, 'Title', 0, 0);
  const pieces: Uint8Array[] = [];
  const writeBlock = addFunction((_writer: number, data: number, size: number) => {
    pieces.push(heap(pdfium).slice(data, data + size));
    return 1;
  }, 'iiii');
  try {
    const isWritten = withMemory(pdfium, 8, (writer) => {
      setValue(writer, 1, 'i32');
      setValue(writer + 4, writeBlock, 'i32');
      return pdfium.raw.FPDF_SaveAsCopy(document, writer, flags);
    });
    if (!isWritten) throw new EngineError('other', 'The file could not be written');
    return concatBytes(pieces);
  } finally {
    removeFunction(writeBlock);
  }
}

/** Opens a file for `use`. PDFium reads the bytes as needed, because its own memory never shrinks again. */
export async function withWrittenFile<T>(
  pdfium: Pdfium,
  bytes: Uint8Array,
  password: string,
  use: (document: number) => T,
): Promise<T> {
  const { raw } = pdfium;
  const { addFunction, removeFunction, setValue } = raw.pdfium;
  const readBlock = addFunction((_parameter: number, position: number, target: number, size: number) => {
    heap(pdfium).set(bytes.subarray(position, position + size), target);
    return 1;
  }, 'iiiii');
  try {
    const document = await withPassword(password, async (given) => {
      const opened = withMemory(pdfium, 12, (access) => {
        for (const [index, value] of [bytes.length, readBlock, 0].entries()) setValue(access + index * 4, value, 'i32');
        return raw.FPDF_LoadCustomDocument(access, given);
      });
      if (!opened) throw new EngineError('other', 'The written file could not be read');
      return opened;
    });
    try {
      return use(document);
    } finally {
      raw.FPDF_CloseDocument(document);
    }
  } finally {
    removeFunction(readBlock);
  }
}

export const removeSecurityFlag = 3;

/**
 * Drops unreferenced objects, such as replaced annotations and redacted text. PDFium only leaves them out if they were
 * already in the file that it opened.
 */
export const resaveFile = (pdfium: Pdfium, bytes: Uint8Array, password: string, flags = 0) =>
  withWrittenFile(pdfium, bytes, password, (document) => writeFile(pdfium, document, flags));
