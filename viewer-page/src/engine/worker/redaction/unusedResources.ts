import { PDFArray, PDFDict, PDFName, PDFNull, PDFRawStream } from '@cantoo/pdf-lib';
import { bytesToBinaryString } from '../fileSyntax/bytes';
import type { ReadStream } from '../fileSyntax/decodedStreams';
import type { WrittenFile } from '../fileSyntax/WrittenFile';

const named = PDFName.of;
const states = named('ExtGState');
const kinds = [states, ...['XObject', 'Pattern', 'Shading', 'Font'].map(named)];

interface Drawings {
  /** The streams that draw a page, form, pattern or letter. */
  parts: Map<PDFDict, PDFRawStream[]>;
  /** Fields and comments name their letters elsewhere. */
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
      // The looks of some comments don't say what they are.
      const isForm = dict.has(named('BBox')) || dict.get(named('Subtype')) === named('Form');
      if (isForm || above === 'CharProcs') found.parts.set(dict, [value]);
    } else if (name === 'DR' && value instanceof PDFDict) found.formFonts.add(value.lookup(named('Font')));
  }
  return found;
}

/** As the package reads names from a file. */
const readName = (written: string) =>
  named(written.replace(/#([\dA-F]{2})/gi, (_, code) => String.fromCharCode(Number.parseInt(code, 16))));

/** Those that tell how to draw are also given by themselves. */
function readUsedNames(parts: PDFRawStream[], read: ReadStream) {
  const pieces = parts.map((part) => bytesToBinaryString(read(part)));
  // Some programs go on with a name where the next piece begins.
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

/** Those of a page may stand with the pages around it. */
function resourcesOf(dict: PDFDict, depth = 0): PDFDict | undefined {
  const own = dict.lookup(named('Resources'));
  const parent = dict.lookup(named('Parent'));
  if (own instanceof PDFDict) return own;
  return parent instanceof PDFDict && depth < 32 ? resourcesOf(parent, depth + 1) : undefined;
}

/**
 * Pages often share one list of what they draw. What was blacked out on one would stay in the file for being listed with
 * others that never draw it.
 */
export function removeUnusedResources(file: WrittenFile, read: ReadStream) {
  let drawings = findDrawings(file);
  const used = new Map(Array.from(drawings.parts, ([dict, parts]) => [dict, readUsedNames(parts, read)]));
  // What went may have been the last to draw something else.
  while (prune(file, drawings, used)) drawings = findDrawings(file);
}

function prune(
  file: WrittenFile,
  { parts, formFonts }: Drawings,
  used: ReadonlyMap<PDFDict, ReturnType<typeof readUsedNames>>,
): boolean {
  const lists = new Map<PDFDict, Set<PDFName>>();
  /** What states no resources of its own draws with those of the page. */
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
      // What came out of a form still names that form's states. Other programs stop at a name that isn't listed.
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
