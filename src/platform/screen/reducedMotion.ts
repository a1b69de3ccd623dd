/*
 * Keeps the device's reduced motion setting in a variable, so that callers can read it
 * synchronously; it is false until the device answers.
 */
import { AccessibilityInfo } from 'react-native';

let isReduced = false;
const follow = (isWanted: boolean) => {
  isReduced = isWanted;
};

void AccessibilityInfo.isReduceMotionEnabled().then(follow);
AccessibilityInfo.addEventListener('reduceMotionChanged', follow);

export const isMotionReduced = () => isReduced;
