import { namesToFlags, type PdfTextAnnoObject } from '@embedpdf/models';
import { writeStyledText } from '../../../annotations/kinds/textAndStamps';
import { boxFromEngine } from '../../engineSpace';
import type { WrittenAnnotation } from '../../protocol';
import { keyOfPage, pageInfoOf } from '../openFile';
import { readEntry, sizeOfEntry, writeEntry } from '../pdfium';
import type { FileAnnotations } from './FileAnnotations';
import { moveAnnotation } from './moveAnnotation';

/**
 * Changes annotations of the open file that keep their appearance: their position, state and text. These changes stay
 * after saving. Ignores annotations that have to be written as new ones.
 */
export function updateAnnotations(annotations: FileAnnotations, written: WrittenAnnotation[]) {
  const moved = written.filter(({ isMoved }) => isMoved);
  for (const annotation of moved) updateAnnotation(annotations, annotation);
  for (const pageIndex of new Set(moved.map((annotation) => annotation.pageIndex))) {
    annotations.oversizedContents.truncatePage(keyOfPage(annotations.file.pages[pageIndex]));
  }
}

function updateAnnotation(annotations: FileAnnotations, { pageIndex, annotation }: WrittenAnnotation) {
  const { pdfium, file, names, hidden, generatedAppearances } = annotations;
  const { id, rect, flags = [], state } = annotation as PdfTextAnnoObject;
  const page = file.pages[pageIndex];
  const pageKey = keyOfPage(page);
  hidden.hide(pageKey, [id]);
  hidden.flags.get(pageKey)?.set(id, namesToFlags(flags));
  names.forEachNamed(pageKey, new Set([id]), (pointer) => {
    generatedAppearances.restoreFrame(pointer);
    moveAnnotation(pdfium, pointer, boxFromEngine(pageInfoOf(page), rect));
    if (generatedAppearances.frameOf(pointer)) generatedAppearances.recordFrame(pointer);
    if (state !== undefined && state !== readEntry(pdfium, pointer, 'State')) {
      writeEntry(pdfium, pointer, 'State', state);
    }
    updateContents(annotations, pageKey, pointer, annotation);
  });
}

function updateContents(
  annotations: FileAnnotations,
  pageKey: number,
  pointer: number,
  { id, contents = '' }: WrittenAnnotation['annotation'],
) {
  const { pdfium, oversizedContents } = annotations;
  const present = oversizedContents.of(pageKey, id) ?? readEntry(pdfium, pointer, 'Contents');
  if (contents === present) return;
  writeEntry(pdfium, pointer, 'Contents', oversizedContents.shorten(pageKey, id, contents));
  // Other programs show the rich text instead, if there is one.
  if (pdfium.raw.FPDFAnnot_HasKey(pointer, 'RC')) writeEntry(pdfium, pointer, 'RC', writeStyledText(contents));
  // Some programs repeat the text in the popup, where the old one would stay.
  annotations.withLinked(pointer, 'Popup', (popup) => {
    if (sizeOfEntry(pdfium, popup, 'Contents') > 0) writeEntry(pdfium, popup, 'Contents', '');
  });
}
