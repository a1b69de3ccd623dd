import { type PdfInkAnnoObject, PdfAnnotationSubtype as Subtype } from '@embedpdf/models';
import { DocumentAnnotationTypeEnum as Label } from '@/xfdf/xfdfVocabulary';
import { fromEngine, toEngine } from '../../engine/engineSpace';
import type { Point } from '../../view/pageSpace';
import { strokesOf, withStrokes } from '../geometry';
import type { AnnotationKind } from './AnnotationKind';
import { coordinates, distanceToLine, interpolate, linePath } from './linePaths';
import { penFromPdf, penOf, penToPdf } from './pen';

/** Smooths a freehand line with quadratic Bézier curves from midpoint to midpoint. */
function bendsOf(points: Point[]) {
  let from = points[0];
  return points.slice(1, -1).map((around, index) => {
    const isLast = index === points.length - 3;
    const bend = { from, around, to: isLast ? points[index + 2] : interpolate(around, points[index + 2], 0.5) };
    from = bend.to;
    return bend;
  });
}

function smoothLine(points: Point[]): string {
  if (points.length < 3) return linePath(points.length === 1 ? [points[0], points[0]] : points);
  return `M${coordinates(points[0])}${bendsOf(points)
    .map(({ around, to }) => `Q${coordinates(around)} ${coordinates(to)}`)
    .join('')}`;
}

/**
 * Returns points along the smooth line, because other programs connect the points of an ink annotation by straight
 * lines.
 */
function smoothPoints(points: Point[]): Point[] {
  if (points.length < 3) return points;
  const bends = bendsOf(points).flatMap(({ from, around, to }) => {
    const length = Math.hypot(around.x - from.x, around.y - from.y) + Math.hypot(to.x - around.x, to.y - around.y);
    const steps = Math.min(12, Math.ceil(length / 3));
    return Array.from({ length: steps }, (_, step) => {
      const share = (step + 1) / steps;
      return interpolate(interpolate(from, around, share), interpolate(around, to, share), share);
    });
  });
  return [points[0], ...bends];
}

/** Distance in points. The points of a freehand line are always closer together. */
const farApart = 6;

/** Other programs connect points by straight lines. A repeated point keeps its corner when the line is smoothed. */
const withCorners = (points: Point[]) =>
  points.flatMap((point, index) => {
    const isFar = (other: Point | undefined) => other && Math.hypot(point.x - other.x, point.y - other.y) > farApart;
    const isInside = index > 0 && index < points.length - 1;
    return isInside && (isFar(points[index - 1]) || isFar(points[index + 1])) ? [point, point] : [point];
  });

export const ink: AnnotationKind = {
  label: Label.FREE_HAND,
  subtype: Subtype.INK,
  styleControls: ['color', 'width', 'opacity'],
  handles: 'all',
  shapes(element) {
    const pen = penOf(element);
    return strokesOf(element).map((stroke) => ({ ...pen, path: smoothLine(stroke) }));
  },
  distance: (element, point) =>
    Math.min(Number.POSITIVE_INFINITY, ...strokesOf(element).map((stroke) => distanceToLine(point, stroke))),
  toPdf: (element, page) => ({
    type: Subtype.INK,
    ...penToPdf(element),
    color: undefined,
    inkList: strokesOf(element).map((stroke) => ({ points: smoothPoints(stroke).map(toEngine(page)) })),
  }),
  fromPdf(element, annotation: PdfInkAnnoObject, page) {
    const strokes = annotation.inkList.map(({ points }) => withCorners(points.map(fromEngine(page))));
    return penFromPdf(withStrokes(element, strokes), annotation);
  },
};
