import type { Point } from '../../view/pageSpace';
import { styleOf } from '../markStyle';
import type { XfdfElement } from '../XfdfElement';
import { at, between } from './drawnLines';

/** Edges like a cloud's, as reviewers draw them around what they talk of. */

export const cloudiness = ({ attributes: { style, intensity } }: XfdfElement) =>
  style === 'cloudy' ? Number(intensity) || 1 : undefined;

const radiusOf = (intensity: number) => 3 + 2.5 * intensity;

/** How far the edge bulges out, its line included. */
export function cloudReach(element: XfdfElement): number {
  const intensity = cloudiness(element);
  return intensity ? radiusOf(intensity) + styleOf(element).width : 0;
}

/** Half circles along the edge, bulging outwards whichever way round the corners go. */
export function cloudPath(corners: Point[], intensity: number): string {
  const area = corners.reduce((sum, { x, y }, index) => {
    const next = corners[(index + 1) % corners.length];
    return sum + x * next.y - next.x * y;
  }, 0);
  const radius = radiusOf(intensity);
  let path = '';
  corners.forEach((corner, index) => {
    const next = corners[(index + 1) % corners.length];
    const length = Math.hypot(next.x - corner.x, next.y - corner.y);
    const bumps = Math.max(1, Math.round(length / (radius * 1.7)));
    const own = Math.round(Math.max(length / bumps / 1.8, 0.1) * 100) / 100;
    if (index === 0) path += `M${at(corner)}`;
    for (let bump = 1; bump <= bumps; bump++) {
      path += `A${own} ${own} 0 0 ${area > 0 ? 1 : 0} ${at(between(corner, next, bump / bumps))}`;
    }
  });
  return `${path}Z`;
}
