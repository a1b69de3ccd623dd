import type { StyleProp, ViewStyle } from 'react-native';

export interface AnimationPlayerProps {
  /** A vector animation as parsed JSON. */
  source: object;
  style?: StyleProp<ViewStyle>;
}
