import { EngineFailure } from '../protocol';
import { compactFile, joined } from './compactFile';
import { withoutHiddenWords } from './hiddenWords';
import { heap, type Pdfium, withMemory } from './pdfium';

/**
 * Writes the file piece by piece into memory outside the engine: its own writer keeps a second copy inside, which
 * large files have no room for.
 */
export function writeFile(pdfium: Pdfium, document: number): ArrayBuffer {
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
      return pdfium.raw.FPDF_SaveAsCopy(document, writer, 0);
    });
    if (!isWritten) throw new EngineFailure('other', 'The file could not be written');
    return joined(pieces).buffer;
  } finally {
    removeFunction(writeBlock);
  }
}

/** Without anything that was taken out since the file was opened: `redacted` words are nowhere in it. */
export function writeCleanFile(
  pdfium: Pdfium,
  document: number,
  emptied: Iterable<number>,
  redacted: string[],
): ArrayBuffer {
  const written = withoutHiddenWords(new Uint8Array(writeFile(pdfium, document)), redacted);
  const clean = compactFile(written, new Set(emptied));
  if (!clean) throw new EngineFailure('other', 'The file could not be written');
  return clean.buffer;
}
