/*
 * Maps the names of modal animations to styles driven by one animated value. Opening and closing
 * share the same styles: a closing animation is the same movement with `shown` running back to 0.
 */
import type { Animated, ViewStyle } from 'react-native';

type AnimationKind = 'zoom' | 'fade' | 'bottom' | 'top' | 'left' | 'right';

/**
 * The names tell the direction of movement, the values the window edge where the hidden content
 * is. So `slideInUp` comes from the bottom, while `slideOutUp` leaves at the top.
 */
const animationKinds = {
  zoomIn: 'zoom',
  fadeIn: 'fade',
  slideInUp: 'bottom',
  slideInDown: 'top',
  slideInLeft: 'left',
  slideInRight: 'right',
  zoomOut: 'zoom',
  fadeOut: 'fade',
  slideOutDown: 'bottom',
  slideOutUp: 'top',
  slideOutLeft: 'left',
  slideOutRight: 'right',
} as const satisfies Record<string, AnimationKind>;

export type ModalAnimationIn = Extract<keyof typeof animationKinds, `${string}In${string}`>;
export type ModalAnimationOut = Extract<keyof typeof animationKinds, `${string}Out${string}`>;

/** Returns the animated style of the content. `shown` runs from 0 (hidden) to 1 (visible). */
export function modalAnimationStyle(
  name: ModalAnimationIn | ModalAnimationOut,
  shown: Animated.Value,
  window: { width: number; height: number },
): Animated.WithAnimatedObject<ViewStyle> {
  // In a window 800 high, `bottom` starts at 800, is at 600 when `shown` is 0.25 and ends at 0.
  const from = (hidden: number, atShown = 0) =>
    shown.interpolate({ inputRange: [0, 1], outputRange: [hidden, atShown] });
  switch (animationKinds[name]) {
    case 'zoom':
      return { opacity: shown, transform: [{ scale: from(0.3, 1) }] };
    case 'fade':
      return { opacity: shown };
    case 'bottom':
      return { transform: [{ translateY: from(window.height) }] };
    case 'top':
      return { transform: [{ translateY: from(-window.height) }] };
    case 'left':
      return { transform: [{ translateX: from(-window.width) }] };
    case 'right':
      return { transform: [{ translateX: from(window.width) }] };
  }
}
