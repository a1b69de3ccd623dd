import { isBrowser } from '@/platform/platformInfo';
import { isMotionReduced } from '@/platform/screen/reducedMotion';
import { hasTransitions } from '@/platform/screen/screenTransitions';

/** Value for `useNativeDriver`, which browsers don't support. */
export const nativeDriver = !isBrowser;

/** Returns 0 if the user prefers reduced motion, or if tests have disabled animations. */
export const animationDuration = (milliseconds: number) => (hasTransitions && !isMotionReduced() ? milliseconds : 0);
