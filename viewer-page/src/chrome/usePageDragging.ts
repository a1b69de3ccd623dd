import type { RefObject } from 'preact';
import { useRef, useState } from 'preact/hooks';

const holdMilliseconds = 260;
const edge = 48;
const maxAcceleration = 6;

/**
 * Drag and drop for thumbnails. Dragging starts after a short hold by touch, or at once with the mouse. `onDrop` gets
 * page keys instead of indexes, because pages may move during the drag.
 */
export function usePageDragging(grid: RefObject<HTMLElement>, onDrop: (page: number, target: number) => void) {
  const [dragged, setDragged] = useState<number>();
  const [target, setTarget] = useState<number>();
  const press = useRef<{ key: number; x: number; y: number; pointerId: number; timer: number; isHeld: boolean }>();

  const keyOf = (element: Element | null) => {
    const key = element?.closest<HTMLElement>('[data-key]')?.dataset.key;
    return key === undefined ? undefined : Number(key);
  };
  const keyUnder = ({ x, y }: { x: number; y: number }) => {
    const { top = 0, bottom = 0 } = grid.current?.parentElement?.getBoundingClientRect() ?? {};
    return keyOf(document.elementFromPoint(x, Math.min(Math.max(y, top + 1), bottom - 1)));
  };
  const end = () => {
    clearTimeout(press.current?.timer);
    press.current = undefined;
    setDragged(undefined);
    setTarget(undefined);
  };
  /** Runs on every frame, even if the finger doesn't move, because the list scrolls when the finger is at its edge. */
  const followPointer = (now: number, before = now, scrolledFor = 0) => {
    const { current } = press;
    const list = grid.current?.parentElement;
    if (!current?.isHeld || !list) return;
    const { top, bottom } = list.getBoundingClientRect();
    const above = Math.max(0, top + edge - current.y);
    const below = Math.max(0, current.y - (bottom - edge));
    // Scroll by elapsed time, so that the speed doesn't depend on the frame rate.
    const elapsed = Math.min(now - before, 100);
    // Accelerate, so that the other end of a long list is only seconds away.
    const acceleration = Math.min(maxAcceleration, 1 + scrolledFor / 500);
    list.scrollTop += ((below - above) * elapsed * acceleration) / 60;
    const over = keyUnder(current);
    if (over !== undefined) setTarget(over);
    requestAnimationFrame((next) => followPointer(next, now, above || below ? scrolledFor + elapsed : 0));
  };
  const hold = () => {
    const { current } = press;
    if (!current) return;
    current.isHeld = true;
    grid.current?.setPointerCapture(current.pointerId);
    setDragged(current.key);
    setTarget(current.key);
    followPointer(performance.now());
  };

  const dragHandlers = {
    onPointerDown(event: PointerEvent) {
      const key = keyOf(event.target as Element);
      if (key === undefined || event.button !== 0 || !event.isPrimary) return;
      const timer = event.pointerType === 'mouse' ? 0 : window.setTimeout(hold, holdMilliseconds);
      press.current = { key, x: event.clientX, y: event.clientY, pointerId: event.pointerId, timer, isHeld: false };
    },
    onPointerMove(event: PointerEvent) {
      const { current } = press;
      if (!current || current.pointerId !== event.pointerId) return;
      if (!current.isHeld) {
        if (Math.hypot(event.clientX - current.x, event.clientY - current.y) < 8) return;
        // Moving the finger before the hold has ended scrolls the list.
        if (event.pointerType !== 'mouse') return end();
        hold();
      }
      current.x = event.clientX;
      current.y = event.clientY;
    },
    onPointerUp() {
      const { current } = press;
      // `target` may be outdated, because it is updated only once a frame.
      const last = current?.isHeld ? (keyUnder(current) ?? target) : undefined;
      if (current && last !== undefined && last !== current.key) onDrop(current.key, last);
      end();
    },
    onPointerCancel: end,
    // Stops the browser from scrolling, which would cancel the drag.
    onTouchMove(event: TouchEvent) {
      if (press.current?.isHeld && event.cancelable) event.preventDefault();
    },
    onContextMenu: (event: Event) => event.preventDefault(),
    onClickCapture(event: MouseEvent) {
      if (dragged === undefined) return;
      event.stopPropagation();
      event.preventDefault();
    },
  };
  return { dragged, target, dragHandlers };
}
