import type { Box } from '../../../../view/pageSpace';

/**
 * Returns the part of a redacted area in which text is removed. Marked lines often reach into those above and below,
 * which would lose single letters.
 */
export function textPartOf([left, bottom, right, top]: Box): Box {
  const margin = Math.min(2, (top - bottom) / 10);
  return [left, bottom + margin, right, top - margin];
}
