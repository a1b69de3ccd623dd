/*
 * Draws icons from path outlines, which are taken once, at module load, from the first matching
 * path of each drawing.
 */
import { type IconName, icons } from './icons';

const outlines = Object.fromEntries(
  Object.entries(icons).map(([name, drawing]) => [name, /<path d="([^"]+)"/.exec(drawing)?.[1]]),
);

export function Icon({ name, size = 24 }: { name: IconName; size?: number }) {
  return (
    <svg class="icon" width={size} height={size} viewBox="0 0 256 256" aria-hidden="true">
      <path d={outlines[name]} />
    </svg>
  );
}
