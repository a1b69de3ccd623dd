import type { PageInfo } from '../engine/protocol';
import type { Point } from '../view/pageSpace';
import type { ScreenPoint } from '../view/Viewport';

/** Where a finger, a pen or the mouse is. */
export interface PointerPosition {
  page: PageInfo;
  pageIndex: number;
  /** In the page's own space. A gesture stays on the page where it began; beyond its edge, the nearest place counts. */
  point: Point;
  window: ScreenPoint;
  pixelsPerPoint: number;
  pointerType: string;
  isShiftHeld: boolean;
}

/** How far the finger went, on the glass. */
export const pixelsBetween = ({ window: from }: PointerPosition, { window: to }: PointerPosition) =>
  Math.hypot(to.x - from.x, to.y - from.y);

/** From the finger's first touch until it is lifted. */
export interface Gesture {
  /** All places since the last call; several where the device measures faster than it draws. */
  move(pointers: PointerPosition[]): void;
  end(pointer: PointerPosition): void;
  /** A second finger came, or the system took the pointer away. */
  cancel(): void;
}

export interface Tool {
  /** Nothing when the touch isn't meant for the tool. */
  begin(pointer: PointerPosition): Gesture | undefined;
  /** The tool is put down; whatever is half done is finished. */
  leave?(): void;
}
