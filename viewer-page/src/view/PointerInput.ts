import type { Gesture, PointerPosition, Tool } from '../tools/Tool';
import { rotatedSize } from './layout';
import type { ScreenPoint, Viewport } from './Viewport';

const tapDistance = 10;
const mouseTapDistance = 4;
const tapMilliseconds = 500;
const longPressMilliseconds = 420;
const doubleTapMilliseconds = 300;

export interface Reader {
  /** True when something was under the finger, so that a second tap isn't taken for zooming. */
  tap(pointer: PointerPosition): boolean;
  doubleTap(pointer: PointerPosition): void;
  longPress(pointer: PointerPosition): Gesture | undefined;
  /** The mouse went down without a tool in hand. */
  press(pointer: PointerPosition): Gesture | undefined;
}

interface Options {
  /** The tool for this kind of pointer, if one is in hand. */
  getTool(pointerType: string): Tool | undefined;
  reader: Reader;
}

/** Sorts touches, pens and the mouse into gestures of tools, taps, and what is left to the browser to scroll. */
export class PointerInput {
  private gesture?: { pointerId: number; pageIndex: number; gesture: Gesture };
  private press?: { pointerId: number; start: PointerPosition; time: number; timer: number };
  private lastTap?: { time: number; point: ScreenPoint };
  private readonly touches = new Set<number>();

  constructor(
    private readonly viewport: Viewport,
    private readonly options: Options,
  ) {
    const { element } = viewport;
    element.addEventListener('pointerdown', (event) => this.down(event));
    element.addEventListener('pointermove', (event) => this.move(event));
    element.addEventListener('pointerup', (event) => this.up(event));
    element.addEventListener('pointercancel', (event) => this.cancel(event));
    element.addEventListener('contextmenu', (event) => event.preventDefault());
    // A gesture in hand: the browser must not scroll beneath it.
    element.addEventListener('touchstart', (event) => this.gesture && event.cancelable && event.preventDefault(), {
      passive: false,
    });
    element.addEventListener('touchmove', (event) => this.gesture && event.cancelable && event.preventDefault(), {
      passive: false,
    });
  }

  private pointerAt(event: PointerEvent, pageIndex: number): PointerPosition {
    const { viewport } = this;
    const page = viewport.pages[pageIndex];
    const window = viewport.pointOf(event);
    return {
      page,
      pageIndex,
      point: viewport.pointOnPage(pageIndex, window),
      window,
      pixelsPerPoint: viewport.frameOf(pageIndex).width / rotatedSize(page).width,
      pointerType: event.pointerType,
      isShiftHeld: event.shiftKey,
    };
  }

  /** Lets go of whatever is under way, as when a second finger comes to pinch. */
  private abandon() {
    this.gesture?.gesture.cancel();
    this.gesture = undefined;
    this.endPress();
  }

  private endPress() {
    clearTimeout(this.press?.timer);
    this.press = undefined;
  }

  private down(event: PointerEvent) {
    if (event.pointerType === 'touch') this.touches.add(event.pointerId);
    if (this.touches.size > 1) {
      this.abandon();
      return;
    }
    if (event.button !== 0 || this.gesture) return;
    const pageIndex = this.viewport.pageIndexAt(this.viewport.pointOf(event));
    if (pageIndex === undefined) return;
    const tool = this.options.getTool(event.pointerType);
    const start = this.pointerAt(event, pageIndex);
    if (tool) {
      this.hold(event, pageIndex, tool.begin(start));
      return;
    }
    const timer = event.pointerType === 'mouse' ? 0 : this.waitForLongPress(event, start);
    this.press = { pointerId: event.pointerId, start, time: event.timeStamp, timer };
  }

  private waitForLongPress(event: PointerEvent, pointer: PointerPosition) {
    return window.setTimeout(() => {
      this.endPress();
      this.hold(event, pointer.pageIndex, this.options.reader.longPress(pointer));
    }, longPressMilliseconds);
  }

  /** Keeps the pointer until the gesture ends, wherever it goes. */
  private hold({ pointerId }: PointerEvent, pageIndex: number, gesture: Gesture | undefined) {
    if (!gesture) return;
    this.gesture = { pointerId, pageIndex, gesture };
    try {
      this.viewport.element.setPointerCapture(pointerId);
    } catch {
      // The pointer was lifted in the same moment; its "up" has been heard already.
      this.abandon();
    }
  }

  private move(event: PointerEvent) {
    if (this.gesture?.pointerId === event.pointerId) {
      const { pageIndex, gesture } = this.gesture;
      const events = event.getCoalescedEvents?.() ?? [];
      gesture.move((events.length > 0 ? events : [event]).map((single) => this.pointerAt(single, pageIndex)));
      return;
    }
    const { press } = this;
    if (press?.pointerId !== event.pointerId) return;
    const isMouse = event.pointerType === 'mouse';
    const { start } = press;
    const point = this.viewport.pointOf(event);
    const distance = Math.hypot(point.x - start.window.x, point.y - start.window.y);
    if (distance < (isMouse ? mouseTapDistance : tapDistance)) return;
    this.endPress();
    if (isMouse) this.hold(event, start.pageIndex, this.options.reader.press(start));
  }

  private up(event: PointerEvent) {
    this.touches.delete(event.pointerId);
    if (this.gesture?.pointerId === event.pointerId) {
      const { pageIndex, gesture } = this.gesture;
      this.gesture = undefined;
      gesture.end(this.pointerAt(event, pageIndex));
      return;
    }
    const { press } = this;
    if (press?.pointerId !== event.pointerId) return;
    this.endPress();
    if (event.timeStamp - press.time > tapMilliseconds) return;
    this.tap(event, this.pointerAt(event, press.start.pageIndex));
  }

  private tap(event: PointerEvent, pointer: PointerPosition) {
    const point = pointer.window;
    const { lastTap } = this;
    this.lastTap = undefined;
    const isSecond =
      lastTap &&
      event.timeStamp - lastTap.time < doubleTapMilliseconds &&
      Math.hypot(point.x - lastTap.point.x, point.y - lastTap.point.y) < 30;
    if (isSecond) this.options.reader.doubleTap(pointer);
    else if (!this.options.reader.tap(pointer)) this.lastTap = { time: event.timeStamp, point };
  }

  private cancel(event: PointerEvent) {
    this.touches.delete(event.pointerId);
    if (this.gesture?.pointerId === event.pointerId || this.press?.pointerId === event.pointerId) this.abandon();
  }
}
