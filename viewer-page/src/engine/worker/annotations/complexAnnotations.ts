/*
 * Decides from an annotation's geometry, border and text length whether PDFium should be kept from
 * drawing it. `isTooComplex` reads the coordinates once, checks their range and hands the same
 * array to `isLineTooComplex`, which estimates the bulges and dashes along the outline.
 */
import {
  countDashes,
  farthestOn,
  hasTooManyBulges,
  lengthAround,
  maxCharacters,
  maxDashes,
} from '../../../annotations/annotationLimits';
import type { PageInfo } from '../../protocol';
import { type Pdfium, readFilled, readInkStrokes, sizeOfEntry } from '../pdfium';

const floatsOfQuad = 8;

/** Returns all coordinates of the frame, the vertices and the marked text. */
function coordinatesOf(pdfium: Pdfium, annotation: number): number[] {
  const { raw } = pdfium;
  // Without a buffer, the call only returns the number of vertices.
  const corners = raw.FPDFAnnot_GetVertices(annotation, 0, 0);
  const quads = Array.from({ length: raw.FPDFAnnot_CountAttachmentPoints(annotation) }, (_, index) =>
    readFilled(pdfium, floatsOfQuad, (pointer) => raw.FPDFAnnot_GetAttachmentPoints(annotation, index, pointer)),
  );
  // The four values of the `Rect` must come first: `isLineTooComplex` takes them off the front and
  // treats the rest as corners.
  return [
    ...readFilled(pdfium, 4, (pointer) => raw.FPDFAnnot_GetRect(annotation, pointer)),
    ...readFilled(pdfium, corners * 2, (pointer) => raw.FPDFAnnot_GetVertices(annotation, pointer, corners)),
    ...quads.flat(),
  ];
}

/**
 * Pairs up a flat list: [10, 20, 30, 40] becomes the points (10, 20) and (30, 40).
 */
const toPoints = (coordinates: number[]) =>
  coordinates.flatMap((x, at) => (at % 2 === 0 ? { x, y: coordinates[at + 1] } : []));

function isLineTooComplex(pdfium: Pdfium, annotation: number, [left, bottom, right, top, ...corners]: number[]) {
  const { raw } = pdfium;
  // Without vertices or marked text, the outline is that of the frame.
  const around = toPoints(corners.length > 0 ? corners : [left, bottom, right, bottom, right, top, left, top]);
  const [intensity] = readFilled(pdfium, 1, (pointer) => raw.EPDFAnnot_GetBorderEffect(annotation, pointer));
  if (intensity !== undefined && hasTooManyBulges(around, Math.max(0, intensity))) return true;
  const dashCount = raw.EPDFAnnot_GetBorderDashPatternCount(annotation);
  const dashes = readFilled(pdfium, dashCount, (pointer) =>
    raw.EPDFAnnot_GetBorderDashPattern(annotation, pointer, dashCount),
  );
  if (dashes.length === 0) return false;
  // Dashes are counted over the outline and all ink strokes together, so many short strokes can
  // exceed the limit, too.
  const lines = [around, ...readInkStrokes(pdfium, annotation).map(toPoints)];
  return (
    countDashes(
      lines.reduce((sum, line) => sum + lengthAround(line), 0),
      dashes,
    ) > maxDashes
  );
}

/** PDFium would block while drawing very long clouds, waves, dashes or texts. The viewer limits them. */
export function isTooComplex(pdfium: Pdfium, annotation: number, page: PageInfo) {
  const coordinates = coordinatesOf(pdfium, annotation);
  // Far-off coordinates end the check here, before any length is calculated from them. The size of
  // `Contents` is in bytes, two for each UTF-16 unit, so a limit of 1000 characters would allow
  // 2000 bytes.
  return (
    coordinates.some((coordinate) => Math.abs(coordinate) > farthestOn(page)) ||
    isLineTooComplex(pdfium, annotation, coordinates) ||
    sizeOfEntry(pdfium, annotation, 'Contents') > maxCharacters * 2
  );
}
