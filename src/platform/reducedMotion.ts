import { AccessibilityInfo } from 'react-native';

let isReduced = false;
const follow = (isWanted: boolean) => {
  isReduced = isWanted;
};

void AccessibilityInfo.isReduceMotionEnabled().then(follow);
AccessibilityInfo.addEventListener('reduceMotionChanged', follow);

/** Whether the user has turned on "reduce motion" on the device. */
export const isMotionReduced = () => isReduced;
