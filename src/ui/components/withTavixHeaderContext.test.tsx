/*
 * Checks the limits of snapping: under a title of 60, an offset of 20 already hides it.
 */
import { snapOffset } from './withTavixHeaderContext';

test.each([
  [0, 60, undefined],
  [15, 60, 0],
  [20, 60, 60],
  [59, 60, 60],
  [60, 60, undefined],
  [15, 0, undefined],
])('snaps a drag that ends at %i under a title of height %i to %s', (offset, height, rest) => {
  expect(snapOffset(offset, height)).toBe(rest);
});
