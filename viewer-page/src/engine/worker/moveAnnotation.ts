/*
 * Shifts an annotation so that the left top corner of its frame meets that of the given box. The
 * distance is measured once, then added to every line end, corner, callout point, ink stroke and
 * attachment point, and at last to the frame.
 */
import type { Box } from '../../view/pageSpace';
import { type Pdfium, readFilled, withFloats } from './pdfium';

/** With all that it says of places. Whatever else it says of itself stays, also what the engine doesn't know. */
export function moveAnnotation(pdfium: Pdfium, annotation: number, [left, , , top]: Box) {
  const { raw } = pdfium;
  const readFrame = (pointer: number) => raw.FPDFAnnot_GetRect(annotation, pointer);
  const [fromLeft, fromTop] = readFilled(pdfium, 4, readFrame);
  // From left 10, top 50 to left 30, top 45, the way is [20, -5]. Numbers at even positions are x
  // and get 20, those at odd ones are y and get -5.
  const way = [left - fromLeft, top - fromTop];
  const moved = (points: number, fill: (pointer: number) => unknown) =>
    readFilled(pdfium, points * 2, fill).map((place, at) => place + way[at % 2]);
  const write = (places: number[], use: (pointer: number, points: number) => unknown) => {
    if (places.length > 0) withFloats(pdfium, places, (pointer) => use(pointer, places.length / 2));
  };

  write(
    moved(2, (pointer) => raw.FPDFAnnot_GetLine(annotation, pointer, pointer + 8)),
    (pointer) => raw.EPDFAnnot_SetLine(annotation, pointer, pointer + 8),
  );
  // Without a buffer, the call only returns the number of points, which sets the size for the
  // second call.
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
  const strokes = Array.from({ length: raw.FPDFAnnot_GetInkListCount(annotation) }, (_, index) => {
    const points = raw.FPDFAnnot_GetInkListPath(annotation, index, 0, 0);
    return moved(points, (pointer) => raw.FPDFAnnot_GetInkListPath(annotation, index, pointer, points));
  });
  // All strokes were read and moved above, because this removes them, and strokes can only be
  // added, not changed.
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
  // Both corners move alike, so the size stays; the right and bottom of the given box are not
  // used.
  write(moved(2, readFrame), (pointer) => raw.FPDFAnnot_SetRect(annotation, pointer));
}
