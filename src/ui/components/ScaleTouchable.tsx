import { memo, type Ref, useMemo, useRef, useState } from 'react';
import {
  Animated,
  type ColorValue,
  type GestureResponderEvent,
  type StyleProp,
  type TouchableOpacityProps,
  type View,
  type ViewStyle,
} from 'react-native';
import { hasTransitions } from '@/platform/screen/screenTransitions';
import { Touchable } from '@/platform/screen/Touchable';
import { tapGuard } from '../dialogs/tapGuard';
import { Colors } from '../theme/colors';
import { animationDuration, nativeDriver } from '../theme/motion';

interface ScaleTouchableProps extends Omit<TouchableOpacityProps, 'style'> {
  /** Scale while pressed. */
  scale?: number;
  /** Delay before `onPress` is called, in milliseconds. Unlike with a debounce, no press is skipped. */
  debounce?: number;
  /** Also shows a background colour while pressed. Can't change after the first render. */
  underlay?: boolean;
  underlayColor?: ColorValue;
  style?: StyleProp<ViewStyle>;
  ref?: Ref<View>;
}

const AnimatedTouchable = Animated.createAnimatedComponent(Touchable);

const PRESS_DURATION = 100;
const HIT_SLOP = { top: 5, bottom: 5, left: 5, right: 5 };
const PRESSED_OPACITY = 0.75;

/** Doesn't wait in tests without animations, where the pressed state isn't visible. */
const waitForFrame = async () => {
  if (hasTransitions) await new Promise(requestAnimationFrame);
};

/**
 * Calls the handler one frame later, so that the pressed state is visible before the handler blocks the thread. Ignores
 * further presses until the handler has finished and its result is rendered.
 */
function useOnePressAtATime() {
  const isHeld = useRef(false);
  return async (act: () => unknown) => {
    if (isHeld.current) return;
    isHeld.current = true;
    try {
      await waitForFrame();
      await act();
    } catch (error) {
      // The user has declined a dialog that the handler has opened.
      if (error !== undefined) throw error;
    } finally {
      await waitForFrame();
      await waitForFrame();
      isHeld.current = false;
    }
  };
}

/** Base of almost all pressable elements. If `onPress` returns a promise, it can't be pressed until that settles. */
export const ScaleTouchable = memo(function ScaleTouchable({
  scale = 0.95,
  disabled,
  onPress,
  debounce,
  underlay = false,
  underlayColor = Colors.WHITE,
  style,
  children,
  ...rest
}: ScaleTouchableProps) {
  const [progress] = useState(() => new Animated.Value(0));
  const [isHighlight] = useState(underlay);
  const [isPressed, setIsPressed] = useState(false);
  const pressOnce = useOnePressAtATime();
  const drawnScale = useMemo(
    () => progress.interpolate({ inputRange: [0, 1], outputRange: [1, scale] }),
    [progress, scale],
  );

  const animate = (from: number, to: number) => {
    progress.setValue(from);
    Animated.timing(progress, {
      toValue: to,
      duration: animationDuration(PRESS_DURATION),
      useNativeDriver: nativeDriver,
    }).start();
  };

  const press = (event: GestureResponderEvent) =>
    pressOnce(() => {
      if (tapGuard.isBlocking.get()) return undefined;
      if (debounce) return void setTimeout(() => onPress?.(event), debounce);
      return onPress?.(event);
    });

  const pressIn = () => {
    animate(0, 1);
    if (isHighlight) setIsPressed(true);
  };

  const pressOut = () => {
    animate(1, 0);
    if (isHighlight) setIsPressed(false);
  };

  return (
    <AnimatedTouchable
      accessibilityRole="button"
      disabled={disabled}
      hitSlop={HIT_SLOP}
      activeOpacity={PRESSED_OPACITY}
      onPressIn={pressIn}
      onPressOut={pressOut}
      onPress={press}
      {...rest}
      style={[style, isPressed && { backgroundColor: underlayColor }, { transform: [{ scale: drawnScale }] }]}
    >
      {children}
    </AnimatedTouchable>
  );
});
