import { hasTransitions } from '@/platform/screenTransitions';

/** Within this time two taps count as one double tap. */
const DOUBLE_TAP = 300;

let release: ReturnType<typeof setTimeout> | undefined;
let heldUntil = 0;
const listeners = new Set<() => void>();

function setRelease(timer: typeof release) {
  clearTimeout(release);
  release = timer;
  for (const listener of listeners) listener();
}

/**
 * For whatever closes: a second tap on it must neither answer once more nor reach what lies behind, not even when
 * nothing of it is left to see.
 */
export const heldTaps = {
  hold(milliseconds = 0) {
    if (!hasTransitions) return;
    const now = Date.now();
    heldUntil = Math.max(heldUntil, now + Math.max(DOUBLE_TAP, milliseconds));
    setRelease(setTimeout(() => setRelease(undefined), heldUntil - now));
  },
  areHeld: () => release !== undefined,
  subscribe(listener: () => void) {
    listeners.add(listener);
    return () => {
      listeners.delete(listener);
    };
  },
};
