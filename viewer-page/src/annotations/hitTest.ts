import { contains, inflate, type Point } from '../view/pageSpace';
import { kindOf } from './annotationKinds';
import { styleOf } from './annotationStyle';
import { boxOf } from './geometry';
import type { XfdfElement } from './XfdfElement';

/** Returns 0 if the point is on a drawn part of the annotation. */
export function distanceToAnnotation(element: XfdfElement, point: Point): number {
  const distance = kindOf(element)?.distance?.(element, point);
  if (distance === undefined) return contains(boxOf(element), point) ? 0 : Number.POSITIVE_INFINITY;
  return Math.max(0, distance - styleOf(element).width / 2);
}

/**
 * Returns the annotation that the user most likely means: the one with the nearest line, or else the smallest one whose
 * frame contains the point.
 */
export function annotationAt<T extends { element: XfdfElement }>(
  annotations: T[],
  point: Point,
  tolerance: number,
): T | undefined {
  let best: { annotation: T; rank: number } | undefined;
  for (const annotation of annotations) {
    const box = boxOf(annotation.element);
    if (!contains(inflate(box, tolerance), point)) continue;
    const distance = distanceToAnnotation(annotation.element, point);
    const area = (box[2] - box[0]) * (box[3] - box[1]);
    const rank = distance <= tolerance ? distance : contains(box, point) ? tolerance + 1 + area : Infinity;
    // Of two equally good matches, the upper one wins. It comes later in the list.
    if (rank < Infinity && (!best || rank <= best.rank)) best = { annotation, rank };
  }
  return best?.annotation;
}
