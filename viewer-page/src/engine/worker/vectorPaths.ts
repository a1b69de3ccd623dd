/*
 * Removes vector paths that lie under given areas of a page. `removePathsUnder` splits each path
 * object near an area into subpaths, decides for each whether it is hidden, and replaces the
 * object by a new one built from the rest, with the same look and at the same place in the drawing
 * order. Points of segments are in the path's own coordinates, while areas and comparisons are in
 * those of the page, so the object's matrix is applied in between. The matrix functions also serve
 * the reading of text.
 */
import type { Box, Matrix } from '../../view/pageSpace';
import { apply, applyToBox, boxAround, inflate, intersect, overlaps, type Point } from '../../view/pageSpace';
import { PageObjectType, type Pdfium, readFilled, readFloats, withFloats, withMemory } from './pdfium';

const lineTo = 0;
const bezierTo = 1;

/**
 * One point of a path as PDFium lists it. A Bézier curve takes three in a row, two control points
 * and the end, and starts at the point before them.
 */
interface Segment {
  type: number;
  point: Point;
  isClosing: boolean;
}

/**
 * The 24 bytes hold six floats of 4 bytes each.
 */
export function matrixOf(pdfium: Pdfium, object: number): Matrix {
  return withMemory(pdfium, 24, (pointer) => {
    pdfium.raw.FPDFPageObj_GetMatrix(object, pointer);
    return readFloats(pdfium, pointer, 6) as Matrix;
  });
}

function segmentsOf(pdfium: Pdfium, path: number): Segment[] {
  const { raw } = pdfium;
  return withMemory(pdfium, 8, (pointer) =>
    Array.from({ length: raw.FPDFPath_CountSegments(path) }, (_, index) => {
      const segment = raw.FPDFPath_GetPathSegment(path, index);
      raw.FPDFPathSegment_GetPoint(segment, pointer, pointer + 4);
      const [x, y] = readFloats(pdfium, pointer, 2);
      return {
        type: raw.FPDFPathSegment_GetType(segment),
        point: { x, y },
        isClosing: Boolean(raw.FPDFPathSegment_GetClose(segment)),
      };
    }),
  );
}

/** Splits a path into its subpaths. */
function partsOf(segments: Segment[]): Segment[][] {
  const parts: Segment[][] = [];
  for (const segment of segments) {
    const isStart = segment.type !== lineTo && segment.type !== bezierTo;
    // The second condition covers a path that doesn't begin with a move.
    if (isStart || parts.length === 0) parts.push([segment]);
    else parts[parts.length - 1].push(segment);
  }
  return parts;
}

/** Frames and lines contain no information, and the rest of the page needs them. */
const isLayout = (part: Segment[]) => part.length <= 5 && part.every(({ type }) => type !== bezierTo);

/** Splits a line or Bézier curve, given by its control points, in the middle. */
function halvesOf(points: Point[]): [Point[], Point[]] {
  // The middles of neighbouring points are halved again until one point is left, which is on the
  // curve and shared by both halves. For (0,0), (0,4), (4,4), (4,0) it is (2,3), and the first
  // half becomes (0,0), (0,2), (1,3), (2,3).
  if (points.length === 1) return [points, points];
  const middles = points.slice(1).map(({ x, y }, at) => ({ x: (x + points[at].x) / 2, y: (y + points[at].y) / 2 }));
  const [first, second] = halvesOf(middles);
  return [
    [points[0], ...first],
    [...second, points[points.length - 1]],
  ];
}

/**
 * A curve never leaves the box around its control points, so a box apart from the area settles the
 * matter. Otherwise the curve is halved until a piece is smaller than 1 and counts as crossing. A
 * level line of length 8 takes up to four rounds: 4, 2, 1, 0.5.
 */
function crosses(curve: Point[], area: Box): boolean {
  const box = boxAround(curve);
  // A level or upright line has a box without height or width. The 0.1 gives it both.
  if (!overlaps(area, inflate(box, 0.1))) return false;
  return Math.max(box[2] - box[0], box[3] - box[1]) < 1 || halvesOf(curve).some((half) => crosses(half, area));
}

/** Returns the lines and curves between the points of a closed part, each with its control points. */
function outlineOf(part: Segment[], toPage: Matrix): Point[][] {
  const points = part.map(({ point }) => apply(toPage, point));
  // Filling joins the last point to the first even if the path doesn't say so, so this line
  // belongs to the outline.
  const curves = [[points[points.length - 1], points[0]]];
  for (let at = 1; at < part.length; at++) {
    // A curve at 1 takes the points 0 to 3 and the loop goes on at 4. A line takes just the point
    // before and its own.
    const end = part[at].type === bezierTo ? at + 2 : at;
    curves.push(points.slice(at - 1, end + 1));
    at = end;
  }
  return curves;
}

/** Letters can be paths, too. If one is mostly under an area, it must not be readable beside it. */
function shareUnder(box: Box, area: Box): number {
  // Without the limit of 0, two negative sides of boxes that don't meet would multiply to a
  // positive size. `box` needs a size of its own, which the margin added by the caller ensures.
  const sizeOf = ([left, bottom, right, top]: Box) => Math.max(0, right - left) * Math.max(0, top - bottom);
  return sizeOf(intersect(box, area)) / sizeOf(box);
}

/**
 * Needs at least one part. `old` may be off the page already, but must not be destroyed yet, as
 * its look is copied from it.
 */
function rebuild(pdfium: Pdfium, old: number, parts: Segment[][]): number {
  const { raw } = pdfium;
  const [first] = parts[0];
  const path = raw.FPDFPageObj_CreateNewPath(first.point.x, first.point.y);
  parts.forEach((part, at) => {
    // Creating the path has already moved to the first point.
    if (at > 0) raw.FPDFPath_MoveTo(path, part[0].point.x, part[0].point.y);
    for (let index = 1; index < part.length; index++) {
      const { type, point } = part[index];
      if (type === bezierTo && part[index + 2]) {
        const [second, end] = [part[index + 1].point, part[index + 2].point];
        raw.FPDFPath_BezierTo(path, point.x, point.y, second.x, second.y, end.x, end.y);
        index += 2;
      } else {
        raw.FPDFPath_LineTo(path, point.x, point.y);
      }
      // After a curve, `index` is at its end point, which is where the closing mark is.
      if (part[index].isClosing) raw.FPDFPath_Close(path);
    }
  });
  copyLook(pdfium, old, path);
  return path;
}

function copyLook(pdfium: Pdfium, from: number, to: number) {
  const { raw } = pdfium;
  // Don't set the matrix instead: PDFium would regenerate the whole page on every call.
  raw.FPDFPageObj_Transform(to, ...matrixOf(pdfium, from));
  withMemory(pdfium, 24, (pointer) => {
    // The same memory is used for each question, so values have to be read before the next call
    // overwrites them.
    const read = (index: number) => raw.pdfium.getValue(pointer + index * 4, 'i32');
    raw.FPDFPath_GetDrawMode(from, pointer, pointer + 4);
    raw.FPDFPath_SetDrawMode(to, read(0), Boolean(read(1)));
    // Stays true while the colours are opaque. Transparency that PDFium still reports can't come
    // from them then, which is why a blend mode is assumed below.
    let isSolid = true;
    if (raw.FPDFPageObj_GetFillColor(from, pointer, pointer + 4, pointer + 8, pointer + 12)) {
      raw.FPDFPageObj_SetFillColor(to, read(0), read(1), read(2), read(3));
      isSolid = read(3) === 255;
    }
    if (raw.FPDFPageObj_GetStrokeColor(from, pointer, pointer + 4, pointer + 8, pointer + 12)) {
      raw.FPDFPageObj_SetStrokeColor(to, read(0), read(1), read(2), read(3));
      isSolid &&= read(3) === 255;
    }
    // PDFium doesn't return the blend mode. Highlighters use this one.
    if (isSolid && raw.FPDFPageObj_HasTransparency(from)) raw.FPDFPageObj_SetBlendMode(to, 'Multiply');
    if (raw.FPDFPageObj_GetStrokeWidth(from, pointer)) {
      raw.FPDFPageObj_SetStrokeWidth(to, raw.pdfium.getValue(pointer, 'float'));
    }
    raw.FPDFPageObj_GetDashPhase(from, pointer);
    const [phase] = readFloats(pdfium, pointer, 1);
    const dashes = raw.FPDFPageObj_GetDashCount(from);
    const lengths = readFilled(pdfium, dashes, (floats) => raw.FPDFPageObj_GetDashArray(from, floats, dashes));
    if (dashes > 0) withFloats(pdfium, lengths, (floats) => raw.FPDFPageObj_SetDashArray(to, floats, dashes, phase));
  });
  raw.FPDFPageObj_SetLineCap(to, raw.FPDFPageObj_GetLineCap(from));
  raw.FPDFPageObj_SetLineJoin(to, raw.FPDFPageObj_GetLineJoin(from));
}

/**
 * Applies `inner` first, then `outer`. The images of the origin and the two unit points give the
 * columns: moving by (3,4) and then doubling sends them to (6,8), (8,8) and (6,10), so the result
 * is [2, 0, 0, 2, 6, 8].
 */
export function multiplyMatrices(outer: Matrix, inner: Matrix): Matrix {
  const [origin, x, y] = [
    { x: 0, y: 0 },
    { x: 1, y: 0 },
    { x: 0, y: 1 },
  ].map((point) => apply(outer, apply(inner, point)));
  return [x.x - origin.x, x.y - origin.y, y.x - origin.x, y.y - origin.y, origin.x, origin.y];
}

/**
 * Paths can contain text, too: letters converted to outlines, signatures, maps. Returns the boxes of those that are
 * gone as a whole; what is left of others has to be restored. Doesn't look into form XObjects.
 */
export function removePathsUnder(pdfium: Pdfium, pagePtr: number, areas: Box[]): Box[] {
  const { raw } = pdfium;
  const gone: Box[] = [];
  // Goes backwards, because removing an object shifts those after it, which have been handled by
  // then.
  for (let index = raw.FPDFPage_CountObjects(pagePtr) - 1; index >= 0; index--) {
    const object = raw.FPDFPage_GetObject(pagePtr, index);
    if (raw.FPDFPageObj_GetType(object) !== PageObjectType.path) continue;
    const [left, bottom, right, top] = readFilled(pdfium, 4, (pointer) =>
      raw.FPDFPageObj_GetBounds(object, pointer, pointer + 4, pointer + 8, pointer + 12),
    );
    // A rough selection with some slack, which spares most work for paths far from the areas.
    const touched = areas.filter((area) => overlaps(area, inflate([left, bottom, right, top], 1)));
    if (touched.length === 0) continue;
    const matrix = matrixOf(pdfium, object);
    const [lineWidth = 0] = readFilled(pdfium, 1, (pointer) => raw.FPDFPageObj_GetStrokeWidth(object, pointer));
    // Lines are painted on both sides of the path, so half their width counts, scaled to the page:
    // width 4 at a scale of 0.5 gives 0.05 + 1 = 1.05.
    const margin = 0.05 + (lineWidth * Math.hypot(matrix[0], matrix[1])) / 2;
    const widened = touched.map((area) => inflate(area, margin));
    const parts = partsOf(segmentsOf(pdfium, object));
    const isHidden = (part: Segment[]) => {
      const box = inflate(applyToBox(matrix, boxAround(part.map(({ point }) => point))), margin);
      // Frames and lines go only if practically all of them is covered; for other shapes, more
      // than half counts as covered.
      const isCovered = widened.some((area) => shareUnder(box, area) > (isLayout(part) ? 0.99 : 0.5));
      // A shape that surrounds an area is the same everywhere under it.
      const isCrossed = () => widened.some((area) => outlineOf(part, matrix).some((curve) => crosses(curve, area)));
      // Layout goes only if covered, other shapes as soon as their outline meets an area, even if
      // most of them is outside.
      if (isLayout(part) ? !isCovered : !isCrossed()) return false;
      // Shapes that are crossed but mostly visible are removed without being reported.
      if (isCovered) gone.push(box);
      return true;
    };
    const kept = parts.filter((part) => !isHidden(part));
    if (kept.length === parts.length) continue;
    // Removing only detaches the object, so it must be destroyed here, after `rebuild` has read
    // its look. Using the same `index` keeps what is above and below in order.
    raw.FPDFPage_RemoveObject(pagePtr, object);
    if (kept.length > 0) raw.FPDFPage_InsertObjectAtIndex(pagePtr, rebuild(pdfium, object, kept), index);
    raw.FPDFPageObj_Destroy(object);
  }
  return gone;
}
