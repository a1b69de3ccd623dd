import { ObservableValue } from '@/platform/basics/observableValue';
import { hasTransitions } from '@/platform/screen/screenTransitions';

/** Maximum time between the taps of a double tap. */
const DOUBLE_TAP_MS = 300;
const SLOW_DOUBLE_TAP_MS = 500;

let unblockTimer: ReturnType<typeof setTimeout> | undefined;
let blockedUntil = 0;
const isBlocking = new ObservableValue(false);

/** Blocks taps after something closes, so that a double tap doesn't trigger it twice or reach the element behind it. */
export const tapGuard = {
  block(milliseconds = 0) {
    if (!hasTransitions) return;
    const now = performance.now();
    blockedUntil = Math.max(blockedUntil, now + Math.max(DOUBLE_TAP_MS, milliseconds));
    clearTimeout(unblockTimer);
    unblockTimer = setTimeout(() => isBlocking.set(false), blockedUntil - now);
    isBlocking.set(true);
  },
  /** For items that leave a list. Blocks longer, so that a slow second tap doesn't hit the item that moves up. */
  blockForListItem: () => tapGuard.block(SLOW_DOUBLE_TAP_MS),
  isBlocking,
};
