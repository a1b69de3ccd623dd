import { concatBytes } from './bytes';

const latin = new TextDecoder('latin1');
const encode = (text: string) => new TextEncoder().encode(text);

/** Returns the position of the last cross-reference table or stream. */
const tablePositionIn = (text: string) =>
  Number(/^startxref\s+(\d+)/.exec(text.slice(text.lastIndexOf('startxref')))?.[1]);

/** Splits a file that PDFium has written. */
function readObjects(bytes: Uint8Array<ArrayBuffer>) {
  const text = latin.decode(bytes);
  const end = tablePositionIn(text);
  const [table, trailer = ''] = text.slice(end).split('trailer');
  const starts: { number: number; start: number }[] = [];
  let next = 0;
  for (const [, first, , state] of table.matchAll(/(\d+) (\d+)( [nf])?/g)) {
    if (!state) next = Number(first);
    else if (state === ' n') starts.push({ number: next++, start: Number(first) });
    else next++;
  }
  starts.sort((a, b) => a.start - b.start);
  const objects = new Map(
    starts.map(({ number, start }, index) => {
      const content = bytes.subarray(start, starts[index + 1]?.start ?? end);
      return [number, content];
    }),
  );
  return { objects, trailer: trailer.slice(trailer.indexOf('<<') + 2, trailer.lastIndexOf('>>')) };
}

/** Names that the viewer gives to unnamed annotations, from their position in the file. */
const fallbackNames = /\/NM\(file-[\d-]+\)/g;
const textOf = (object?: Uint8Array) => object && latin.decode(object).replace(fallbackNames, '');

/** Returns the first number and the size of each run of consecutive numbers. */
function runsOf(numbers: number[]): [first: number, count: number][] {
  const runs: [number, number][] = [];
  for (const number of numbers) {
    const last = runs.at(-1);
    if (last && last[0] + last[1] === number) last[1]++;
    else runs.push([number, 1]);
  }
  return runs;
}

type Positions = [number: number, position: number][];

function writeTable(positions: Positions, trailer: string, size: number) {
  const entries = positions.map(([, position]) => `${String(position).padStart(10, '0')} 00000 n\r\n`);
  const sections = runsOf(positions.map(([number]) => number)).map(
    ([first, count]) => `${first} ${count}\n${entries.splice(0, count).join('')}`,
  );
  return encode(`xref\n${sections.join('')}trailer\n<</Size ${size}${trailer}>>\n`);
}

/** Files with compressed objects have a stream in place of the table. It lists itself, too. */
function writeStream(positions: Positions, trailer: string, size: number, position: number) {
  const all: Positions = [...positions, [size, position]];
  const content = new DataView(new ArrayBuffer(all.length * 5));
  for (const [index, [, at]] of all.entries()) {
    content.setUint8(index * 5, 1);
    content.setUint32(index * 5 + 1, at);
  }
  const index = runsOf(all.map(([number]) => number))
    .join(' ')
    .replaceAll(',', ' ');
  const dictionary = `/Type/XRef/W[1 4 0]/Index[${index}]/Length ${content.byteLength}/Size ${size + 1}${trailer}`;
  return concatBytes([
    encode(`${size} 0 obj\n<<${dictionary}>>stream\n`),
    new Uint8Array(content.buffer),
    encode('\nendstream\nendobj\n'),
  ]);
}

/**
 * Returns the original file, followed by the objects that have changed (an incremental update). Both `written`, the
 * changed file, and `unchanged`, the original, are as PDFium writes them.
 */
export function appendChanges(
  original: Uint8Array<ArrayBuffer>,
  written: Uint8Array<ArrayBuffer>,
  unchanged: Uint8Array<ArrayBuffer>,
): Uint8Array<ArrayBuffer> {
  const before = readObjects(unchanged).objects;
  const { objects, trailer } = readObjects(written);
  const text = latin.decode(original);
  // PDFium refers to all objects as if their generation was 0, and adds the encryption dictionary under a new number.
  const isRenumbered = new Set(
    Array.from(text.matchAll(/\b(\d+)\s+[1-9]\d*\s+obj\b/g), ([, number]) => Number(number)),
  );
  isRenumbered.add(Number(/\/Encrypt (\d+)/.exec(trailer)?.[1]));
  const changed = [...objects]
    .filter(([number, object]) => isRenumbered.has(number) || textOf(object) !== textOf(before.get(number)))
    .sort(([a], [b]) => a - b);
  if (changed.every(([number]) => isRenumbered.has(number))) return original;

  const pieces: Uint8Array[] = [original, encode('\n')];
  let end = original.length + 1;
  const positions = changed.map(([number, object]): Positions[number] => {
    pieces.push(object);
    end += object.length;
    return [number, end - object.length];
  });
  const previous = tablePositionIn(text);
  const entries = `${trailer.replace(/\/Size \d+/, '')}/Prev ${previous}`;
  // PDFium has dropped unused objects, but the original still contains them.
  const sizes = [trailer, text.slice(previous)].map((part) => Number(/\/Size\s+(\d+)/.exec(part)?.[1]));
  const size = Math.max(...sizes);
  const write = text.startsWith('xref', previous) ? writeTable : writeStream;
  return concatBytes([...pieces, write(positions, entries, size, end), encode(`startxref\n${end}\n%%EOF\n`)]);
}
