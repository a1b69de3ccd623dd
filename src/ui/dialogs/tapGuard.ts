import { ObservableValue } from '@/platform/basics/observableValue';
import { hasTransitions } from '@/platform/screen/screenTransitions';

/** Maximum time between the taps of a double tap. */
const DOUBLE_TAP_MS = 300;
const SLOW_DOUBLE_TAP_MS = 500;

let unblockTimer: ReturnType<typeof setTimeout> | undefined;
let blockedUntil = 0;
const isBlocking = new ObservableValue(false);

/** Blocks taps after something opens or closes, so that a double tap doesn't reach what is then under the finger. */
export const tapGuard = {
  block(milliseconds = 0) {
    if (!hasTransitions) return;
    const now = performance.now();
    blockedUntil = Math.max(blockedUntil, now + Math.max(DOUBLE_TAP_MS, milliseconds));
    clearTimeout(unblockTimer);
    unblockTimer = setTimeout(() => isBlocking.set(false), blockedUntil - now);
    isBlocking.set(true);
  },
  /** Call it when a tap puts something else under the finger: a menu that opens, or the next item of a list. */
  blockSlowDoubleTap: () => tapGuard.block(SLOW_DOUBLE_TAP_MS),
  isBlocking,
};
