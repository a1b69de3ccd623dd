/*
 * Turns touch, wheel and keyboard input into zoom calls on the viewport. Pinch and wheel call
 * `stretch` repeatedly with a sheet point and the screen point it belongs under, then `endStretch`
 * once the gesture is over. Keys skip that live phase and go straight to `zoomTo`. A pen that is
 * down blocks new pinches and ends a running one at the next touch move.
 */
import type { PalmRejection } from './PalmRejection';
import type { ScreenPoint, Viewport } from './Viewport';

const keyStep = 1.25;

/** Zooms by pinch, by trackpad, and by Ctrl with the wheel, plus, minus or zero. */
export function enableZoomGestures(viewport: Viewport, palmRejection: PalmRejection) {
  const { element } = viewport;
  let pinch: { distance: number; zoom: number; anchor: ScreenPoint } | undefined;

  const spread = ({ touches }: TouchEvent) => {
    const [first, second] = [viewport.pointOf(touches[0]), viewport.pointOf(touches[1])];
    // The minimum of 1 keeps the later division by the starting distance finite when both fingers
    // report the same point.
    return {
      distance: Math.max(1, Math.hypot(first.x - second.x, first.y - second.y)),
      middle: { x: (first.x + second.x) / 2, y: (first.y + second.y) / 2 },
    };
  };

  const end = () => {
    // Runs on ordinary touch ends too, so without a pinch it must not reach `endStretch`.
    if (!pinch) return;
    pinch = undefined;
    element.style.overflow = '';
    viewport.endStretch();
  };

  element.addEventListener(
    'touchstart',
    (event) => {
      if (event.touches.length < 2 || palmRejection.isPenDown) return;
      palmRejection.cancelTouches();
      if (event.touches.length > 2) return;
      if (event.cancelable) event.preventDefault();
      // Stops a scroll that the first finger has started. It would continue during the pinch.
      element.style.overflow = 'hidden';
      const { distance, middle } = spread(event);
      pinch = { distance, zoom: viewport.zoom.value, anchor: viewport.toSheet(middle) };
    },
    { passive: false },
  );
  element.addEventListener(
    'touchmove',
    (event) => {
      if (palmRejection.isPenDown) return end();
      // A third finger pauses the pinch without ending it.
      if (!pinch || event.touches.length !== 2) return;
      if (event.cancelable) event.preventDefault();
      const { distance, middle } = spread(event);
      // Scales from the starting values, so errors don't build up: zoom 2 with fingers going from
      // 100 to 150 apart gives 3.
      viewport.stretch((pinch.zoom * distance) / pinch.distance, pinch.anchor, middle);
    },
    { passive: false },
  );
  const endWithTouch = ({ touches }: TouchEvent) => touches.length < 2 && end();
  element.addEventListener('touchend', endWithTouch);
  element.addEventListener('touchcancel', endWithTouch);

  let wheelTimer = 0;
  let wheelAnchor: ScreenPoint | undefined;
  element.addEventListener(
    'wheel',
    (event) => {
      if (!event.ctrlKey && !event.metaKey) return;
      event.preventDefault();
      const point = viewport.pointOf(event);
      wheelAnchor ??= viewport.toSheet(point);
      // Line-based deltas are scaled up to be comparable with pixels. Three lines give 90, which
      // the clamp cuts to 60, a factor of about 0.67 per event.
      const lines = event.deltaMode === WheelEvent.DOM_DELTA_LINE ? 30 : 1;
      const amount = Math.max(-60, Math.min(60, event.deltaY * lines));
      viewport.stretch(viewport.liveZoom * Math.exp(-amount / 150), wheelAnchor, point);
      clearTimeout(wheelTimer);
      // Wheel input has no end event, so 140 ms of silence counts as the end and releases the
      // anchor.
      wheelTimer = window.setTimeout(() => {
        wheelAnchor = undefined;
        viewport.endStretch();
      }, 140);
    },
    { passive: false },
  );

  window.addEventListener('keydown', (event) => {
    if (!event.ctrlKey && !event.metaKey) return;
    const goal = {
      '+': viewport.zoom.value * keyStep,
      '=': viewport.zoom.value * keyStep,
      '-': viewport.zoom.value / keyStep,
      '0': 1,
    }[event.key];
    // Other Ctrl shortcuts keep their browser behaviour.
    if (goal === undefined) return;
    event.preventDefault();
    viewport.zoomTo(goal);
  });
}
