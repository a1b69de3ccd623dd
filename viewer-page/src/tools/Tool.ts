import type { PageInfo } from '../engine/protocol';
import type { Point } from '../view/pageSpace';
import type { ScreenPoint } from '../view/Viewport';

/** Position of a finger, a pen or the mouse. */
export interface PointerPosition {
  page: PageInfo;
  pageIndex: number;
  /**
   * Page coordinates. A gesture stays on the page where it began. Outside that page, the nearest point on it counts.
   */
  point: Point;
  window: ScreenPoint;
  pixelsPerPoint: number;
  pointerType: string;
  isShiftHeld: boolean;
}

/** Distance on the screen, in CSS pixels. */
export const pixelsBetween = ({ window: from }: PointerPosition, { window: to }: PointerPosition) =>
  Math.hypot(to.x - from.x, to.y - from.y);

/** Lasts from the first touch until the pointer is released. */
export interface Gesture {
  /** Receives all positions since the last call. There may be several in a frame. */
  move(pointers: PointerPosition[]): void;
  end(pointer: PointerPosition): void;
  /** Called when a pen or a second finger takes over, or the system cancels the pointer. */
  cancel(): void;
}

export interface Tool {
  /** True if a tap adds something. Then users can also do so by keyboard. */
  readonly addsByTap?: boolean;
  /** Returns undefined if the tool ignores the touch. */
  begin(pointer: PointerPosition): Gesture | undefined;
  /** Finishes an incomplete drawing, for example when the user selects another tool. */
  leave?(): void;
}
