import type { Gesture, PointerPosition, Tool } from '../tools/Tool';
import { rotatedSize } from './layout';
import type { ScreenPoint, Viewport } from './Viewport';

const tapDistance = 10;
const mouseTapDistance = 4;
const tapMilliseconds = 500;
const longPressMilliseconds = 420;
export const doubleTapMilliseconds = 300;
/** While the viewport coasts after a flick, `scroll` events are at most a few frames apart. */
const scrollStopMilliseconds = 100;

export interface Reader {
  /** Returns true if the tap hit something. The next tap then isn't treated as a double tap. */
  tap(pointer: PointerPosition): boolean;
  doubleTap(pointer: PointerPosition): void;
  longPress(pointer: PointerPosition): Gesture | undefined;
  /** Called when a mouse drag starts while no tool is active. */
  press(pointer: PointerPosition): Gesture | undefined;
}

interface Options {
  /** Returns the active tool for this pointer type, if any. */
  getTool(pointerType: string): Tool | undefined;
  reader: Reader;
}

/** Turns pointer events into tool gestures, taps and long presses. Scrolling is left to the browser. */
export class PointerInput {
  private gesture?: { pointerId: number; pageIndex: number; gesture: Gesture };
  /** `canTap` is false for a finger that stops the page, so that it doesn't tap what happens to be under it. */
  private press?: { pointerId: number; start: PointerPosition; time: number; timer: number; canTap: boolean };
  private lastTap?: { time: number; point: ScreenPoint };
  private lastScrollTime = -Infinity;

  constructor(
    private readonly viewport: Viewport,
    private readonly options: Options,
  ) {
    const { element } = viewport;
    element.addEventListener('pointerdown', (event) => this.down(event));
    element.addEventListener('pointermove', (event) => this.move(event));
    element.addEventListener('pointerup', (event) => this.up(event));
    element.addEventListener('pointercancel', (event) => this.cancel(event));
    element.addEventListener('scroll', ({ timeStamp }) => (this.lastScrollTime = timeStamp), { passive: true });
    element.addEventListener('contextmenu', (event) => event.preventDefault());
    // Prevents the browser from scrolling during a gesture.
    element.addEventListener('touchstart', (event) => this.gesture && event.cancelable && event.preventDefault(), {
      passive: false,
    });
    element.addEventListener('touchmove', (event) => this.gesture && event.cancelable && event.preventDefault(), {
      passive: false,
    });
  }

  /** Uses the active tool in the middle of the viewport, for users who have only a keyboard. */
  tapMiddle() {
    const { element, currentPage } = this.viewport;
    const tool = this.options.getTool('');
    if (!tool?.addsByTap) return;
    const { left, top, width, height } = element.getBoundingClientRect();
    const middle = { clientX: left + width / 2, clientY: top + height / 2, pointerType: '', shiftKey: false };
    const pointer = this.pointerAt(middle, currentPage.value);
    tool.begin(pointer)?.end(pointer);
  }

  private pointerAt(
    event: Pick<PointerEvent, 'clientX' | 'clientY' | 'pointerType' | 'shiftKey'>,
    pageIndex: number,
  ): PointerPosition {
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

  /** Cancels the current gesture, for example when a second finger starts a pinch. */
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
    if (event.button !== 0 || !event.isPrimary || this.gesture) return;
    const pageIndex = this.viewport.pageIndexAt(this.viewport.pointOf(event));
    if (pageIndex === undefined) return;
    const tool = this.options.getTool(event.pointerType);
    const start = this.pointerAt(event, pageIndex);
    if (tool) {
      this.hold(event, pageIndex, tool.begin(start));
      return;
    }
    const timer = event.pointerType === 'mouse' ? 0 : this.waitForLongPress(event, start);
    const canTap = event.pointerType !== 'touch' || event.timeStamp - this.lastScrollTime > scrollStopMilliseconds;
    this.press = { pointerId: event.pointerId, start, time: event.timeStamp, timer, canTap };
  }

  private waitForLongPress(event: PointerEvent, pointer: PointerPosition) {
    return window.setTimeout(() => {
      this.endPress();
      this.hold(event, pointer.pageIndex, this.options.reader.longPress(pointer));
    }, longPressMilliseconds);
  }

  /** Captures the pointer, so that the gesture continues outside the viewport. */
  private hold({ pointerId }: PointerEvent, pageIndex: number, gesture: Gesture | undefined) {
    if (!gesture) return;
    this.gesture = { pointerId, pageIndex, gesture };
    try {
      this.viewport.element.setPointerCapture(pointerId);
    } catch {
      // The pointer was released in the meantime, and its `pointerup` event has already been handled.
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
    if (this.gesture?.pointerId === event.pointerId) {
      const { pageIndex, gesture } = this.gesture;
      this.gesture = undefined;
      gesture.end(this.pointerAt(event, pageIndex));
      return;
    }
    const { press } = this;
    if (press?.pointerId !== event.pointerId) return;
    this.endPress();
    if (!press.canTap || event.timeStamp - press.time > tapMilliseconds) return;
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
    if (this.gesture?.pointerId === event.pointerId || this.press?.pointerId === event.pointerId) this.abandon();
  }
}
