import { fileStore } from './fileStore';

/** Room for the table of a file with 50,000 objects. */
const LONGEST_SECTION = 1_000_000;

const readText = (bytes: Uint8Array) => {
  let text = '';
  for (let start = 0; start < bytes.length; start += 8192) {
    text += String.fromCharCode(...bytes.subarray(start, start + 8192));
  }
  return text;
};

/** Whether the end of the file leads to a sound table of its objects that names no encryption. */
export function isPlain(bytes: Uint8Array) {
  const [, start] = readText(bytes.subarray(-1024)).match(/startxref\s+(\d+)\s+%%EOF\s*$/) ?? [];
  if (!start) return false;
  const section = readText(bytes.subarray(Number(start), Number(start) + LONGEST_SECTION));
  const [trailer] = section.match(/^(xref\s[\s\S]*?startxref|\d+ \d+ obj\b[\s\S]*?stream)/) ?? [];
  return !!trailer && /\/Root\b/.test(trailer) && !/\/Encrypt\b/.test(trailer);
}

/** A file that surely needs no password, found out without the engine. */
export const isPlainPdf = async (path: string) => fileStore.readBytes(path).then(isPlain, () => false);
