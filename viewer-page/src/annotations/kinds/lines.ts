/*
 * Describes lines, polylines and polygons: their drawing, hit tests, PDF frames and conversion to
 * and from PDF files. A line keeps its two ends as attributes, while the other two kinds share a
 * list of vertices in a child element. Lines and polylines are drawn by the same helper, which
 * adds a separate shape for each line ending. Polygons are closed instead and can have a cloudy
 * border. Points pass through the engine's coordinate conversion in both directions, and the pen
 * helpers translate the remaining style.
 */
import {
  PdfAnnotationLineEnding as LineEnding,
  type PdfLineAnnoObject,
  type PdfPolygonAnnoObject,
  type PdfPolylineAnnoObject,
  PdfAnnotationSubtype as Subtype,
} from '@embedpdf/models';
import { DocumentAnnotationTypeEnum as Label } from '@/xfdf/xfdfVocabulary';
import { fromEngine, toEngine } from '../../engine/engineSpace';
import type { PageInfo } from '../../engine/protocol';
import { ownValue } from '../../ownValue';
import { type Box, boxAround, inflate, type Point } from '../../view/pageSpace';
import { fillOf, styleOf } from '../annotationStyle';
import { boxOf, endsOf, verticesOf, writePoints } from '../geometry';
import { makeElement, withAttributes, withChild, type XfdfElement } from '../XfdfElement';
import type { AnnotationKind, Shape } from './AnnotationKind';
import { cloudiness, cloudinessToPdf, cloudPath, cloudReach } from './clouds';
import { distanceToLine, ellipsePath, linePath } from './linePaths';
import { filledPenFromPdf, penOf, penToPdf } from './pen';

/**
 * An empty path means that there is no ending. `isFilled` tells whether the interior colour
 * applies to it.
 */
interface LineEnd {
  path: string;
  isFilled: boolean;
}

/** Returns the ending of a line that runs from `from` to `tip`, as large as PDFium draws it in saved files. */
function lineEnd(kind: string | undefined, tip: Point, from: Point, width: number): LineEnd {
  // If both points coincide, the fallback of 1 prevents a division by zero. The direction is then
  // zero, and endings made of offsets collapse into the tip.
  const length = Math.hypot(tip.x - from.x, tip.y - from.y) || 1;
  // A vector along the line that is as long as the line is wide, so that every ending scales with
  // the width.
  const along = { x: ((tip.x - from.x) / length) * width, y: ((tip.y - from.y) / length) * width };
  /** The parameters are multiples of the line width. */
  const toPoint = ([back, across]: [number, number]): Point => ({
    x: tip.x - along.x * back - along.y * across,
    y: tip.y - along.y * back + along.x * across,
  });
  const open = (...offsets: [number, number][]) => ({ path: linePath(offsets.map(toPoint)), isFilled: false });
  const closed = (...offsets: [number, number][]) => ({ path: linePath(offsets.map(toPoint), true), isFilled: true });
  const round = 2.5 * width;
  switch (kind?.toLowerCase()) {
    case 'openarrow':
      // The first number goes back from the tip, the second across the line. For a line of width 2
      // from (0, 0) to (10, 0), the arrow runs from (-5.6, 9) to the tip (10, 0) and on to (-5.6,
      // -9).
      return open([7.8, 4.5], [0, 0], [7.8, -4.5]);
    case 'closedarrow':
      return closed([7.8, 4.5], [0, 0], [7.8, -4.5]);
    case 'ropenarrow':
      // Negative offsets lie beyond the tip, so reversed arrows open away from the line and need a
      // larger frame.
      return open([-7.8, 4.5], [0, 0], [-7.8, -4.5]);
    case 'rclosedarrow':
      return closed([-7.8, 4.5], [0, 0], [-7.8, -4.5]);
    case 'butt':
      return open([0, 3], [0, -3]);
    case 'slash':
      return open([4.5, -7.8], [-4.5, 7.8]);
    case 'diamond':
      return closed([3, 0], [0, 3], [-3, 0], [0, -3]);
    case 'square':
      return closed([3, 3], [-3, 3], [-3, -3], [3, -3]);
    case 'circle':
      // A circle doesn't depend on the direction of the line. Its radius is 2.5 line widths, for
      // example 5 for a width of 2.
      return { path: ellipsePath([tip.x - round, tip.y - round, tip.x + round, tip.y + round]), isFilled: true };
    default:
      // Reached for a missing name, for `None` and for names that have no drawing here. The caller
      // drops endings with an empty path.
      return { path: '', isFilled: false };
  }
}

/** PDF viewers clip an annotation to its `Rect`, so that must contain all lines. */
function frameAround(element: XfdfElement, [left, bottom, right, top]: Box): Box {
  const frame = boxOf(element);
  // Takes the outer edge on each side, so the result is never smaller than the annotation's own
  // frame.
  return [Math.min(left, frame[0]), Math.min(bottom, frame[1]), Math.max(right, frame[2]), Math.max(top, frame[3])];
}

/** Includes the line endings, which grow with the line width. */
function frameOfLine(element: XfdfElement, points: Point[]): Box {
  const { head, tail } = element.attributes;
  const kinds = [head, tail].filter((kind) => kind && kind !== 'None');
  // The reach is a multiple of the line width. Reversed arrows and slashes have corners about 9
  // widths from the tip, hence 10. With a width of 2, the frame grows by 20 for a slash, by 12 for
  // a diamond and by 2 without endings.
  const reach = kinds.length === 0 ? 1 : kinds.some((kind) => /^(R|Slash)/.test(kind ?? '')) ? 10 : 6;
  return frameAround(element, inflate(boxAround(points), reach * styleOf(element).width));
}

function openLineShapes(element: XfdfElement, points: Point[]): Shape[] {
  // An ending takes its direction from the neighbouring point, so at least two points are needed.
  if (points.length < 2) return [];
  const pen = penOf(element);
  const { head, tail } = element.attributes;
  // Both endings point outwards: the head from the second point to the first, the tail from the
  // last but one to the last.
  const ends = [
    lineEnd(head, points[0], points[1], pen.width),
    lineEnd(tail, points[points.length - 1], points[points.length - 2], pen.width),
  ].filter(({ path }) => path);
  const fill = fillOf(element);
  // The line itself gets no fill, even if an interior colour is set. Endings drop the dashes,
  // which would break up their short outlines.
  return [
    { ...pen, path: linePath(points) },
    ...ends.map(({ path, isFilled }) => ({ ...pen, dashes: undefined, path, fill: isFilled ? fill : undefined })),
  ];
}

function endingNamed(name = 'None'): LineEnding {
  // A numeric enum also maps its numbers back to names, so a text such as "1" can yield a string.
  // The type check turns that, like an unknown name, into `None`.
  const ending = ownValue<string | LineEnding>(LineEnding, name);
  return typeof ending === 'number' ? ending : LineEnding.None;
}

const endingsOf = ({ attributes: { head, tail } }: XfdfElement) => ({
  start: endingNamed(head),
  end: endingNamed(tail),
});

function withVertices(element: XfdfElement, annotation: PdfPolygonAnnoObject | PdfPolylineAnnoObject, page: PageInfo) {
  // The vertices are stored as the text of a child element, in page coordinates, before the pen
  // adds its attributes.
  const vertices = makeElement('vertices', {}, writePoints(annotation.vertices.map(fromEngine(page))));
  return filledPenFromPdf(withChild(element, 'vertices', vertices), annotation);
}

export const lines = {
  line: {
    label: Label.LINE,
    subtype: Subtype.LINE,
    styleControls: ['color', 'width', 'opacity'],
    shapes: (element) => openLineShapes(element, endsOf(element)),
    distance: (element, point) => distanceToLine(point, endsOf(element)),
    pdfFrame: (element) => frameOfLine(element, endsOf(element)),
    toPdf(element, page) {
      const [start, end] = endsOf(element).map(toEngine(page));
      const pen = penToPdf(element);
      return { type: Subtype.LINE, ...pen, linePoints: { start, end }, lineEndings: endingsOf(element) };
    },
    fromPdf(element, annotation: PdfLineAnnoObject, page) {
      const { start, end } = annotation.linePoints;
      // Each end has its own attribute, so a list with a single point is written for it.
      const write = (point: typeof start) => writePoints([fromEngine(page)(point)]);
      return filledPenFromPdf(withAttributes(element, { start: write(start), end: write(end) }), annotation);
    },
  },
  polyline: {
    label: Label.POLYLINE,
    subtype: Subtype.POLYLINE,
    styleControls: ['color', 'width', 'opacity'],
    handles: 'all',
    shapes: (element) => openLineShapes(element, verticesOf(element)),
    distance: (element, point) => distanceToLine(point, verticesOf(element)),
    pdfFrame: (element) => frameOfLine(element, verticesOf(element)),
    toPdf: (element, page) => ({
      type: Subtype.POLYLINE,
      ...penToPdf(element),
      vertices: verticesOf(element).map(toEngine(page)),
      lineEndings: endingsOf(element),
    }),
    fromPdf: withVertices,
  },
  polygon: {
    label: Label.POLYGON,
    subtype: Subtype.POLYGON,
    styleControls: ['color', 'width', 'opacity'],
    handles: 'all',
    shapes(element) {
      const corners = verticesOf(element);
      const intensity = cloudiness(element);
      // With fewer than three corners there is no area, and `cloudPath` needs its sign to know
      // which side is outside.
      const path = intensity && corners.length > 2 ? cloudPath(corners, intensity) : linePath(corners, true);
      return [{ ...penOf(element), fill: fillOf(element), path }];
    },
    distance: (element, point) => distanceToLine(point, verticesOf(element), true),
    // The bulges extend outwards from the vertices, so their reach is added before the frames are
    // merged.
    pdfFrame: (element) => frameAround(element, inflate(boxAround(verticesOf(element)), cloudReach(element))),
    toPdf: (element, page) => ({
      type: Subtype.POLYGON,
      ...penToPdf(element),
      vertices: verticesOf(element).map(toEngine(page)),
      cloudyBorderIntensity: cloudinessToPdf(element, verticesOf(element)),
    }),
    fromPdf: withVertices,
  },
} satisfies Record<string, AnnotationKind>;
