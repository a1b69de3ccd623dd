import { binaryStringToBytes, bytesToBinaryString, concatBytes } from './bytes';
import { entryOf, isWrittenAt, readTokens, type Token } from './readTokens';

/** Bytes of the file that can be replaced. */
export interface Part {
  bytes: Uint8Array;
}

export interface StoredObject extends Part {
  id: number;
  generation: number;
}

export interface FileLayout {
  /** The version, and the comment that marks the file as binary. */
  header: Uint8Array;
  /** By object number, in the order of the file. */
  objects: Map<number, StoredObject>;
  trailer: Part;
}

/** Returns undefined if the file doesn't have PDFium's layout. */
export function readLayout(bytes: Uint8Array): FileLayout | undefined {
  const ending = bytesToBinaryString(bytes.subarray(-1024));
  const tableStart = Number(/startxref\s+(\d+)\s+%%EOF\s*$/.exec(ending)?.[1] ?? bytes.length);
  const [table, trailer] = bytesToBinaryString(bytes.subarray(tableStart)).split(/trailer(?=\s*<<)/);
  if (!table.startsWith('xref') || !trailer) return undefined;
  const places: { id: number; generation: number; start: number }[] = [];
  let id = 0;
  for (const [, first, second, kind] of table.matchAll(/(\d+) (\d+)(?: ([nf]))?/g)) {
    if (kind === 'n') places.push({ id, generation: Number(second), start: Number(first) });
    // Each section of the cross-reference table starts with its first object number and its length.
    id = kind ? id + 1 : Number(first);
  }
  places.sort((a, b) => a.start - b.start);
  const objects = places.map(({ id, generation, start }, at) => ({
    id,
    generation,
    bytes: bytes.subarray(start, places[at + 1]?.start ?? tableStart),
  }));
  if (!objects.every((object) => isWrittenAt(object.bytes, 0, `${object.id} `))) return undefined;
  return {
    header: bytes.subarray(0, bytes.indexOf(10, bytes.indexOf(10) + 1) + 1),
    objects: new Map(objects.map((object) => [object.id, object])),
    trailer: { bytes: binaryStringToBytes(trailer.slice(0, trailer.lastIndexOf('startxref')).trim()) },
  };
}

/** Returns the value of an object, or the dictionary of a stream, and the objects that it refers to. */
export function readObject({ bytes }: Part): { value: Token; references: number[] } {
  const { tokens, references } = readTokens(bytes, 0);
  // The first three tokens are the object number, the generation and "obj".
  return { value: tokens[3], references };
}

export interface Change {
  start: number;
  end: number;
  text: string;
}

export function applyChanges(part: Part, changes: Change[]) {
  const pieces: Uint8Array[] = [];
  let passed = 0;
  for (const { start, end, text } of changes.sort((a, b) => a.start - b.start || a.end - b.end)) {
    pieces.push(part.bytes.subarray(passed, start), binaryStringToBytes(text));
    passed = end;
  }
  part.bytes = concatBytes([...pieces, part.bytes.subarray(passed)]);
}

const rowOf = (offset: number, generation: number, kind: string) =>
  `${String(offset).padStart(10, '0')} ${String(generation).padStart(5, '0')} ${kind}\r\n`;

export function writeFileOf({ header, objects, trailer }: FileLayout): Uint8Array<ArrayBuffer> {
  const rows = [rowOf(0, 65535, 'f')];
  let position = header.length;
  for (const { id, generation, bytes } of objects.values()) {
    rows[id] = rowOf(position, generation, 'n');
    position += bytes.length;
  }
  const free = rowOf(0, 1, 'f');
  const table = Array.from(rows, (row = free) => row).join('');
  const [, size] = entryOf(trailer.bytes, 0, '/Size');
  if (size) applyChanges(trailer, [{ ...size, text: String(rows.length) }]);
  return concatBytes([
    header,
    ...Array.from(objects.values(), ({ bytes }) => bytes),
    binaryStringToBytes(`xref\r\n0 ${rows.length}\r\n${table}trailer\r\n`),
    trailer.bytes,
    binaryStringToBytes(`\r\nstartxref\r\n${position}\r\n%%EOF\r\n`),
  ]);
}
