import { farthestOn, mostLetters } from '../../annotations/markBounds';
import type { PageFacts } from '../protocol';
import { type Pdfium, readEntry, readFloats, withMemory } from './pdfium';

const floatsOfQuad = 8;

/** Where the annotation states its frame, its corners and the words that it lies on. */
function placesOf(pdfium: Pdfium, annotation: number): number[] {
  const { raw } = pdfium;
  const read = (count: number, fill: (pointer: number) => unknown) =>
    count === 0
      ? []
      : withMemory(pdfium, count * 4, (pointer) => (fill(pointer) ? readFloats(pdfium, pointer, count) : []));
  const corners = raw.FPDFAnnot_GetVertices(annotation, 0, 0);
  const quads = Array.from({ length: raw.FPDFAnnot_CountAttachmentPoints(annotation) }, (_, index) =>
    read(floatsOfQuad, (pointer) => raw.FPDFAnnot_GetAttachmentPoints(annotation, index, pointer)),
  );
  return [
    ...read(4, (pointer) => raw.FPDFAnnot_GetRect(annotation, pointer)),
    ...read(corners * 2, (pointer) => raw.FPDFAnnot_GetVertices(annotation, pointer, corners)),
    ...quads.flat(),
  ];
}

/** The engine would draw clouds and waves along the whole of it, and every line of the text. The page itself knows better. */
export const isEndless = (pdfium: Pdfium, annotation: number, page: PageFacts) =>
  placesOf(pdfium, annotation).some((place) => Math.abs(place) > farthestOn(page)) ||
  readEntry(pdfium, annotation, 'Contents').length > mostLetters;
