import type { PageInfo } from '../engine/protocol';

/** Limits that no useful annotation exceeds. Larger ones would block the viewer or PDFium. */

export const maxCharacters = 100_000;
/** Far more than fit on a page. */
export const maxLines = 5_000;

/** Returns the same text if it isn't too long. */
export const truncateText = (text: string) =>
  text.length < maxLines
    ? text
    : text
        .slice(0, maxCharacters)
        // The line breaks are captured, so they are every second item.
        .split(/(\r\n?|\n)/, 2 * maxLines - 1)
        .join('');

/** In points. PDF files have no larger pages. */
export const maxPageSize = 14_400;

/** Per annotation. Each dash is rendered as a separate line. */
export const maxDashes = 50_000;

export const countDashes = (length: number, dashes: number[]) =>
  dashes.length === 0 ? 0 : (length * dashes.length) / dashes.reduce((sum, dash) => sum + dash, 0);

/** An annotation may lie beside its page, but not arbitrarily far away. */
export const farthestOn = ({ left, bottom, width, height }: PageInfo) =>
  Math.max(Math.abs(left), Math.abs(bottom)) + 2 * (width + height);

export const radiusOfBulges = (intensity: number) => 3 + 2.5 * intensity;

/** Distance between the bulges of a cloudy border, in multiples of their radius. */
const bulgeStep = 1.7;
const maxBulges = 2000;

export const lengthAround = (corners: { x: number; y: number }[]) =>
  corners.reduce((sum, { x, y }, index) => {
    const next = corners[(index + 1) % corners.length];
    return sum + Math.hypot(next.x - x, next.y - y);
  }, 0);

/** Distance between the bulges. It grows with the annotation, which limits their number. */
export const stepOfBulges = (around: number, intensity: number) =>
  Math.max(radiusOfBulges(intensity) * bulgeStep, around / maxBulges);

export const hasTooManyBulges = (corners: { x: number; y: number }[], intensity: number) =>
  corners.length > maxBulges || lengthAround(corners) > radiusOfBulges(intensity) * bulgeStep * maxBulges;
