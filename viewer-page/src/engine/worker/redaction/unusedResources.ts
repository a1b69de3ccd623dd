import { PDFArray, PDFDict, PDFName, PDFNull, PDFRawStream } from '@cantoo/pdf-lib';
import { bytesToBinaryString } from '../fileObjects/bytes';
import type { ReadStream } from '../fileObjects/decodedStreams';
import type { WrittenFile } from '../fileObjects/WrittenFile';

const named = PDFName.of;
const states = named('ExtGState');
const kinds = [states, ...['XObject', 'Pattern', 'Shading', 'Font'].map(named)];

interface Drawings {
  /** The content streams of pages, form XObjects, patterns and glyphs. */
  parts: Map<PDFDict, PDFRawStream[]>;
  /** Fonts that fields and annotations refer to from outside of content streams. */
  formFonts: Set<unknown>;
}

function findDrawings(file: WrittenFile): Drawings {
  const found: Drawings = { parts: new Map(), formFonts: new Set() };
  for (const { value, name, holder, isInArray, above } of file.entries()) {
    if (name === 'Contents' && !isInArray) {
      const listed = value instanceof PDFArray ? value.asArray().map((part) => file.context.lookup(part)) : [value];
      const streams = listed.filter((part) => part instanceof PDFRawStream);
      if (streams.length > 0) found.parts.set(holder, streams);
    } else if (value instanceof PDFRawStream) {
      const { dict } = value;
      const kind = dict.get(named('Subtype'));
      // The appearance streams of some annotations have no `Subtype`, and some images have a `BBox`.
      const isForm = kind === named('Form') || (dict.has(named('BBox')) && kind !== named('Image'));
      if (isForm || above === 'CharProcs') found.parts.set(dict, [value]);
    } else if (name === 'DR' && value instanceof PDFDict) found.formFonts.add(value.lookup(named('Font')));
  }
  return found;
}

/** Decodes names like pdf-lib. */
const readName = (written: string) =>
  named(written.replace(/#([\dA-F]{2})/gi, (_, code) => String.fromCharCode(Number.parseInt(code, 16))));

/** Returns the names of graphics states separately, too. */
function readUsedNames(parts: PDFRawStream[], read: ReadStream) {
  const pieces = parts.map((part) => bytesToBinaryString(read(part)));
  // Some programs split a name between two content streams.
  const content = pieces.length > 1 ? `${pieces.join(' ')} ${pieces.join('')}` : pieces.join('');
  const found = Array.from(content.matchAll(/\/([^\0\t\n\f\r /<>[\](){}%]+)(\s+gs\b)?/g), ([, written, isState]) => ({
    name: readName(written),
    isState,
  }));
  return {
    names: new Set(found.map(({ name }) => name)),
    states: new Set(found.flatMap(({ name, isState }) => (isState ? name : []))),
  };
}

/** Pages can inherit their resources from the page tree. */
function resourcesOf(dict: PDFDict, depth = 0): PDFDict | undefined {
  const own = dict.lookup(named('Resources'));
  const parent = dict.lookup(named('Parent'));
  if (own instanceof PDFDict) return own;
  return parent instanceof PDFDict && depth < 32 ? resourcesOf(parent, depth + 1) : undefined;
}

/**
 * Pages often share their resources. A redacted image would stay in the file if another page lists it, even if that
 * page never shows it.
 */
export function removeUnusedResources(file: WrittenFile, read: ReadStream) {
  let drawings = findDrawings(file);
  const used = new Map(Array.from(drawings.parts, ([dict, parts]) => [dict, readUsedNames(parts, read)]));
  // A removed resource may have been the last one to use another.
  while (prune(file, drawings, used)) drawings = findDrawings(file);
}

function prune(
  file: WrittenFile,
  { parts, formFonts }: Drawings,
  used: ReadonlyMap<PDFDict, ReturnType<typeof readUsedNames>>,
): boolean {
  const lists = new Map<PDFDict, Set<PDFName>>();
  /** Streams without resources of their own use those of the page. */
  const borrowed = new Set<PDFName>();
  for (const dict of parts.keys()) {
    const own = used.get(dict);
    const resources = resourcesOf(dict);
    for (const name of own?.names ?? []) if (!resources) borrowed.add(name);
    for (const kind of kinds) {
      const list = resources?.lookup(kind);
      if (!(list instanceof PDFDict) || formFonts.has(list)) continue;
      const names = lists.get(list) ?? new Set();
      lists.set(list, names);
      for (const name of own?.names ?? []) names.add(name);
      // Content from flattened forms still uses the form's graphics states. Other programs stop at names that aren't
      // listed.
      const missing = kind === states ? [...(own?.states ?? [])].filter((name) => !list.has(name)) : [];
      for (const name of missing) file.set(list, name, file.context.obj({}));
    }
  }
  let isPruned = false;
  for (const [list, names] of lists) {
    for (const name of list.keys()) {
      if (names.has(name) || borrowed.has(name)) continue;
      file.set(list, name, PDFNull);
      isPruned = true;
    }
  }
  return isPruned;
}
