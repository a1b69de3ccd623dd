import type { PageFacts } from '../engine/protocol';
import type { Gesture, Hand, Tool } from '../tools/Tool';
import { turnedSize } from './layout';
import { apply, inverse, seenFromPage } from './pageSpace';
import type { ScreenPoint, Viewport } from './Viewport';

const tapDistance = 10;
const tapMilliseconds = 500;
const longPressMilliseconds = 420;
const doubleTapMilliseconds = 300;

export interface Reader {
  /** True when something was under the finger, so that a second tap isn't taken for zooming. */
  tap(hand: Hand): boolean;
  doubleTap(hand: Hand): void;
  longPress(hand: Hand): Gesture | undefined;
  /** The mouse went down without a tool in hand. */
  press(hand: Hand): Gesture | undefined;
}

interface Options {
  getPages(): PageFacts[];
  /** The tool for this kind of pointer, if one is in hand. */
  getTool(pointerType: string): Tool | undefined;
  reader: Reader;
}

/** Sorts touches, pens and the mouse into gestures of tools, taps, and what is left to the browser to scroll. */
export class PointerInput {
  private gesture?: { pointerId: number; pageIndex: number; gesture: Gesture };
  private press?: { pointerId: number; start: ScreenPoint; time: number; pageIndex: number; timer: number };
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

  private windowPoint({ clientX, clientY }: MouseEvent): ScreenPoint {
    const frame = this.viewport.element.getBoundingClientRect();
    return { x: clientX - frame.left, y: clientY - frame.top };
  }

  handAt(event: PointerEvent, pageIndex: number): Hand {
    const page = this.options.getPages()[pageIndex];
    const window = this.windowPoint(event);
    const share = this.viewport.shareOfPage(pageIndex, window);
    const size = turnedSize(page);
    return {
      page,
      pageIndex,
      point: apply(inverse(seenFromPage(page)), { x: share.x * size.width, y: share.y * size.height }),
      window,
      pixelsPerPoint: this.viewport.frameOf(pageIndex).width / size.width,
      pointerType: event.pointerType,
      isShiftHeld: event.shiftKey,
    };
  }

  /** Lets go of whatever is under way, as when a second finger comes to pinch. */
  abandon() {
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
    const window = this.windowPoint(event);
    const place = this.viewport.pageAt(window);
    if (!place) return;
    const tool = this.options.getTool(event.pointerType);
    if (tool) {
      this.hold(event, place.index, tool.begin(this.handAt(event, place.index)));
      return;
    }
    const hand = this.handAt(event, place.index);
    const timer = event.pointerType === 'mouse' ? 0 : this.waitForLongPress(event, hand);
    this.press = { pointerId: event.pointerId, start: window, time: event.timeStamp, pageIndex: place.index, timer };
  }

  private waitForLongPress(event: PointerEvent, hand: Hand) {
    return window.setTimeout(() => {
      this.endPress();
      this.hold(event, hand.pageIndex, this.options.reader.longPress(hand));
    }, longPressMilliseconds);
  }

  /** Keeps the pointer until the gesture ends, wherever it goes. */
  hold({ pointerId }: PointerEvent, pageIndex: number, gesture: Gesture | undefined) {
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
      gesture.move((events.length > 0 ? events : [event]).map((single) => this.handAt(single, pageIndex)));
      return;
    }
    const { press } = this;
    if (press?.pointerId !== event.pointerId) return;
    const point = this.windowPoint(event);
    if (
      Math.hypot(point.x - press.start.x, point.y - press.start.y) < (event.pointerType === 'mouse' ? 4 : tapDistance)
    ) {
      return;
    }
    this.endPress();
    if (event.pointerType !== 'mouse') return;
    const frame = this.viewport.element.getBoundingClientRect();
    const origin = new PointerEvent('pointerdown', {
      clientX: press.start.x + frame.left,
      clientY: press.start.y + frame.top,
      pointerType: 'mouse',
      shiftKey: event.shiftKey,
    });
    this.hold(event, press.pageIndex, this.options.reader.press(this.handAt(origin, press.pageIndex)));
  }

  private up(event: PointerEvent) {
    this.touches.delete(event.pointerId);
    if (this.gesture?.pointerId === event.pointerId) {
      const { pageIndex, gesture } = this.gesture;
      this.gesture = undefined;
      gesture.end(this.handAt(event, pageIndex));
      return;
    }
    const { press } = this;
    if (press?.pointerId !== event.pointerId) return;
    this.endPress();
    if (event.timeStamp - press.time > tapMilliseconds) return;
    this.tap(event, press.pageIndex);
  }

  private tap(event: PointerEvent, pageIndex: number) {
    const point = this.windowPoint(event);
    const hand = this.handAt(event, pageIndex);
    const { lastTap } = this;
    this.lastTap = undefined;
    const isSecond =
      lastTap &&
      event.timeStamp - lastTap.time < doubleTapMilliseconds &&
      Math.hypot(point.x - lastTap.point.x, point.y - lastTap.point.y) < 30;
    if (isSecond) this.options.reader.doubleTap(hand);
    else if (!this.options.reader.tap(hand)) this.lastTap = { time: event.timeStamp, point };
  }

  private cancel(event: PointerEvent) {
    this.touches.delete(event.pointerId);
    if (this.gesture?.pointerId === event.pointerId || this.press?.pointerId === event.pointerId) this.abandon();
  }
}
