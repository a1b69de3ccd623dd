import { ObservableValue } from '@/platform/observableValue';
import { hasTransitions } from '@/platform/screenTransitions';

/** Within this time two taps count as one double tap. */
const DOUBLE_TAP_MS = 300;
const SLOW_DOUBLE_TAP_MS = 500;

let unblockTimer: ReturnType<typeof setTimeout> | undefined;
let blockedUntil = 0;
const isBlocking = new ObservableValue(false);

/**
 * For whatever closes: a second tap on it must neither answer once more nor reach what lies behind, not even when
 * nothing of it is left to see.
 */
export const tapGuard = {
  block(milliseconds = 0) {
    if (!hasTransitions) return;
    const now = Date.now();
    blockedUntil = Math.max(blockedUntil, now + Math.max(DOUBLE_TAP_MS, milliseconds));
    clearTimeout(unblockTimer);
    unblockTimer = setTimeout(() => isBlocking.set(false), blockedUntil - now);
    isBlocking.set(true);
  },
  /** For an entry that leaves its list: the second tap, also of slow hands, must not be for the one that moves up. */
  blockForListItem: () => tapGuard.block(SLOW_DOUBLE_TAP_MS),
  isBlocking,
};
