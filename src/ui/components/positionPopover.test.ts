/*
 * Checks which side a popover takes and how it stays inside the window.
 */
import { positionPopover } from './positionPopover';

const window = { width: 400, height: 800 };
const size = { width: 200, height: 300 };
const anchor = (x: number, y: number) => ({ x, y, width: 40, height: 40 });

// In the second case, the centred left would be 370 - 100 = 270, but the window allows at most 400
// - 16 - 200 = 184.
test.each([
  ['below, centered', anchor(180, 100), 'below', { left: 100, top: 148, isBelow: true }],
  ['inside the window', anchor(350, 100), 'below', { left: 184, top: 148, isBelow: true }],
  ['above its anchor at the bottom edge', anchor(180, 700), 'below', { left: 100, top: 392, isBelow: false }],
  ['below its anchor at the top edge', anchor(180, 60), 'above', { left: 100, top: 108, isBelow: true }],
] as const)('places the popover %s', (_, anchor, placement, expected) => {
  expect(positionPopover({ anchor, size, window, gap: 8, placement })).toMatchObject(expected);
});
