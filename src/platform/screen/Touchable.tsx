/*
 * Phones use React Native's own component unchanged, `hitSlop` and `accessibilityState` included.
 */
import { TouchableOpacity } from 'react-native';

export const Touchable = TouchableOpacity;
