/*
 * Builds the shadow styles with one helper. iOS draws from offset, opacity and radius, while
 * Android uses `elevation`.
 */
import type { ViewStyle } from 'react-native';
import { Colors } from './colors';

/**
 * Without `elevation` the key is left out entirely. The fixed `zIndex` means that adding a shadow
 * can also change which sibling is drawn on top.
 */
const shadow = (
  shadowColor: string,
  [width, height]: [number, number],
  shadowOpacity: number,
  shadowRadius: number,
  elevation?: number,
): ViewStyle => ({
  shadowColor,
  shadowOffset: { width, height },
  shadowOpacity,
  shadowRadius,
  ...(elevation === undefined ? {} : { elevation }),
  zIndex: 1,
});

export const Shadows = {
  shadow: shadow(Colors.BLACK, [0, 2], 0.15, 4, 4),
  darkShadow: shadow(Colors.BLACK, [0, 4], 0.2, 5, 3),
  lightShadow: shadow(Colors.BLACK, [0, 2], 0.075, 3, 3),
  lighterShadow: shadow(Colors.BLACK, [0, 1], 0.15, 1.5, 2),
  /** Casts no shadow on Android. */
  blueLightShadow: shadow(Colors.GRAY_BLUE, [0, 8], 0.2, 8),
  popoverShadow: shadow(Colors.GRAY_BLUE, [0, 0], 0.24, 14, 3),
  iosPopoverShadow: shadow(Colors.BLACK, [0, 0], 0.28, 120, 3),
};
