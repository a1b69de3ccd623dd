import { fileStore } from './fileStore';

/** Enough for the cross-reference table of a file with 50,000 objects. */
const MAX_SECTION_LENGTH = 1_000_000;

const readText = (bytes: Uint8Array) => {
  let text = '';
  for (let start = 0; start < bytes.length; start += 8192) {
    text += String.fromCharCode(...bytes.subarray(start, start + 8192));
  }
  return text;
};

/** Returns true if the file has a valid cross-reference table and no `Encrypt` entry. Reads only that part. */
export async function isPlain(size: number, read: (start: number, end: number) => Promise<Uint8Array>) {
  const end = readText(await read(Math.max(0, size - 1024), size));
  const start = Number(end.match(/startxref\s+(\d+)\s+%%EOF\s*$/)?.[1]);
  if (!start || start >= size) return false;
  const section = readText(await read(start, Math.min(start + MAX_SECTION_LENGTH, size)));
  const [trailer] = section.match(/^(xref\s[\s\S]*?startxref|\d+ \d+ obj\b[\s\S]*?stream)/) ?? [];
  return !!trailer && /\/Root\b/.test(trailer) && !/\/Encrypt\b/.test(trailer);
}

/** Resolves to true if the file certainly needs no password. Much faster than asking PDFium. */
export const isPlainPdf = (path: string) =>
  fileStore
    .size(path)
    .then((size) => isPlain(size, (start, end) => fileStore.readPart(path, start, end)))
    .catch(() => false);
