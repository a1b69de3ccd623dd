/*
 * Turns points into SVG path strings and back, and measures how far a point is from a line. Paths
 * of straight lines have a fixed form that can be split into numbers again, which is how drawn
 * shapes become the ink strokes of a PDF file. Those strokes therefore have the same rounded
 * coordinates as the drawing.
 */
import { PdfAnnotationSubtype as Subtype } from '@embedpdf/models';
import { toEngine } from '../../engine/engineSpace';
import type { PageInfo } from '../../engine/protocol';
import type { Box, Point } from '../../view/pageSpace';
import type { XfdfElement } from '../XfdfElement';
import type { Shape } from './AnnotationKind';
import { penToPdf } from './pen';

/** Helpers for all kinds that are drawn as lines. */

const round = (value: number) => Math.round(value * 100) / 100;
/**
 * The single space between the numbers matters, because `pointsOf` splits at it.
 */
export const coordinates = ({ x, y }: Point) => `${round(x)} ${round(y)}`;

export const interpolate = (from: Point, to: Point, share: number): Point => ({
  x: from.x + (to.x - from.x) * share,
  y: from.y + (to.y - from.y) * share,
});

/**
 * The points (0, 0) and (10, 5) give `M0 0L10 5`, with a `Z` at the end if closed.
 */
export const linePath = (points: Point[], isClosed = false) =>
  points.length === 0 ? '' : `M${points.map(coordinates).join('L')}${isClosed ? 'Z' : ''}`;

export function ellipsePath([left, bottom, right, top]: Box): string {
  const [rx, ry] = [round((right - left) / 2), round((top - bottom) / 2)];
  const middle = (bottom + top) / 2;
  const [start, end] = [coordinates({ x: left, y: middle }), coordinates({ x: right, y: middle })];
  // Two half arcs are needed, because SVG omits an arc that ends where it starts.
  return `M${start}A${rx} ${ry} 0 1 0 ${end}A${rx} ${ry} 0 1 0 ${start}Z`;
}

/** Only for paths that consist of straight lines. */
export const pointsOf = (shapes: Shape[]): Point[][] =>
  shapes
    .flatMap(({ path }) => path.split('M').slice(1))
    .map((part) => part.replace('Z', '').split('L'))
    .map((points) => points.map((point) => point.split(' ').map(Number)).map(([x, y]) => ({ x, y })));

/** Returns an ink annotation, for shapes that no other PDF subtype fits. */
export const strokesToPdf = (element: XfdfElement, shapes: Shape[], page: PageInfo) => ({
  type: Subtype.INK,
  ...penToPdf(element),
  color: undefined,
  strokeWidth: shapes[0]?.width,
  inkList: pointsOf(shapes).map((stroke) => ({ points: stroke.map(toEngine(page)) })),
});

export function distanceToSegment({ x, y }: Point, from: Point, to: Point): number {
  const [dx, dy] = [to.x - from.x, to.y - from.y];
  const length = dx * dx + dy * dy;
  // `length` is the squared length. Limiting the share to 0 to 1 keeps the nearest point on the
  // segment: from (0, 0) to (10, 0), the point (13, 4) has a share of 1.3, which becomes 1, and
  // the distance is 5. A segment without length would divide by zero, so it counts as its start
  // point.
  const share = length === 0 ? 0 : Math.min(1, Math.max(0, ((x - from.x) * dx + (y - from.y) * dy) / length));
  return Math.hypot(x - from.x - dx * share, y - from.y - dy * share);
}

export function distanceToLine(point: Point, points: Point[], isClosed = false): number {
  const corners = isClosed ? [...points, points[0]] : points;
  if (corners.length === 1) return Math.hypot(point.x - corners[0].x, point.y - corners[0].y);
  // Stays infinite for an open line without points, so that it is never hit.
  let least = Infinity;
  for (let index = 1; index < corners.length; index++) {
    least = Math.min(least, distanceToSegment(point, corners[index - 1], corners[index]));
  }
  return least;
}
