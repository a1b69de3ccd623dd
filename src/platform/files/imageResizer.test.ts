/*
 * Checks the fitting scale for landscape and upright pictures, including one that already fits and
 * must keep its size.
 */
import { fittingScale } from './imageResizer.types';

it.each([
  ['a photo', 4000, 3000, 1440, 1080],
  ['a panorama', 8000, 2000, 1920, 480],
  ['an upright photo', 3000, 4000, 1080, 1440],
  ['a long screenshot', 1440, 20_000, 1080, 15_000],
  ['a small image', 800, 900, 800, 900],
])('scales %s of %i × %i pixels to %i × %i', (_what, width, height, ...expected) => {
  // The long screenshot gets 1080 / 1440 = 0.75 from its width alone, so its height of 15,000 may
  // exceed maxHeight.
  const scale = fittingScale({ width, height }, { maxWidth: 1920, maxHeight: 1080, maxUprightWidth: 1080 });
  expect([width * scale, height * scale]).toEqual(expected);
});
