import { withValues } from './objectSyntax';

/**
 * The engine writes everything it ever held, also what nothing refers to any more: deleted pages, replaced comments, the
 * words under a redaction. Here only what can be reached from the file's root stays.
 */

export interface XrefEntry {
  id: number;
  generation: string;
  start: number;
  end: number;
}

/** A call takes only so many letters at once. */
const maxArguments = 8192;

/** Byte by byte: `binaryStringToBytes` gives back the same. */
export function bytesToBinaryString(bytes: Uint8Array): string {
  let text = '';
  for (let at = 0; at < bytes.length; at += maxArguments) {
    text += String.fromCharCode.apply(null, bytes.subarray(at, at + maxArguments) as unknown as number[]);
  }
  return text;
}

export function binaryStringToBytes(text: string): Uint8Array<ArrayBuffer> {
  const bytes = new Uint8Array(text.length);
  for (let at = 0; at < text.length; at++) bytes[at] = text.charCodeAt(at);
  return bytes;
}

function indexOf(bytes: Uint8Array, word: Uint8Array, from: number, to: number): number {
  for (let at = bytes.indexOf(word[0], from); at >= 0 && at <= to - word.length; at = bytes.indexOf(word[0], at + 1)) {
    let length = 1;
    while (length < word.length && bytes[at + length] === word[length]) length++;
    if (length === word.length) return at;
  }
  return -1;
}

export const referencesIn = (text: string) =>
  Array.from(text.matchAll(/(\d+)\s+\d+\s+R(?![\w])/g), ([, id]) => Number(id));

/** The references stand in front of a stream's own bytes. */
const streamStart = binaryStringToBytes('>>stream');

function readEntries(bytes: Uint8Array, tableStart: number, table: string): XrefEntry[] {
  const entries: XrefEntry[] = [];
  const lines = table.split(/[\r\n]+/);
  let next = 0;
  for (const line of lines.slice(1)) {
    const entry = /^(\d{10}) (\d{5}) ([nf])/.exec(line);
    if (entry) {
      const [, offset, generation, kind] = entry;
      if (kind === 'n') entries.push({ id: next, generation, start: Number(offset), end: 0 });
      next++;
      continue;
    }
    const section = /^(\d+) (\d+)\s*$/.exec(line);
    if (section) next = Number(section[1]);
  }
  const sorted = entries.sort((a, b) => a.start - b.start);
  sorted.forEach((entry, index) => {
    entry.end = sorted[index + 1]?.start ?? tableStart;
  });
  const isSound = sorted.every(({ id, start }) =>
    bytesToBinaryString(bytes.subarray(start, start + 12)).startsWith(`${id} `),
  );
  return isSound ? sorted : [];
}

/** Nothing for a file that isn't laid out as the engine does it. */
export function readXref(bytes: Uint8Array) {
  const ending = bytesToBinaryString(bytes.subarray(-1024));
  const tableStart = Number(/startxref\s+(\d+)\s+%%EOF\s*$/.exec(ending)?.[1] ?? Number.NaN);
  if (!(tableStart < bytes.length)) return undefined;
  const [table, trailer] = bytesToBinaryString(bytes.subarray(tableStart)).split(/trailer\s*/);
  if (!table.startsWith('xref') || !trailer) return undefined;
  const dictionary = trailer.slice(0, trailer.lastIndexOf('startxref')).trimEnd();
  return { dictionary, entries: new Map(readEntries(bytes, tableStart, table).map((entry) => [entry.id, entry])) };
}

/** An object without the bytes of its stream. */
export function readObject(bytes: Uint8Array, { start, end }: XrefEntry): string {
  const stream = indexOf(bytes, streamStart, start, end);
  return bytesToBinaryString(bytes.subarray(start, stream < 0 ? end : stream));
}

export const readObjects = (bytes: Uint8Array) =>
  new Map(Array.from(readXref(bytes)?.entries ?? [], ([id, entry]) => [id, readObject(bytes, entry)]));

/**
 * `clearedFields` names fields in which nothing is chosen any more, `removed` what goes though others may refer to it: to them it
 * is nothing then.
 */
export function compactFile(
  bytes: Uint8Array,
  clearedFields: ReadonlySet<number> = new Set(),
  removed: Iterable<number> = [],
): Uint8Array<ArrayBuffer> | undefined {
  const layout = readXref(bytes);
  if (!layout) return undefined;
  const { dictionary, entries } = layout;
  const gone = new Set(removed);
  for (const id of gone) entries.delete(id);
  const reached = new Set<number>();
  const gapped = new Set<number>();
  const loose: number[] = [];
  const waiting = referencesIn(dictionary);
  for (let id = waiting.pop(); id !== undefined; id = waiting.pop()) {
    const entry = entries.get(id);
    if (!entry || reached.has(id)) continue;
    reached.add(id);
    const object = readObject(bytes, entry);
    if (isLooseField(object)) loose.push(id);
    // One by one: a report's list of tags can be longer than what a call takes.
    for (const next of referencesIn(object)) {
      waiting.push(next);
      if (gone.has(next)) gapped.add(id);
    }
  }
  if (reached.size === 0) return undefined;
  const kept = [...entries.values()].filter(({ id }) => reached.has(id));
  const textOf = (id: number) => {
    const entry = entries.get(id);
    return entry ? bytesToBinaryString(bytes.subarray(entry.start, entry.end)) : '';
  };
  const list = completeFieldList(dictionary, textOf, loose);
  const bodyOf = (entry: XrefEntry) => {
    const { id, start, end } = entry;
    if (id === list?.id) return binaryStringToBytes(list.object);
    if (!gapped.has(id) && !clearedFields.has(id)) return bytes.subarray(start, end);
    const object = readObject(bytes, entry);
    const changed = withoutDanglingReferences(clearedFields.has(id) ? withoutChoice(object) : object, gone);
    return concatBytes([binaryStringToBytes(changed), bytes.subarray(start + object.length, end)]);
  };
  const bodies = kept.map((entry) => ({ id: entry.id, generation: entry.generation, body: bodyOf(entry) }));
  return writePdf(bytes.subarray(0, kept[0].start), bodies, dictionary);
}

/** Not every program bears gaps in the list of what lies on a page. */
const withoutDanglingReferences = (object: string, gone: ReadonlySet<number>) =>
  withValues(object, ({ name, isInArray, written }) =>
    isInArray && ['Annots', ''].includes(name) && referencesIn(written).some((id) => gone.has(id)) ? '' : undefined,
  );

/** A field that belongs to no other one: those of added pages. */
const isLooseField = (object: string) =>
  /\/Subtype\s*\/Widget\b/.test(object) && /\/T\s*[(<]/.test(object) && !/\/Parent\b/.test(object);

const withoutChoice = (field: string) =>
  field.replace(/\/V\s*(\/[^\s/<>[\]()]*|\((\\[\s\S]|[^\\()])*\)|<[^<>]*>)/, '/V/Off');

/**
 * A form must have a list of its fields. The engine begins one without it for the letters of its comments, and leaves out
 * what came with the pages of other files. Gives the object that has to change for that.
 */
function completeFieldList(dictionary: string, textOf: (id: number) => string, loose: number[]) {
  const refersTo = (name: string, object: string) =>
    Number(new RegExp(`/${name}\\s+(\\d+)\\s+\\d+\\s+R\\b`).exec(object)?.[1]) || undefined;
  const root = refersTo('Root', dictionary) ?? 0;
  const form = refersTo('AcroForm', textOf(root)) ?? root;
  const id = refersTo('Fields', textOf(form)) ?? form;
  const object = textOf(id);
  const known = new Set(referencesIn(object));
  // As they came: radio buttons are told apart by their order.
  const missing = loose.filter((field) => !known.has(field)).sort((a, b) => a - b);
  const places: [after: RegExp, start: string, end: string][] = [
    [id === form ? /\/Fields\s*\[/ : /\[/, '', ' '],
    [form === root ? /\/AcroForm\s*<</ : /<</, '/Fields[', ']'],
    [/<</, '/AcroForm<</Fields[', ']>>'],
  ];
  const place = places.findIndex(([after]) => after.test(object));
  if (place < 0 || (place !== 1 && missing.length === 0)) return undefined;
  const [after, start, end] = places[place];
  const references = missing.map((field) => `${field} 0 R`).join(' ');
  return { id, object: object.replace(after, (found) => `${found}${start}${references}${end}`) };
}

export function concatBytes(pieces: Uint8Array[]): Uint8Array<ArrayBuffer> {
  const whole = new Uint8Array(pieces.reduce((size, piece) => size + piece.length, 0));
  let offset = 0;
  for (const piece of pieces) {
    whole.set(piece, offset);
    offset += piece.length;
  }
  return whole;
}

interface Body {
  id: number;
  generation: string;
  body: Uint8Array;
}

export function writePdf(start: Uint8Array, entries: Body[], dictionary: string): Uint8Array<ArrayBuffer> {
  // The version and the line that tells programs that this isn't text.
  const header = start.subarray(0, start.indexOf(10, start.indexOf(10) + 1) + 1 || start.length);
  const places = new Map<number, string>();
  let position = header.length;
  for (const { id, generation, body } of entries) {
    places.set(id, `${String(position).padStart(10, '0')} ${generation} n\r\n`);
    position += body.length;
  }
  const count = entries.reduce((highest, { id }) => Math.max(highest, id), 0) + 1;
  const free = (id: number) => `0000000000 ${id === 0 ? '65535' : '00001'} f\r\n`;
  const rows = Array.from({ length: count }, (_, id) => places.get(id) ?? free(id)).join('');
  const ending = binaryStringToBytes(
    `xref\r\n0 ${count}\r\n${rows}trailer\r\n${dictionary.replace(/\/Size\s+\d+/, `/Size ${count}`)}\r\nstartxref\r\n${position}\r\n%%EOF\r\n`,
  );
  return concatBytes([header, ...entries.map(({ body }) => body), ending]);
}

/** `change` gets each object without the bytes of its stream. Where nothing changes, `bytes` themselves come back. */
export function rewriteObjects(bytes: Uint8Array, change: (object: string, id: number) => string): Uint8Array {
  const layout = readXref(bytes);
  if (!layout?.entries.size) return bytes;
  let isChanged = false;
  const bodies = Array.from(layout.entries.values(), (entry) => {
    const body = bytes.subarray(entry.start, entry.end);
    const object = readObject(bytes, entry);
    const changed = change(object, entry.id);
    if (changed === object) return { ...entry, body };
    isChanged = true;
    return { ...entry, body: concatBytes([binaryStringToBytes(changed), body.subarray(object.length)]) };
  });
  return isChanged ? writePdf(bytes.subarray(0, bodies[0].start), bodies, layout.dictionary) : bytes;
}
