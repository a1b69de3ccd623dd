import {
  binaryStringToBytes,
  bytesToBinaryString,
  readObject,
  readXref,
  writePdf,
  type XrefEntry,
} from './compactFile';
import { decodePdfString, encodePdfString } from './pdfStrings';

const reference = (name: string) => new RegExp(`/${name}\\s+(\\d+)\\s+\\d+\\s+R\\b`);
const parent = reference('Parent');
const partialName = /\/T\s*(\((?:\\[\s\S]|[^\\()])*\)|<[\dA-Fa-f\s]*>)/;

const isPageTree = (object: string) => /\/Kids\b/.test(object) && /\/Count\b/.test(object);
const isField = (object: string) => /\/Subtype\s*\/Widget\b/.test(object);

/** What a field says once for all its places, and its whole name, go to the place itself. */
function withInheritedEntries(object: string, ancestors: string[]): string {
  const names = [object, ...ancestors].flatMap((each) => partialName.exec(each)?.[1] ?? []);
  const inherited = ancestors.map((each) =>
    each
      .slice(each.indexOf('<<') + 2, each.lastIndexOf('>>'))
      .replace(/\/Kids\s*\[[^\]]*\]/, '')
      .replace(parent, '')
      .replace(partialName, ''),
  );
  const name = names.length > 0 ? `/T${encodePdfString(names.map(decodePdfString).reverse().join('.'))}` : '';
  // Of two entries of one name the last counts: the place's own.
  return object.replace(partialName, '').replace('<<', () => `<<${inherited.reverse().join('')}${name}`);
}

/**
 * Taking pages over into another file, the engine leaves some references of comments and fields pointing into the file
 * that they came from, and fails on them once that is closed. Comments can do without; fields take along what they lead
 * to. Nothing for a file that isn't laid out as the engine does it.
 */
export function makeSelfContained(bytes: Uint8Array): Uint8Array<ArrayBuffer> | undefined {
  const layout = readXref(bytes);
  if (!layout?.entries.size) return undefined;
  const { dictionary, entries } = layout;
  const textOf = ({ start, end }: XrefEntry) => bytesToBinaryString(bytes.subarray(start, end));
  const parentOf = (object: string) => entries.get(Number(parent.exec(object)?.[1]));

  const standing = (entry: XrefEntry) => {
    const object = readObject(bytes, entry);
    const isLinked = [...object.matchAll(/\/(?:Parent|Prev|First)\s+(\d+)\s+\d+\s+R\b/g)].some(([, id]) => {
      const target = entries.get(Number(id));
      return !target || !isPageTree(readObject(bytes, target));
    });
    if (!isLinked) return bytes.subarray(entry.start, entry.end);
    const own = textOf(entry);
    const ancestors: string[] = [];
    for (let next = parentOf(own); next && ancestors.length < 32; next = parentOf(ancestors.at(-1) ?? '')) {
      ancestors.push(textOf(next));
    }
    const cut = own.replace(/\/(?:Parent|Prev|First)\s+\d+\s+\d+\s+R\b/g, '');
    return binaryStringToBytes(isField(object) ? withInheritedEntries(cut, ancestors) : cut);
  };
  const bodies = [...entries.values()].map((entry) => ({ ...entry, body: standing(entry) }));
  return writePdf(bytes.subarray(0, bodies[0].start), bodies, dictionary);
}
