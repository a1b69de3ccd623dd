import type { PageInfo } from '../engine/protocol';

/** What the page and its engine take for a mark that anybody could have meant. */

export const maxCharacters = 100_000;
/** Far more than pages have room for. */
export const maxLines = 5_000;

/** Returns the same text if it isn't too long. */
export const truncateText = (text: string) =>
  text.length < maxLines
    ? text
    : text
        .slice(0, maxCharacters)
        // Every second piece is a line's end.
        .split(/(\r\n?|\n)/, 2 * maxLines - 1)
        .join('');

/** In points: PDF files have no larger pages. */
export const maxPageSize = 14_400;

/** On one annotation: each is drawn as a line of its own. */
export const maxDashes = 50_000;

export const countDashes = (length: number, dashes: number[]) =>
  dashes.length === 0 ? 0 : (length * dashes.length) / dashes.reduce((sum, dash) => sum + dash, 0);

/** A mark may lie beside its page, but not out of all proportion. */
export const farthestOn = ({ left, bottom, width, height }: PageInfo) =>
  Math.max(Math.abs(left), Math.abs(bottom)) + 2 * (width + height);

export const radiusOfBulges = (intensity: number) => 3 + 2.5 * intensity;

/** From one bulge of a cloud to the next, in radii. */
const bulgeStep = 1.7;
const maxBulges = 2000;

export const lengthAround = (corners: { x: number; y: number }[]) =>
  corners.reduce((sum, { x, y }, index) => {
    const next = corners[(index + 1) % corners.length];
    return sum + Math.hypot(next.x - x, next.y - y);
  }, 0);

/** How far apart the bulges are: around something very large they grow. */
export const stepOfBulges = (around: number, intensity: number) =>
  Math.max(radiusOfBulges(intensity) * bulgeStep, around / maxBulges);

export const hasTooManyBulges = (corners: { x: number; y: number }[], intensity: number) =>
  corners.length > maxBulges || lengthAround(corners) > radiusOfBulges(intensity) * bulgeStep * maxBulges;
