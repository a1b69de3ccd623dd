import { type Box, boxAround, contains, inflate, type Point } from '../view/pageSpace';
import { boxOf, endsOf, quadsOf, strokesOf, verticesOf } from './geometry';
import { markKinds } from './markKinds';
import { styleOf } from './markStyle';
import type { XfdfElement } from './XfdfElement';

export function distanceToSegment({ x, y }: Point, from: Point, to: Point): number {
  const [dx, dy] = [to.x - from.x, to.y - from.y];
  const length = dx * dx + dy * dy;
  const share = length === 0 ? 0 : Math.min(1, Math.max(0, ((x - from.x) * dx + (y - from.y) * dy) / length));
  return Math.hypot(x - from.x - dx * share, y - from.y - dy * share);
}

function distanceToLine(point: Point, points: Point[], isClosed = false): number {
  const corners = isClosed ? [...points, points[0]] : points;
  if (corners.length === 1) return Math.hypot(point.x - corners[0].x, point.y - corners[0].y);
  let least = Infinity;
  for (let index = 1; index < corners.length; index++) {
    least = Math.min(least, distanceToSegment(point, corners[index - 1], corners[index]));
  }
  return least;
}

const cornersOf = ([left, bottom, right, top]: Box): Point[] => [
  { x: left, y: bottom },
  { x: right, y: bottom },
  { x: right, y: top },
  { x: left, y: top },
];

function ellipseOf([left, bottom, right, top]: Box): Point[] {
  return Array.from({ length: 32 }, (_, index) => {
    const angle = (index / 32) * Math.PI * 2;
    return {
      x: (left + right) / 2 + ((right - left) / 2) * Math.cos(angle),
      y: (bottom + top) / 2 + ((top - bottom) / 2) * Math.sin(angle),
    };
  });
}

/** How far the drawn parts of the mark are from the point; 0 on them. */
export function distanceToMark(element: XfdfElement, point: Point): number {
  const width = element.name === 'freetext' ? 0 : styleOf(element).width / 2;
  const box = boxOf(element);
  const lines = (): number => {
    switch (markKinds[element.name]?.shape) {
      case 'quads':
        return quadsOf(element).some((quad) => contains(boxAround(quad), point)) ? 0 : Infinity;
      case 'strokes':
        return Math.min(Infinity, ...strokesOf(element).map((stroke) => distanceToLine(point, stroke)));
      case 'ends':
        return distanceToLine(point, endsOf(element));
      case 'points':
        return distanceToLine(point, verticesOf(element), element.name === 'polygon');
      case 'box':
        if (element.name === 'square') return distanceToLine(point, cornersOf(box), true);
        if (['circle', 'zurava'].includes(element.name)) return distanceToLine(point, ellipseOf(box), true);
        return contains(box, point) ? 0 : Infinity;
      default:
        return contains(box, point) ? 0 : Infinity;
    }
  };
  return Math.max(0, lines() - width);
}

/**
 * The mark that a finger means: the one whose lines are nearest, and where there is none, the smallest that has the point
 * inside its frame.
 */
export function markAt<T extends { element: XfdfElement }>(marks: T[], point: Point, tolerance: number): T | undefined {
  let best: { mark: T; rank: number } | undefined;
  for (const mark of marks) {
    const box = boxOf(mark.element);
    if (!contains(inflate(box, tolerance), point)) continue;
    const distance = distanceToMark(mark.element, point);
    const area = (box[2] - box[0]) * (box[3] - box[1]);
    const rank = distance <= tolerance ? distance : contains(box, point) ? tolerance + 1 + area : Infinity;
    // Of two that fit equally well, the upper one, which comes later.
    if (rank < Infinity && (!best || rank <= best.rank)) best = { mark, rank };
  }
  return best?.mark;
}
