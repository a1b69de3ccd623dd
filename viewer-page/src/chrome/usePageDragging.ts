import type { RefObject } from 'preact';
import { useRef, useState } from 'preact/hooks';

const holdMilliseconds = 260;
const edge = 48;

/**
 * Takes a thumbnail along after a short hold, or at once with the mouse, and tells over which other one it was let go. Both by
 * their keys: pages may move meanwhile.
 */
export function usePageDragging(grid: RefObject<HTMLElement>, onDrop: (page: number, target: number) => void) {
  const [dragged, setDragged] = useState<number>();
  const [target, setTarget] = useState<number>();
  const press = useRef<{ key: number; x: number; y: number; pointerId: number; timer: number; isHeld: boolean }>();

  const keyOf = (element: Element | null) => {
    const key = element?.closest<HTMLElement>('[data-key]')?.dataset.key;
    return key === undefined ? undefined : Number(key);
  };
  const end = () => {
    clearTimeout(press.current?.timer);
    press.current = undefined;
    setDragged(undefined);
    setTarget(undefined);
  };
  const hold = () => {
    const { current } = press;
    if (!current) return;
    current.isHeld = true;
    grid.current?.setPointerCapture(current.pointerId);
    setDragged(current.key);
    setTarget(current.key);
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
        // A finger that moves at once scrolls.
        if (event.pointerType !== 'mouse') return end();
        hold();
      }
      const body = grid.current?.parentElement;
      const frame = body?.getBoundingClientRect();
      if (body && frame && event.clientY < frame.top + edge) body.scrollTop -= 12;
      if (body && frame && event.clientY > frame.bottom - edge) body.scrollTop += 12;
      const over = keyOf(document.elementFromPoint(event.clientX, event.clientY));
      if (over !== undefined) setTarget(over);
    },
    onPointerUp() {
      const { current } = press;
      if (current?.isHeld && target !== undefined && target !== current.key) onDrop(current.key, target);
      end();
    },
    onPointerCancel: end,
    // Otherwise the browser takes the finger away to scroll while a page is held.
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
