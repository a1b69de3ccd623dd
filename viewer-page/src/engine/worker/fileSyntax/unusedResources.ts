import type { Pdfium } from '../pdfium';
import { bytesToBinaryString, compactFile, readObjects, referencesIn, rewriteObjects } from './compactFile';
import { withDecodedStreams } from './decodedStreams';
import { withoutEntries } from './objectSyntax';
import { decodePdfName } from './pdfStrings';

const kinds = ['XObject', 'Pattern', 'Shading', 'ExtGState', 'Font'];
const ownResources = /\/Resources\s*(?:<<|(\d+)\s+\d+\s+R\b)/;
const listElsewhere = new RegExp(`/(${kinds.join('|')})\\s+(\\d+)\\s+\\d+\\s+R\\b`, 'g');
const parent = /\/Parent\s+(\d+)\s+\d+\s+R\b/;
const contents = /\/Contents\s*(\[[^\]]*\]|\d+\s+\d+\s+R\b)/;
const isList = /^\d+ \d+ obj\s*\[/;
/** Forms, patterns and the looks of comments, some of which don't say what they are. */
const isDrawing = /\/BBox\b|\/Subtype\s*\/Form\b/;
const glyphs = /\/CharProcs\s*(<<[^>]*>>|\d+\s+\d+\s+R)/g;
const defaults = /\/DR\s*(?:<<|(\d+)\s+\d+\s+R\b)[\s\S]*/;
const fontList = /\/Font\s+(\d+)\s+\d+\s+R\b/;

/** What an object says itself, not what it holds: a picture may be named "Font". */
const outerPart = (object: string) => withoutEntries(object, ({ above }) => above.length > 0);
const pathOf = (above: string[]) => (above[0] === 'Resources' ? above.slice(1) : above);
const ownLists = (object: string) => withoutEntries(object, ({ above }) => pathOf(above).length > 0);

interface UsedNames {
  names: Set<string>;
  /** Those that tell how to draw, as they are written. */
  states: Set<string>;
}

/** What stands in each page, form, pattern and glyph. */
function readUsedNames(pdfium: Pdfium, bytes: Uint8Array): Map<number, UsedNames> {
  const heads = readObjects(bytes);
  const headOf = (id: number) => heads.get(id) ?? '';
  const parts = new Map<number, number[]>();
  for (const [id, head] of heads) {
    const [, listed] = (contents.test(head) && contents.exec(outerPart(head))) || [];
    const partsOf = (part: number) => (isList.test(headOf(part)) ? referencesIn(headOf(part)) : part);
    if (listed) parts.set(id, referencesIn(listed).flatMap(partsOf));
    else if (isDrawing.test(head)) parts.set(id, [id]);
    for (const [, procs] of head.matchAll(glyphs)) {
      const drawn = referencesIn(procs.startsWith('<<') ? procs : headOf(Number.parseInt(procs, 10)));
      for (const glyph of drawn) parts.set(glyph, [glyph]);
    }
  }
  return withDecodedStreams(pdfium, bytes, [...parts.values()].flat(), (read) => {
    const drawnBy = (ids: number[]): UsedNames => {
      const pieces = ids.map((id) => bytesToBinaryString(read(id)));
      // Some programs go on with a name where the next piece begins.
      const content = pieces.length > 1 ? `${pieces.join(' ')} ${pieces.join('')}` : pieces.join('');
      const found = [...content.matchAll(/\/([^\0\t\n\f\r /<>[\](){}%]+)(\s+gs\b)?/g)];
      return {
        names: new Set(found.map(([, name]) => decodePdfName(name))),
        states: new Set(found.flatMap(([, name, isState]) => (isState && /^[!-~]+$/.test(name) ? name : []))),
      };
    };
    return new Map(Array.from(parts, ([id, ids]) => [id, drawnBy(ids)]));
  });
}

/**
 * Pages often share one list of what they draw. What was blacked out on one would stay in the file for being listed with
 * others that never draw it. `decrypted` is the same file without protection.
 */
export function removeUnusedResources(pdfium: Pdfium, written: ArrayBuffer, decrypted: ArrayBuffer): ArrayBuffer {
  const drawn = readUsedNames(pdfium, new Uint8Array(decrypted));
  let bytes = new Uint8Array(written);
  // What went may have been the last to draw something else.
  for (;;) {
    const clean = pruneResources(bytes, drawn);
    if (clean === bytes) return bytes.buffer;
    bytes = compactFile(clean) ?? new Uint8Array(clean);
    // By now they are listed.
    for (const { states } of drawn.values()) states.clear();
  }
}

function pruneResources(bytes: Uint8Array, drawings: Map<number, UsedNames>): Uint8Array {
  const heads = readObjects(bytes);
  const outer = new Map<number, string>();
  const outerOf = (id: number) => {
    const known = outer.get(id) ?? outerPart(heads.get(id) ?? '');
    outer.set(id, known);
    return known;
  };
  const holderOf = (id: number, depth = 0): number => {
    const own = ownResources.exec(outerOf(id));
    if (own) return Number(own[1] ?? id);
    const above = Number(parent.exec(outerOf(id))?.[1]);
    return above && depth < 32 ? holderOf(above, depth + 1) : 0;
  };
  /** Fields and comments name their letters elsewhere. */
  const formFonts = new Set<number>();
  for (const head of heads.values()) {
    const [stated, list] = defaults.exec(head) ?? [];
    if (!stated) continue;
    formFonts.add(Number(list));
    formFonts.add(Number(fontList.exec(list ? (heads.get(Number(list)) ?? '') : stated)?.[1]));
  }
  /** Those that stand by themselves, and hold only the given kind. */
  const lists = new Map<number, string>();
  const used = new Map<number, UsedNames>();
  /** What states no resources of its own draws with those of the page. */
  const borrowed = new Set<string>();
  for (const [id, { names, states }] of drawings) {
    if (!heads.has(id)) continue;
    const holder = holderOf(id);
    const holders = holder ? [holder] : [];
    for (const [, kind, list] of ownLists(heads.get(holder) ?? '').matchAll(listElsewhere)) {
      lists.set(Number(list), kind);
      holders.push(Number(list));
    }
    for (const each of holders) {
      const known = used.get(each) ?? { names: new Set(), states: new Set() };
      for (const name of names) known.names.add(name);
      for (const name of states) known.states.add(name);
      used.set(each, known);
    }
    if (!holder) for (const name of names) borrowed.add(name);
  }
  return rewriteObjects(bytes, (object, id) => {
    const own = used.get(id);
    if (!own) return object;
    const present = new Set<string>();
    const clean = withoutEntries(object, ({ name: written, above }) => {
      const path = pathOf(above);
      const kind = lists.get(id) ?? path[0];
      if (path.length !== (lists.has(id) ? 0 : 1) || !kinds.includes(kind)) return false;
      const name = decodePdfName(written);
      if (kind === 'ExtGState') present.add(name);
      const isOfForms = kind === 'Font' && formFonts.has(id);
      return !isOfForms && !own.names.has(name) && !borrowed.has(name);
    });
    // What came out of a form still names that form's states. Other programs stop at a name that isn't listed.
    const missing = [...own.states].filter((name) => !present.has(decodePdfName(name))).map((name) => `/${name}<<>>`);
    if (missing.length === 0) return clean;
    return clean.replace(
      lists.get(id) === 'ExtGState' ? '<<' : /\/ExtGState\s*<</,
      (start) => start + missing.join(''),
    );
  });
}
