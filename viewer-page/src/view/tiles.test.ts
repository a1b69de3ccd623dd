/*
 * Checks on a 1000 by 4000 pixel page that planned tiles snap to the 256-pixel grid, reuse earlier
 * tiles and respect size limits.
 */
import { planTiles } from './tiles';

const total = { width: 1000, height: 4000 };
const limits = { largest: { width: Infinity, height: Infinity }, maxPixels: 4_000_000, version: 0 };
const boxesOf = (pieces: ReturnType<typeof planTiles>) =>
  pieces.map(({ x, y, width, height }) => [x, y, width, height]);

it('requests only the newly visible tiles when scrolling', () => {
  const first = planTiles({ left: 0, top: 0, right: 1, bottom: 0.25 }, total, [], limits);
  expect(boxesOf(first)).toEqual([[0, 0, 1000, 1024]]);
  // Rows 400 to 1400 widen to 256 to 1536; the first tile covers up to 1024, leaving 512 new rows.
  const next = planTiles({ left: 0, top: 0.1, right: 1, bottom: 0.35 }, total, first, limits);
  expect(boxesOf(next)).toEqual([
    [0, 0, 1000, 1024],
    [0, 1024, 1000, 512],
  ]);
});

it('splits areas that are too large for a canvas or the engine into several tiles', () => {
  const seen = { left: 0, top: 0, right: 1, bottom: 0.25 };
  // 600,000 pixels over 1000 columns allow 600 rows, rounded down to 512.
  expect(boxesOf(planTiles(seen, total, [], { ...limits, maxPixels: 600_000 }))).toEqual([
    [0, 0, 1000, 512],
    [0, 512, 1000, 512],
  ]);
  const narrow = { ...limits, largest: { width: 600, height: 2000 } };
  expect(boxesOf(planTiles(seen, total, [], narrow))).toEqual([
    [0, 0, 512, 1024],
    [512, 0, 488, 1024],
  ]);
});
