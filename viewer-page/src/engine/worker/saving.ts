import { EngineError } from '../protocol';
import { concatBytes } from './fileSyntax/bytes';
import { compactFile } from './fileSyntax/compactFile';
import { loadFile } from './openFile';
import { documentPointer, heap, type Pdfium, toPromise, withMemory } from './pdfium';

/**
 * Writes the file piece by piece into memory outside the engine: its own writer keeps a second copy inside, which
 * large files have no room for.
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

/** What the file must no longer hold. */
export interface Removals {
  /** Objects that others may still refer to. */
  removed: Iterable<number>;
  /** Fields in which nothing is chosen any more. */
  clearedFields: Iterable<number>;
  isFormChanged: boolean;
}

/** Without anything that was taken out since the file was opened. */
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

/** To look into what was written; nobody else gets it. */
export async function decryptFile(pdfium: Pdfium, bytes: ArrayBuffer, password: string): Promise<ArrayBuffer> {
  const file = await loadFile(pdfium, 'written', bytes, password);
  try {
    return writeFile(pdfium, documentPointer(pdfium, file), removeSecurityFlag);
  } finally {
    await toPromise(pdfium.native.closeDocument(file));
  }
}
