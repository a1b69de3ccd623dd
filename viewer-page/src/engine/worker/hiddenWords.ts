import type { PdfDocumentObject } from '@embedpdf/models';
import { compactFile, rewriteObjects } from './compactFile';
import { findHiddenTexts } from './hiddenTexts';
import { type Place, withoutEntries, withValues } from './objectParts';
import type { Pdfium } from './pdfium';

/** Some programs keep a form a second time in a way of their own, and believe only that. */
const isSecondForm = ({ name }: Place) => name === 'XFA' || name === 'NeedsRendering';

const secondCopies = /\/(XFA|NeedsRendering|PieceInfo|Thumb|DV|RV|I|T|Dests)\b/;

/** What programs keep of a page or field beside what it shows: copies, small pictures, values to go back to, titles. */
function isSecondCopy(place: Place) {
  const { name, names } = place;
  if (name === 'DV' || name === 'RV') return ['FT', 'T', 'Parent'].some((other) => names.has(other));
  if (name === 'I') return names.has('Opt');
  if (name === 'Thumb') return names.has('Parent');
  // Of a part of the text's structure: fields, which also have names, show no kind.
  if (name === 'T') return names.has('S') && names.has('P') && !names.has('Subtype');
  return name === 'PieceInfo' || isSecondForm(place);
}

/** A form that was filled in says so only once. */
export const withoutSecondForm = (bytes: Uint8Array): Uint8Array =>
  rewriteObjects(bytes, (object) =>
    /\/(XFA|NeedsRendering)\b/.test(object) ? withoutEntries(object, isSecondForm) : object,
  );

/**
 * The file without what keeps redacted contents unseen: copies of pages and fields, and every text that repeats the words
 * where no page shows it. `readable` is the same file without protection.
 */
export function withoutHiddenWords(
  pdfium: Pdfium,
  file: PdfDocumentObject,
  written: ArrayBuffer,
  readable: ArrayBuffer,
  words: string[],
): ArrayBuffer {
  const { changes, isPlaceTold } = findHiddenTexts(pdfium, file, new Uint8Array(readable), words);
  /** A protected file's texts are locked one by one: here, they can only be emptied. */
  const asAllowed = (value?: string) => (value?.startsWith('<') && readable !== written ? '()' : value);
  const isDropped = (place: Place) => isSecondCopy(place) || (isPlaceTold && place.name === 'Dests');
  const clean = rewriteObjects(new Uint8Array(written), (object, id) => {
    const changed = changes.get(id);
    const texts = changed ? withValues(object, (_, at) => asAllowed(changed.get(at))) : object;
    return secondCopies.test(texts) ? withoutEntries(texts, isDropped) : texts;
  });
  return (compactFile(clean) ?? new Uint8Array(clean)).buffer;
}
