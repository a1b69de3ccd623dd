import type { PdfDocumentObject } from '@embedpdf/models';
import { compactFile, rewriteObjects } from '../fileSyntax/compactFile';
import { type EntryPath, withoutEntries, withValues } from '../fileSyntax/objectSyntax';
import type { Pdfium } from '../pdfium';
import { findLeakedText } from './leakedText';

/** Some programs keep a form a second time in a way of their own, and believe only that. */
const isXfaEntry = ({ name }: EntryPath) => name === 'XFA' || name === 'NeedsRendering';

const redundantCopies = /\/(XFA|NeedsRendering|PieceInfo|Thumb|DV|RV|I|T|Dests)\b/;

/** What programs keep of a page or field beside what it shows: copies, small pictures, values to go back to, titles. */
function isRedundantCopy(place: EntryPath) {
  const { name, names } = place;
  if (name === 'DV' || name === 'RV') return ['FT', 'T', 'Parent'].some((other) => names.has(other));
  if (name === 'I') return names.has('Opt');
  if (name === 'Thumb') return names.has('Parent');
  // Of a part of the text's structure: fields, which also have names, show no kind.
  if (name === 'T') return names.has('S') && names.has('P') && !names.has('Subtype');
  return name === 'PieceInfo' || isXfaEntry(place);
}

/** A form that was filled in says so only once. */
export const withoutXfa = (bytes: Uint8Array): Uint8Array =>
  rewriteObjects(bytes, (object) =>
    /\/(XFA|NeedsRendering)\b/.test(object) ? withoutEntries(object, isXfaEntry) : object,
  );

/**
 * The file without what keeps redacted contents unseen: copies of pages and fields, and every text that repeats the words
 * where no page shows it. `decrypted` is the same file without protection.
 */
export function sanitizeFile(
  pdfium: Pdfium,
  file: PdfDocumentObject,
  written: ArrayBuffer,
  decrypted: ArrayBuffer,
  words: string[],
): ArrayBuffer {
  const { changes, isDestinationLeaked } = findLeakedText(pdfium, file, new Uint8Array(decrypted), words);
  /** A protected file's texts are locked one by one: here, they can only be emptied. */
  const asAllowed = (value?: string) => (value?.startsWith('<') && decrypted !== written ? '()' : value);
  const isDropped = (place: EntryPath) => isRedundantCopy(place) || (isDestinationLeaked && place.name === 'Dests');
  const clean = rewriteObjects(new Uint8Array(written), (object, id) => {
    const changed = changes.get(id);
    const texts = changed ? withValues(object, (_, at) => asAllowed(changed.get(at))) : object;
    return redundantCopies.test(texts) ? withoutEntries(texts, isDropped) : texts;
  });
  return (compactFile(clean) ?? new Uint8Array(clean)).buffer;
}
