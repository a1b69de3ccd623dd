/*
 * Lists the named destinations of a file, each with an explicit destination written in PDF syntax.
 * For every name, the engine gives a place, from which the page's object number and the view are
 * read.
 */
import type { PdfDocumentObject } from '@embedpdf/models';
import { documentPointer, type Pdfium, readFloats, withMemory } from './pdfium';

/**
 * In bytes: names come in UTF-16, with two bytes for each unit.
 */
const maxNameLength = 4096;
/** As the engine numbers them, from 1 on. */
const views = ['XYZ', 'Fit', 'FitH', 'FitV', 'FitR', 'FitB', 'FitBH', 'FitBV'];

function viewOf(pdfium: Pdfium, place: number): string {
  const { raw } = pdfium;
  return withMemory(pdfium, 24, (start) => {
    // Three flags, then three floats. The flags tell which of left, top and zoom are given: with
    // 72, 700 and no zoom, the result is "/XYZ 72 700 null".
    const [x, y, zoom, ...places] = [0, 4, 8, 12, 16, 20].map((offset) => start + offset);
    if (raw.FPDFDest_GetLocationInPage(place, x, y, zoom, places[0], places[1], places[2])) {
      const isGiven = [x, y, zoom].map((pointer) => raw.pdfium.getValue(pointer, 'i32'));
      const numbers = readFloats(pdfium, places[0], 3).map((number, at) => (isGiven[at] ? number : 'null'));
      return `/XYZ ${numbers.join(' ')}`;
    }
    // View 3 gives "FitH". Number 0, for an unknown view, finds nothing and becomes "Fit".
    const name = views[raw.FPDFDest_GetView(place, start, start + 4) - 1] ?? 'Fit';
    return [`/${name}`, ...readFloats(pdfium, start + 4, raw.pdfium.getValue(start, 'i32'))].join(' ');
  });
}

/** Where the places lie that links call by a name, as links can say it themselves. */
export function readNamedDestinations(pdfium: Pdfium, file: PdfDocumentObject): Map<string, string> {
  const { raw } = pdfium;
  const document = documentPointer(pdfium, file);
  const places = new Map<string, string>();
  for (let index = 0; index < raw.FPDF_CountNamedDests(document); index++) {
    withMemory(pdfium, 4 + maxNameLength, (size) => {
      // Set for each name, because the engine overwrites it with the length of the name.
      raw.pdfium.setValue(size, maxNameLength, 'i32');
      const place = raw.FPDF_GetNamedDest(document, index, size + 4, size);
      const page = place ? raw.FPDFDest_GetDestPageIndex(document, place) : -1;
      // Places that lead to no page of this file are left out.
      if (page < 0) return;
      const object = raw.EPDFDoc_GetPageObjectNumberByIndex(document, page);
      places.set(raw.pdfium.UTF16ToString(size + 4), `[${object} 0 R${viewOf(pdfium, place)}]`);
    });
  }
  return places;
}
