import { binaryStringToBytes, bytesToBinaryString, concatBytes } from './bytes';
import { entryOf, ValueReader } from './ValueReader';

/** A piece of the file, or of what came in its place. */
interface Range {
  bytes: Uint8Array;
  start: number;
  end: number;
}

export interface StoredObject extends Range {
  id: number;
  generation: number;
}

export interface FileLayout {
  /** The version, and the line that tells programs that this isn't text. */
  header: Range;
  /** In the order in which they lie. */
  objects: Map<number, StoredObject>;
  trailer: Range;
}

const tableWord = 'startxref';

/** Nothing for a file that isn't laid out as the engine does it. */
export function readLayout(bytes: Uint8Array): FileLayout | undefined {
  const ending = Math.max(0, bytes.length - 1024);
  const last = bytesToBinaryString(bytes.subarray(ending)).lastIndexOf(tableWord);
  const tableStart = new ValueReader(bytes, ending + last + tableWord.length).readNumber() ?? bytes.length;
  const table = new ValueReader(bytes, tableStart);
  if (last < 0 || table.readWord() !== 'xref') return undefined;
  const objects: StoredObject[] = [];
  // Each part of the table begins with its first number and its length.
  for (let id = table.readNumber(); id !== undefined; id = table.readNumber()) {
    for (let left = table.readNumber() ?? 0; left > 0; left--, id++) {
      const [start = 0, generation = 0] = [table.readNumber(), table.readNumber()];
      if (table.readWord() === 'n') objects.push({ id, generation, bytes, start, end: tableStart });
    }
  }
  if (table.readWord() !== 'trailer') return undefined;
  objects.sort((a, b) => a.start - b.start);
  for (const [at, object] of objects.entries()) {
    object.end = objects[at + 1]?.start ?? tableStart;
    if (new ValueReader(bytes, object.start).readNumber() !== object.id) return undefined;
  }
  return {
    header: { bytes, start: 0, end: bytes.indexOf(10, bytes.indexOf(10) + 1) + 1 },
    objects: new Map(objects.map((object) => [object.id, object])),
    trailer: { bytes, ...table.read() },
  };
}

/** What an object holds, of a stream what is told of it, and the objects that it refers to. */
export function readObject({ bytes, start }: StoredObject) {
  const reader = new ValueReader(bytes, start);
  reader.readNumber();
  reader.readNumber();
  reader.readWord();
  return { value: reader.read(), references: reader.references };
}

export interface Change {
  start: number;
  end: number;
  text: string;
}

export function withChanges({ bytes, start, end }: Range, changes: Change[]): Range {
  const pieces: Uint8Array[] = [];
  let passed = start;
  for (const change of changes.sort((a, b) => a.start - b.start || a.end - b.end)) {
    // One within another goes with it.
    if (change.start < passed) continue;
    pieces.push(bytes.subarray(passed, change.start), binaryStringToBytes(change.text));
    passed = change.end;
  }
  const changed = concatBytes([...pieces, bytes.subarray(passed, end)]);
  return { bytes: changed, start: 0, end: changed.length };
}

const rowOf = (offset: number, generation: number, kind: string) =>
  `${String(offset).padStart(10, '0')} ${String(generation).padStart(5, '0')} ${kind}\r\n`;

export function writeFileOf({ header, objects, trailer }: FileLayout): Uint8Array<ArrayBuffer> {
  const rows = [rowOf(0, 65535, 'f')];
  const pieces = [{ ...header }];
  let position = header.end;
  for (const { id, generation, bytes, start, end } of objects.values()) {
    rows[id] = rowOf(position, generation, 'n');
    position += end - start;
    const previous = pieces[pieces.length - 1];
    if (previous.bytes === bytes && previous.end === start) previous.end = end;
    else pieces.push({ bytes, start, end });
  }
  const free = rowOf(0, 1, 'f');
  const table = Array.from(rows, (row = free) => row).join('');
  const size = entryOf(trailer.bytes, trailer, '/Size');
  const changedTrailer = withChanges(trailer, size ? [{ ...size, text: String(rows.length) }] : []);
  return concatBytes([
    ...pieces.map(({ bytes, start, end }) => bytes.subarray(start, end)),
    binaryStringToBytes(`xref\r\n0 ${rows.length}\r\n${table}trailer\r\n`),
    changedTrailer.bytes,
    binaryStringToBytes(`\r\nstartxref\r\n${position}\r\n%%EOF\r\n`),
  ]);
}
