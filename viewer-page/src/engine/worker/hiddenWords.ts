import { asBytes, asExactText, type Entry, joined, readLayout, readObject, write } from './compactFile';
import { readFileText, writeFileText } from './fileText';
import { withoutWords } from './repeatedWords';
import { withoutEntries } from './withoutEntries';

/**
 * What screen readers say in place of a picture, a sign, a short form or a field's own name; and what other programs list
 * beside the pages: the names of layers, and what stands before the pages' numbers.
 */
const writtenText = /\/(ActualText|Alt|E|TU|Name|P)\s*(\((?:\\[\s\S]|[^\\()])*\)|<[\dA-Fa-f\s]*>)/g;
/** A layer without a name wouldn't be one. */
const isNeeded = (name: string) => name === 'Name' || name === 'P';
const description = /\/Metadata\s+(\d+)\s+\d+\s+R\b/g;

/** Some programs keep a form a second time in a way of their own, and believe only that. */
const isSecondForm = (name: string) => name === 'XFA' || name === 'NeedsRendering';

/** What programs keep of a page or field beside what it shows: copies, small pictures, values to go back to, titles. */
function isSecondCopy(name: string, names: ReadonlySet<string>) {
  if (name === 'DV' || name === 'RV') return ['FT', 'T', 'Parent'].some((other) => names.has(other));
  if (name === 'I') return names.has('Opt');
  if (name === 'Thumb') return names.has('Parent');
  // Of a part of the text's structure: fields, which also have names, show no kind.
  if (name === 'T') return names.has('S') && names.has('P') && !names.has('Subtype');
  return name === 'PieceInfo' || isSecondForm(name);
}

/** A form that was filled in says so only once. */
export function withoutSecondForm(bytes: Uint8Array): Uint8Array {
  return rewriteObjects(bytes, readLayout(bytes), /\/(XFA|NeedsRendering)\b/, (object) =>
    withoutEntries(object, isSecondForm),
  );
}

/**
 * The file without what keeps redacted contents unseen: copies of pages and fields, texts for screen readers, and the
 * descriptions that programs add to the file. Where texts can't be read, being packed or protected, they go whole.
 */
export function withoutHiddenWords(bytes: Uint8Array, words: string[]): Uint8Array {
  const layout = readLayout(bytes);
  if (!layout?.entries.size) return bytes;
  const { dictionary, entries } = layout;
  const isProtected = /\/Encrypt\b/.test(dictionary);

  const mayStay = (id: number) => {
    const entry = entries.get(id);
    if (!entry || isProtected || /\/Filter\b/.test(readObject(bytes, entry))) return false;
    const text = new TextDecoder().decode(bytes.subarray(entry.start, entry.end));
    // Some hold a small picture of the page.
    return !/\bthumbnails\b/i.test(text) && withoutWords(words, text) === text;
  };
  const cleaned = (found: string, name: string, written: string) => {
    if (isProtected) return words.length > 0 && !isNeeded(name) ? '' : found;
    const text = readFileText(written);
    const rest = withoutWords(words, text);
    return rest === text ? found : `/${name}${writeFileText(rest)}`;
  };

  return rewriteObjects(
    bytes,
    layout,
    /\/(ActualText|Alt|E|TU|Metadata|XFA|NeedsRendering|PieceInfo|Thumb|DV|RV|I|T|Name|P(?=\s*[(<]))\b/,
    (object) =>
      withoutEntries(object, isSecondCopy)
        .replace(writtenText, cleaned)
        .replace(description, (found, id) => (mayStay(Number(id)) ? found : '')),
  );
}

/** Those that match are given to `change`, without the bytes of their streams. */
export function rewriteObjects(
  bytes: Uint8Array,
  layout: ReturnType<typeof readLayout>,
  concerned: RegExp,
  change: (object: string, id: number) => string,
): Uint8Array {
  if (!layout?.entries.size) return bytes;
  let isChanged = false;
  const bodyOf = (entry: Entry) => {
    const body = bytes.subarray(entry.start, entry.end);
    const head = readObject(bytes, entry);
    if (!concerned.test(head)) return body;
    const object = asExactText(body.subarray(0, head.length));
    const clean = change(object, entry.id);
    if (clean === object) return body;
    isChanged = true;
    return joined([asBytes(clean), body.subarray(head.length)]);
  };
  const bodies = [...layout.entries.values()].map((entry) => ({ ...entry, body: bodyOf(entry) }));
  return isChanged ? write(bytes.subarray(0, bodies[0].start), bodies, layout.dictionary) : bytes;
}
