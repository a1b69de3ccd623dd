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
import { hasTransitions } from '@/platform/screenTransitions';
import { Touchable } from '@/platform/Touchable';
import { tapGuard } from '../dialogs/tapGuard';
import { Colors } from '../theme/colors';
import { animationDuration, nativeDriver } from '../theme/motion';

interface ScaleTouchableProps extends Omit<TouchableOpacityProps, 'style'> {
  /** Size at full press. */
  scale?: number;
  /** Milliseconds before a press is handed on; none is dropped. */
  debounce?: number;
  /** Also shows a colour beneath the content while pressed; settled at the first drawing. */
  underlay?: boolean;
  underlayColor?: ColorValue;
  style?: StyleProp<ViewStyle>;
  ref?: Ref<View>;
}

const AnimatedTouchable = Animated.createAnimatedComponent(Touchable);

const PRESS_DURATION = 100;
const HIT_SLOP = { top: 5, bottom: 5, left: 5, right: 5 };
const PRESSED_OPACITY = 0.75;

/** Where tests have switched movements off, nobody looks at a press either: what it leads to is there at once. */
const waitForFrame = async () => {
  if (hasTransitions) await new Promise(requestAnimationFrame);
};

/**
 * Hands a press on a frame later, so that it is seen before its consequences take the thread. Another one counts only
 * when all that it has started is done, and drawn: until then the control doesn't show yet that it has been pressed.
 */
function useOnePressAtATime() {
  const isHeld = useRef(false);
  return async (act: () => unknown) => {
    if (isHeld.current) return;
    isHeld.current = true;
    try {
      await waitForFrame();
      await act();
    } finally {
      await waitForFrame();
      await waitForFrame();
      isHeld.current = false;
    }
  };
}

/** The surface of nearly everything that can be pressed. What `onPress` promises to do holds it until that is done. */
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
