import type { PageFacts } from '../engine/protocol';

/** What the page and its engine take for a mark that anybody could have meant. */

export const mostLetters = 100_000;

/** A mark may lie beside its page, but not out of all proportion. */
export const farthestOn = ({ left, bottom, width, height }: PageFacts) =>
  Math.max(Math.abs(left), Math.abs(bottom)) + 2 * (width + height);
