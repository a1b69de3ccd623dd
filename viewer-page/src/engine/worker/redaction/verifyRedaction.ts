import type { PdfDocumentObject } from '@embedpdf/models';
import { readObject, readXref, referencesIn, type XrefEntry } from '../fileSyntax/compactFile';
import { isStream, withDecodedStreams } from '../fileSyntax/decodedStreams';
import { decodeEntities } from '../fileSyntax/pdfStrings';
import { isDistinctive, PhraseMatcher } from '../PhraseMatcher';
import type { Pdfium } from '../pdfium';
import { readEmbeddedFile } from './embeddedFiles';
import { findLeakedText } from './leakedText';

/** What pages show, where people see it and can black it out themselves, and what only tells how to draw or to work. */
const isDrawn = /\/Subtype\s*\/(Form|Image)\b|\/(PatternType|ShadingType|FunctionType)\b/;
const drawnOrNeeded =
  /\/(?:Contents|AP|V|RC|FontFile[23]?|ToUnicode|CIDToGIDMap|CIDSet|Encoding|ICCBased|DestOutputProfile|CharProcs|JS)\s*(?:\[[^\]]*\]|<<[^>]*>>|\d+\s+\d+\s+R\b)/g;

/** Whether attached files, or anything else that no page shows, still say one of the words. */
export async function hasLeakedText(
  pdfium: Pdfium,
  file: PdfDocumentObject,
  bytes: Uint8Array,
  words: string[],
): Promise<boolean> {
  if (findLeakedText(pdfium, file, bytes, words).changes.size > 0) return true;
  const distinctive = words.filter(isDistinctive);
  const matcher = new PhraseMatcher(distinctive);
  const entries = (distinctive.length > 0 && readXref(bytes)?.entries) || new Map<number, XrefEntry>();
  const heads = new Map([...entries.values()].map((entry) => [entry, readObject(bytes, entry)]));
  const passed = new Set<number>();
  for (const head of heads.values()) {
    for (const id of [...head.matchAll(drawnOrNeeded)].flatMap(([named]) => referencesIn(named))) {
      passed.add(id);
      // It may be a list of what is meant.
      const entry = entries.get(id);
      if (entry && !isStream(bytes, entry)) for (const next of referencesIn(heads.get(entry) ?? '')) passed.add(next);
    }
  }
  const hidden = [...heads].flatMap(([entry, head]) =>
    isStream(bytes, entry) && !passed.has(entry.id) && !isDrawn.test(head) ? entry.id : [],
  );
  for (const content of withDecodedStreams(pdfium, bytes, hidden, (read) => hidden.map(read))) {
    for (const written of await readEmbeddedFile(pdfium, content)) {
      const text = decodeEntities(written);
      // The names of an invoice's parts, say, aren't what was written into them. Office documents part words anywhere.
      if (matcher.matches(text.replace(/<\/?[\w:.-]+/g, ' '))) return true;
      if (text.includes('<') && matcher.matches(text.replace(/<[^<>]*>/g, ''))) return true;
    }
  }
  return false;
}
