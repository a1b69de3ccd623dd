import type { StyleProp, ViewStyle } from 'react-native';

export interface AnimationPlayerProps {
  /** A Lottie animation as parsed JSON. */
  source: object;
  style?: StyleProp<ViewStyle>;
}
