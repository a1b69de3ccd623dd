import { type Entry, readLayout, readObject, referencesIn } from './compactFile';
import { withoutWords } from './repeatedWords';

/** Shorter words stand everywhere by chance. */
const fewestLetters = 4;

const streamEnd = '\r\nendstream\r\nendobj\r\n';

/** What pages show, where people see it and can black it out themselves, and what only tells how to draw or to work. */
const isDrawn = /\/Subtype\s*\/(Form|Image)\b|\/(PatternType|ShadingType|FunctionType)\b/;
const drawnOrNeeded =
  /\/(?:Contents|AP|V|RC|FontFile[23]?|ToUnicode|CIDToGIDMap|CIDSet|Encoding|ICCBased|DestOutputProfile|CharProcs|JS)\s*(?:\[[^\]]*\]|<<[^>]*>>|\d+\s+\d+\s+R\b)/g;

const latin = new TextDecoder('latin1');

export async function readStream(bytes: Uint8Array<ArrayBuffer>, { start, end }: Entry, head: string): Promise<string> {
  const filter = /\/Filter\s*\[?\s*\/(\w+)/.exec(head)?.[1];
  const content = bytes.slice(start + head.length + '>>stream\r\n'.length, end - streamEnd.length);
  if (!filter) return new TextDecoder().decode(content);
  // Pictures and the like.
  if (filter !== 'FlateDecode') return '';
  const plain = new Response(content).body?.pipeThrough(new DecompressionStream('deflate'));
  return new Response(plain).text().catch(() => '');
}

/** Whether attached files, or anything else that no page shows, still say one of the words. */
export async function holdsHiddenWords(bytes: Uint8Array<ArrayBuffer>, words: string[]): Promise<boolean> {
  const telling = words.filter((line) => line.replace(/[^\p{L}\p{N}]/gu, '').length >= fewestLetters);
  const entries = (telling.length > 0 && readLayout(bytes)?.entries) || new Map<number, Entry>();
  const heads = new Map([...entries.values()].map((entry) => [entry, readObject(bytes, entry)]));
  const isStream = ({ end }: Entry) => latin.decode(bytes.subarray(end - streamEnd.length, end)) === streamEnd;
  const passed = new Set<number>();
  for (const head of heads.values()) {
    for (const id of [...head.matchAll(drawnOrNeeded)].flatMap(([named]) => referencesIn(named))) {
      passed.add(id);
      // It may be a list of what is meant.
      const entry = entries.get(id);
      if (entry && !isStream(entry)) for (const next of referencesIn(heads.get(entry) ?? '')) passed.add(next);
    }
  }
  for (const [entry, head] of heads) {
    if (!isStream(entry) || passed.has(entry.id) || isDrawn.test(head)) continue;
    // The names of an invoice's parts, say, aren't what was written into them.
    const text = (await readStream(bytes, entry, head)).replace(/<\/?[\w:.-]+/g, ' ');
    if (withoutWords(telling, text) !== text) return true;
  }
  return false;
}
