import { isBrowser } from '@/platform/platformInfo';
import { isMotionReduced } from '@/platform/reducedMotion';
import { hasTransitions } from '@/platform/screenTransitions';

/** Animations run on the platform's own driver; the browser has none. */
export const nativeDriver = !isBrowser;

/** How long a movement takes: no time at all for people who want none, and where tests have switched movements off. */
export const animationDuration = (milliseconds: number) => (hasTransitions && !isMotionReduced() ? milliseconds : 0);
