import { asBytes, asExactText, type Entry, joined, readLayout, readObject, write } from './compactFile';
import { readFileText, writeFileText } from './fileText';
import { withoutWords } from './repeatedWords';

/** What screen readers say in place of a picture, a sign or a short form. */
const spokenText = /\/(ActualText|Alt|E)\s*(\((?:\\[\s\S]|[^\\()])*\)|<[\dA-Fa-f\s]*>)/g;
const description = /\/Metadata\s+(\d+)\s+\d+\s+R\b/g;

/**
 * The file without what repeats redacted words unseen: texts for screen readers, and the descriptions that programs add to
 * the file. Where these can't be read, being packed or protected, they go whole.
 */
export function withoutHiddenWords(bytes: Uint8Array, words: string[]): Uint8Array {
  const layout = words.length > 0 ? readLayout(bytes) : undefined;
  if (!layout?.entries.size) return bytes;
  const { dictionary, entries } = layout;
  const isProtected = /\/Encrypt\b/.test(dictionary);

  const mayStay = (id: number) => {
    const entry = entries.get(id);
    if (!entry || isProtected || /\/Filter\b/.test(readObject(bytes, entry))) return false;
    const text = new TextDecoder().decode(bytes.subarray(entry.start, entry.end));
    return withoutWords(words, text) === text;
  };
  const spoken = (found: string, name: string, written: string) => {
    if (isProtected) return '';
    const text = readFileText(written);
    const rest = withoutWords(words, text);
    return rest === text ? found : `/${name}${writeFileText(rest)}`;
  };

  const bodyOf = (entry: Entry) => {
    const body = bytes.subarray(entry.start, entry.end);
    const head = readObject(bytes, entry);
    if (!/\/(ActualText|Alt|E|Metadata)\b/.test(head)) return body;
    const object = asExactText(body.subarray(0, head.length));
    const clean = object
      .replace(spokenText, spoken)
      .replace(description, (found, id) => (mayStay(Number(id)) ? found : ''));
    return clean === object ? body : joined([asBytes(clean), body.subarray(head.length)]);
  };
  const bodies = [...entries.values()].map((entry) => ({ ...entry, body: bodyOf(entry) }));
  return write(bytes.subarray(0, bodies[0].start), bodies, dictionary);
}
