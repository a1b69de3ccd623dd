/*
 * Fits an annotation into a new frame by scaling and shifting every coordinate it has. The matrix
 * from the present `Rect` to the frame is worked out once; `moved` reads an entry and transforms
 * it, and `write` stores the result. Line, vertices, callout, ink and marked text go through these
 * two, and the `Rect` itself comes last.
 */
import { matrixBetween } from '../../../annotations/geometry';
import type { Box } from '../../../view/pageSpace';
import { type Pdfium, readFilled, readInkStrokes, withFloats } from '../pdfium';

/** Changes all coordinates of the annotation. Other entries stay as they are, even those that PDFium doesn't know. */
export function moveAnnotation(pdfium: Pdfium, annotation: number, frame: Box) {
  const { raw } = pdfium;
  const readFrame = (pointer: number) => raw.FPDFAnnot_GetRect(annotation, pointer);
  const [left, top, right, bottom] = readFilled(pdfium, 4, readFrame);
  // Takes only the scales and the shift from the matrix, so nothing is rotated or skewed.
  const [width, , , height, ...way] = matrixBetween([left, bottom, right, top], frame);
  const scales = [width, height];
  // Even positions are x, odd ones y. With a horizontal scale of 2 and a shift of 10, an x of 5
  // becomes 20.
  const move = (coordinates: number[]) =>
    coordinates.map((coordinate, at) => coordinate * scales[at % 2] + way[at % 2]);
  const moved = (points: number, fill: (pointer: number) => unknown) => move(readFilled(pdfium, points * 2, fill));
  const write = (coordinates: number[], use: (pointer: number, points: number) => unknown) => {
    // An entry that yields no coordinates is not written, so the annotation doesn't gain an empty
    // one.
    if (coordinates.length > 0) withFloats(pdfium, coordinates, (pointer) => use(pointer, coordinates.length / 2));
  };

  // A line is two points of two floats each, so its end starts 8 bytes after its beginning.
  write(
    moved(2, (pointer) => raw.FPDFAnnot_GetLine(annotation, pointer, pointer + 8)),
    (pointer) => raw.EPDFAnnot_SetLine(annotation, pointer, pointer + 8),
  );
  const corners = raw.FPDFAnnot_GetVertices(annotation, 0, 0);
  write(
    moved(corners, (pointer) => raw.FPDFAnnot_GetVertices(annotation, pointer, corners)),
    (pointer, points) => raw.EPDFAnnot_SetVertices(annotation, pointer, points),
  );
  const bends = raw.EPDFAnnot_GetCalloutLineCount(annotation);
  write(
    moved(bends, (pointer) => raw.EPDFAnnot_GetCalloutLine(annotation, pointer, bends)),
    (pointer, points) => raw.EPDFAnnot_SetCalloutLine(annotation, pointer, points),
  );
  // All strokes are read before the list is removed, because new ones can only be appended. Moving
  // them one at a time would leave the old strokes in place.
  const strokes = readInkStrokes(pdfium, annotation).map(move);
  if (strokes.length > 0) raw.FPDFAnnot_RemoveInkList(annotation);
  for (const stroke of strokes) {
    write(stroke, (pointer, points) => raw.FPDFAnnot_AddInkStroke(annotation, pointer, points));
  }
  for (let index = raw.FPDFAnnot_CountAttachmentPoints(annotation) - 1; index >= 0; index--) {
    write(
      moved(4, (pointer) => raw.FPDFAnnot_GetAttachmentPoints(annotation, index, pointer)),
      (pointer) => raw.FPDFAnnot_SetAttachmentPoints(annotation, index, pointer),
    );
  }
  // Insets are distances from the edges of the `Rect`, so they are scaled but not shifted: with a
  // scale of 2, an inset of 3 becomes 6.
  const insets = readFilled(pdfium, 4, (pointer) =>
    raw.EPDFAnnot_GetRectangleDifferences(annotation, pointer, pointer + 4, pointer + 8, pointer + 12),
  );
  if (insets.length > 0) {
    const [insetLeft, insetBottom, insetRight, insetTop] = insets.map((inset, at) => inset * scales[at % 2]);
    raw.EPDFAnnot_SetRectangleDifferences(annotation, insetLeft, insetBottom, insetRight, insetTop);
  }
  // Treats the `Rect` as two opposite corners. `scales` and `way` were derived from its old value,
  // so this write doesn't affect them.
  write(moved(2, readFrame), (pointer) => raw.FPDFAnnot_SetRect(annotation, pointer));
}
