import { ObservableValue } from '@/platform/observableValue';
import { hasTransitions } from '@/platform/screenTransitions';

/** Within this time two taps count as one double tap. */
const DOUBLE_TAP = 300;
const SLOW_DOUBLE_TAP = 500;

let release: ReturnType<typeof setTimeout> | undefined;
let heldUntil = 0;
const areHeld = new ObservableValue(false);

/**
 * For whatever closes: a second tap on it must neither answer once more nor reach what lies behind, not even when
 * nothing of it is left to see.
 */
export const tapGuard = {
  hold(milliseconds = 0) {
    if (!hasTransitions) return;
    const now = Date.now();
    heldUntil = Math.max(heldUntil, now + Math.max(DOUBLE_TAP, milliseconds));
    clearTimeout(release);
    release = setTimeout(() => areHeld.set(false), heldUntil - now);
    areHeld.set(true);
  },
  /** For an entry that leaves its list: the second tap, also of slow hands, must not be for the one that moves up. */
  holdForEntry: () => tapGuard.hold(SLOW_DOUBLE_TAP),
  areHeld,
};
