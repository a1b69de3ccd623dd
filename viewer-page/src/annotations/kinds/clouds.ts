import type { Point } from '../../view/pageSpace';
import { hasTooManyBulges, lengthAround, radiusOfBulges, stepOfBulges } from '../annotationLimits';
import { styleOf } from '../annotationStyle';
import type { XfdfElement } from '../XfdfElement';
import { coordinates, interpolate } from './linePaths';

/** Cloudy borders, which reviewers use to point out a part of the page. */

export const cloudiness = ({ attributes: { style, intensity } }: XfdfElement) =>
  style === 'cloudy' ? Number(intensity) || 1 : undefined;

/** How far the bulges extend beyond the path, including the line width. */
export function cloudReach(element: XfdfElement): number {
  const intensity = cloudiness(element);
  return intensity ? radiusOfBulges(intensity) + styleOf(element).width : 0;
}

/**
 * Returns undefined for a very large cloud, which gets a plain border in PDF files. PDFium would draw too many bulges.
 */
export const cloudinessToPdf = (element: XfdfElement, corners: Point[]) => {
  const intensity = cloudiness(element);
  return intensity && hasTooManyBulges(corners, intensity) ? undefined : intensity;
};

/** Draws half circles along the path. They bulge outwards, whatever the order of the corners. */
export function cloudPath(corners: Point[], intensity: number): string {
  const edges = corners.map((from, index) => {
    const to = corners[(index + 1) % corners.length];
    return { from, to, length: Math.hypot(to.x - from.x, to.y - from.y) };
  });
  const area = edges.reduce((sum, { from, to }) => sum + from.x * to.y - to.x * from.y, 0);
  const step = stepOfBulges(lengthAround(corners), intensity);
  let path = '';
  for (const { from, to, length } of edges) {
    const bumps = Math.max(1, Math.round(length / step));
    const own = Math.round(Math.max(length / bumps / 1.8, 0.1) * 100) / 100;
    path ||= `M${coordinates(from)}`;
    for (let bump = 1; bump <= bumps; bump++) {
      path += `A${own} ${own} 0 0 ${area > 0 ? 1 : 0} ${coordinates(interpolate(from, to, bump / bumps))}`;
    }
  }
  return `${path}Z`;
}
