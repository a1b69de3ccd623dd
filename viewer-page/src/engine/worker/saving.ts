import { EngineError } from '../protocol';
import { concatBytes } from './fileSyntax/bytes';
import { compactFile } from './fileSyntax/compactFile';
import { loadFile } from './openFile';
import { documentPointer, heap, type Pdfium, toPromise, withMemory } from './pdfium';

/**
 * Collects the file in chunks outside of PDFium's memory. The package's own method keeps a second copy inside, for
 * which large files leave no room.
 */
export function writeFile(pdfium: Pdfium, document: number, flags = 0): ArrayBuffer {
  const { addFunction, removeFunction, setValue } = pdfium.raw.pdfium;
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
    return concatBytes(pieces).buffer;
  } finally {
    removeFunction(writeBlock);
  }
}

/** What the saved file must not contain. */
export interface Removals {
  /** Object numbers. Other objects may still refer to them. */
  removed: Iterable<number>;
  /** Object numbers of fields whose selection was cleared. */
  clearedFields: Iterable<number>;
  isFormChanged: boolean;
}

/** Leaves out everything that was removed since the file was opened. */
export function writeCleanFile(
  pdfium: Pdfium,
  document: number,
  { removed, clearedFields, isFormChanged }: Removals,
): ArrayBuffer {
  const written = new Uint8Array(writeFile(pdfium, document));
  const clean = compactFile(written, new Set(clearedFields), removed, isFormChanged);
  if (!clean) throw new EngineError('other', 'The file could not be written');
  return clean.buffer;
}

export const removeSecurityFlag = 3;

/** Only for inspecting the saved file. The result must not leave the worker. */
export async function decryptFile(pdfium: Pdfium, bytes: ArrayBuffer, password: string): Promise<ArrayBuffer> {
  const file = await loadFile(pdfium, 'written', bytes, password);
  try {
    return writeFile(pdfium, documentPointer(pdfium, file), removeSecurityFlag);
  } finally {
    await toPromise(pdfium.native.closeDocument(file));
  }
}
