/*
 * Removes entries from resource dictionaries that no content names. It first reads the unprotected
 * copy: for each page, form, tiling pattern and glyph it collects the names in the content and
 * assigns them to the object that holds the resources. Then it rewrites the objects of the written
 * file by the same ids, so both files must number their objects alike. Where something can't be
 * read, the resources stay as they are.
 */
import { compactFile, type Entry, readLayout, readObject, referencesIn } from './compactFile';
import { readStream } from './findHiddenWords';
import { rewriteObjects } from './hiddenWords';
import { withoutEntries } from './withoutEntries';

const kinds = ['XObject', 'Pattern', 'Shading', 'ExtGState'];
/**
 * Captures an id only for a reference: `/Resources 7 0 R` gives 7, while `/Resources <<` matches
 * without one.
 */
const ownResources = /\/Resources\s*(?:<<|(\d+)\s+\d+\s+R\b)/;
const elsewhere = new RegExp(`/(?:${kinds.join('|')})\\s+(\\d+)\\s+\\d+\\s+R\\b`, 'g');
const isPage = /\/Type\s*\/Page\b/;
const hasContent = /\/Subtype\s*\/Form\b|\/PatternType\s+1\b/;
/**
 * Accepts streams with no filter or with Flate alone. A second filter in the list rules the stream
 * out.
 */
const isReadable = /^(?![\s\S]*\/Filter)|\/Filter\s*\[?\s*\/FlateDecode\s*(?:\]|\/(?!\w*Decode)|>|$)/;

/**
 * Pages often share one list of what they draw. What was blacked out on one would stay in the file for being listed with
 * others that never draw it. `readable` is the same file without protection.
 */
export async function withoutUnusedResources(written: ArrayBuffer, readable: ArrayBuffer): Promise<ArrayBuffer> {
  const [bytes, plain] = [written, readable].map((file) => new Uint8Array(file));
  const entries = readLayout(plain)?.entries ?? new Map<number, Entry>();
  const heads = new Map([...entries].map(([id, entry]) => [id, readObject(plain, entry)]));
  const headOf = (id: number) => heads.get(id) ?? '';

  /** Nothing where it can't be read. */
  const namesIn = async (ids: number[]) => {
    const names = new Set<string>();
    for (const id of ids) {
      const entry = entries.get(id);
      // One unreadable stream makes the whole answer undefined, since a name used there would be
      // missed.
      if (!entry || !isReadable.test(headOf(id))) return undefined;
      const content = await readStream(plain, entry, headOf(id));
      for (const [, name] of content.matchAll(/\/([^\s/<>[\]()]+)/g)) names.add(name);
    }
    return names;
  };
  const contentsOf = (page: string) => {
    const ids = referencesIn(/\/Contents\s*(\[[^\]]*\]|\d+\s+\d+\s+R\b)/.exec(page)?.[1] ?? '');
    // `/Contents` can refer to an object that is itself a list of streams, so that list is opened,
    // too.
    return ids.flatMap((id) => (/^\d+ \d+ obj\s*\[/.test(headOf(id)) ? referencesIn(headOf(id)) : [id]));
  };
  // Returns the id of the object with the resources, which pages can inherit from a parent, or 0
  // if there is none. The depth limit ends the search if parents form a circle.
  const holderOf = (id: number, depth = 0): number => {
    const own = ownResources.exec(headOf(id));
    if (own) return Number(own[1] ?? id);
    const parent = Number(/\/Parent\s+(\d+)/.exec(headOf(id))?.[1]);
    return parent && depth < 32 ? holderOf(parent, depth + 1) : 0;
  };

  /** Of one kind only, standing by themselves. */
  const lists = new Set<number>();
  const used = new Map<number, Set<string>>();
  // Default resources of form fields are used by appearances that are yet to be drawn, so they are
  // kept whole.
  const kept = new Set([...heads.values()].flatMap((head) => [...head.matchAll(/\/DR\s+(\d+)/g)].map(([, id]) => +id)));
  /** What states no resources of its own draws with those of the page. */
  const borrowed = new Set<string>();
  const pages = [...heads].filter(([, head]) => isPage.test(head)).map(([id]) => id);
  const drawings = [...heads].filter(([, head]) => hasContent.test(head)).map(([id]) => id);
  const glyphs = [...heads.values()].flatMap((head) =>
    [...head.matchAll(/\/CharProcs\s*(<<[^>]*>>|\d+\s+\d+\s+R)/g)].flatMap(([, procs]) =>
      referencesIn(procs.startsWith('<<') ? procs : headOf(Number.parseInt(procs, 10))),
    ),
  );
  for (const id of [...pages, ...drawings, ...glyphs]) {
    const names = await namesIn(pages.includes(id) ? contentsOf(headOf(id)) : [id]);
    const holder = holderOf(id);
    const parts = [...headOf(holder).matchAll(elsewhere)].map(([, part]) => Number(part));
    for (const part of parts) lists.add(part);
    const holders = [holder, ...parts];
    // Names add up across users: if one page draws `X1` and another `X2` from a shared list, both
    // stay. A single unreadable user keeps the list whole.
    for (const each of holders) {
      if (!names) kept.add(each);
      else if (holder) used.set(each, new Set([...(used.get(each) ?? []), ...names]));
      else for (const name of names) borrowed.add(name);
    }
  }

  const clean = rewriteObjects(bytes, readLayout(bytes), /./, (object, id) => {
    const names = used.get(id);
    if (!names || kept.has(id)) return object;
    return withoutEntries(object, (name, _, above) => {
      // Makes paths alike for both places: in a page they start with `Resources`, in a separate
      // resource object directly with the kind. In a separate list of one kind, the entries are at
      // the top.
      const path = above[0] === 'Resources' ? above.slice(1) : above;
      const isResource = lists.has(id) ? path.length === 0 : path.length === 1 && kinds.includes(path[0]);
      // A name with `#` can be spelled differently in the content, so a missing match proves
      // nothing.
      return isResource && !names.has(name) && !borrowed.has(name) && !name.includes('#');
    });
  });
  return (compactFile(clean) ?? bytes).buffer;
}
