import type { Point } from '../../view/pageSpace';
import { hasTooManyBulges, lengthAround, radiusOfBulges, stepOfBulges } from '../annotationLimits';
import { styleOf } from '../annotationStyle';
import type { XfdfElement } from '../XfdfElement';
import { coordinates, interpolate } from './linePaths';

/** Edges like a cloud's, as reviewers draw them around what they talk of. */

export const cloudiness = ({ attributes: { style, intensity } }: XfdfElement) =>
  style === 'cloudy' ? Number(intensity) || 1 : undefined;

/** How far the edge bulges out, its line included. */
export function cloudReach(element: XfdfElement): number {
  const intensity = cloudiness(element);
  return intensity ? radiusOfBulges(intensity) + styleOf(element).width : 0;
}

/** The engine's bulges don't grow, and it would draw them for ever: in files such a cloud is a plain line. */
export const cloudinessToPdf = (element: XfdfElement, corners: Point[]) => {
  const intensity = cloudiness(element);
  return intensity && hasTooManyBulges(corners, intensity) ? undefined : intensity;
};

/** Half circles along the edge, bulging outwards whichever way round the corners go. */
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
