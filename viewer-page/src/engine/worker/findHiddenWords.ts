import { type Entry, readLayout, readObject } from './compactFile';
import { withoutWords } from './repeatedWords';

/** Shorter words stand everywhere by chance. */
const fewestLetters = 4;

const streamEnd = '\r\nendstream\r\nendobj\r\n';

/** What pages show, where people see it and can black it out themselves, and what only tells how to draw or to work. */
const isDrawn = /\/Subtype\s*\/(Form|Image)\b|\/(PatternType|ShadingType|FunctionType)\b/;
const drawnOrNeeded =
  /\/(?:Contents|FontFile[23]?|ToUnicode|CIDToGIDMap|CIDSet|Encoding|ICCBased|CharProcs|JS)\s*(?:\[[^\]]*\]|<<[^>]*>>|\d+\s+\d+\s+R\b)/g;

const latin = new TextDecoder('latin1');

async function readStream(bytes: Uint8Array<ArrayBuffer>, { start, end }: Entry, head: string): Promise<string> {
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
  const entries = [...((telling.length > 0 && readLayout(bytes)?.entries.values()) || [])];
  const heads = new Map(entries.map((entry) => [entry, readObject(bytes, entry)]));
  const passed = new Set(
    [...heads.values()].flatMap((head) =>
      Array.from(head.matchAll(drawnOrNeeded)).flatMap(([list]) =>
        Array.from(list.matchAll(/(\d+)\s+\d+\s+R\b/g), ([, id]) => Number(id)),
      ),
    ),
  );
  for (const [entry, head] of heads) {
    const isStream = latin.decode(bytes.subarray(entry.end - streamEnd.length, entry.end)) === streamEnd;
    if (!isStream || passed.has(entry.id) || isDrawn.test(head)) continue;
    // The names of an invoice's parts, say, aren't what was written into them.
    const text = (await readStream(bytes, entry, head)).replace(/<\/?[\w:.-]+/g, ' ');
    if (withoutWords(telling, text) !== text) return true;
  }
  return false;
}
