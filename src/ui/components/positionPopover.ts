import type { LayoutRectangle } from 'react-native';

interface Size {
  width: number;
  height: number;
}

interface PopoverGeometry {
  anchor: LayoutRectangle;
  size: Size;
  window: Size;
  gap: number;
  placement: 'below' | 'above';
  align?: PopoverAlign;
}

/** Which edges of anchor and popover are aligned. With `middle`, their centres are. */
export type PopoverAlign = 'start' | 'middle' | 'end';

/** Minimum distance from the window's edges. */
const EDGE = 16;

const clamp = (value: number, low: number, high: number) => Math.max(low, Math.min(value, high));

/** Uses the preferred side if the popover fits there, otherwise the one with more room. */
export function positionPopover({ anchor, size, window, gap, placement, align = 'middle' }: PopoverGeometry) {
  const roomBelow = window.height - EDGE - (anchor.y + anchor.height + gap);
  const roomAbove = anchor.y - gap - EDGE;
  const isBelow =
    placement === 'below'
      ? size.height <= roomBelow || roomBelow >= roomAbove
      : size.height > roomAbove && roomBelow > roomAbove;
  const room = Math.max(isBelow ? roomBelow : roomAbove, 0);
  const height = Math.min(size.height, room);
  const middle = anchor.x + anchor.width / 2;
  const wantedLeft = {
    start: anchor.x,
    middle: middle - size.width / 2,
    end: anchor.x + anchor.width - size.width,
  };
  const left = clamp(wantedLeft[align], EDGE, Math.max(EDGE, window.width - EDGE - size.width));
  return {
    left,
    top: isBelow ? anchor.y + anchor.height + gap : anchor.y - gap - height,
    isBelow,
    room,
    arrowLeft: middle - left,
  };
}
