/*
 * Draws one toast and runs its life from fade-in to removal. Mounting starts the fade-in and a
 * timer; the timer, the close button and Undo all lead to the same fade-out, and `onClose` is
 * called when that ends. A sideways swipe takes another path: the toast slides off and `onClose`
 * follows without a fade. The component never unmounts itself, so the parent has to remove it in
 * `onClose`.
 */
import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react';
import { Animated, type ColorValue, PanResponder, StyleSheet, useWindowDimensions, View } from 'react-native';
import { isTablet } from '@/platform/platformInfo';
import { ToastType } from '@/services/dialogs/toastService';
import { ScaleTouchable } from '../components/ScaleTouchable';
import { Text } from '../components/Text';
import { Icon } from '../icons/Icon';
import type { IconNameValue } from '../icons/iconGlyphMap';
import { Colors } from '../theme/colors';
import { nativeDriver } from '../theme/motion';
import { Shadows } from '../theme/shadows';
import { useTabletWidth } from '../useTabletWidth';

/**
 * Milliseconds from mounting to the start of the fade-out. The fade-in counts towards it, so an
 * untouched toast calls `onClose` after about 3500 + 500 = 4000 ms.
 */
export const TOAST_DURATION = 3500;

const FADE_IN = 200;
const FADE_OUT = 500;
/** After a shorter swipe, the toast returns to its position. */
const SWIPE_THRESHOLD = 5;

interface ToastStyle {
  icon: IconNameValue;
  color: ColorValue;
  background: ColorValue;
  border: ColorValue;
}

const toastStyles: Record<ToastType, ToastStyle> = {
  [ToastType.Success]: {
    icon: 'basic-status-success',
    color: Colors.SECONDARY_90,
    background: Colors.SUCCESS_10,
    border: Colors.SUCCESS_50,
  },
  [ToastType.Info]: {
    icon: 'basic-error-red',
    color: Colors.SECONDARY_100,
    background: Colors.SECONDARY_20,
    border: Colors.SECONDARY_40,
  },
  [ToastType.Error]: {
    icon: 'basic-cancel-upload-document',
    color: Colors.PRIMARY,
    background: Colors.BG_TOAST_ERROR,
    border: Colors.BORDER_TOAST_ERROR,
  },
  [ToastType.Warning]: {
    icon: 'basic-error-red',
    color: Colors.WARNING_60,
    background: Colors.WARNING_10,
    border: Colors.WARNING,
  },
};

interface ToastItemProps {
  message: string;
  type: ToastType;
  /**
   * Drawn only if `message` is empty.
   */
  renderContent?: () => ReactNode;
  /**
   * Puts the Undo button in the place of the close button, so such a toast goes by Undo, a swipe
   * or the timer.
   */
  useUndo?: boolean;
  onUndo?: () => void;
  onClose: () => void;
}

/** Lets the user dismiss the toast by swiping sideways. */
function useSwipeAway(onSwiped: () => void) {
  const [offset] = useState(() => new Animated.Value(0));
  const { width } = useWindowDimensions();
  const leave = useEffectEvent(onSwiped);
  // The toast follows the finger for at most a quarter of the window: at a width of 400, a `dx` of
  // 250 moves it by 100.
  const follow = useEffectEvent((dx: number) => offset.setValue(Math.max(-width / 4, Math.min(dx, width / 4))));
  // Only the distance at release counts. At a width of 400, a `dx` of -30 slides the toast to -400
  // and closes it, while a `dx` of 4 brings it back to 0.
  const release = useEffectEvent((dx: number) => {
    const isSwipe = Math.abs(dx) > SWIPE_THRESHOLD;
    Animated.timing(offset, {
      toValue: isSwipe ? Math.sign(dx) * width : 0,
      duration: 150,
      useNativeDriver: nativeDriver,
    }).start(() => isSwipe && leave());
  });
  // Created once, so that a re-render doesn't replace the responder in the middle of a gesture.
  // The effect events it calls still see the current width and callback.
  const [{ panHandlers }] = useState(() =>
    PanResponder.create({
      // Claims the touch on movement, not at its start, so that the buttons still get their
      // presses. A move of 8 across and 3 down is claimed; 8 across and 10 down is not.
      onMoveShouldSetPanResponder: (_, { dx, dy }) => Math.abs(dx) > SWIPE_THRESHOLD && Math.abs(dx) > Math.abs(dy),
      onPanResponderMove: (_, { dx }) => follow(dx),
      onPanResponderRelease: (_, { dx }) => release(dx),
    }),
  );
  return { offset, handlers: panHandlers };
}

export function ToastItem({ message, type, renderContent, useUndo = false, onUndo, onClose }: ToastItemProps) {
  const toastStyle = toastStyles[type];
  const [opacity] = useState(() => new Animated.Value(0));
  // A ref, because a second press can come before the next render and must already see the change.
  const isLeaving = useRef(false);
  const { offset, handlers } = useSwipeAway(onClose);
  const tabletWidth = useTabletWidth(366);

  const close = useEffectEvent(onClose);
  // Keeps the function of the first render, so the effect below doesn't restart the timer when the
  // parent re-renders. `close` still reaches the latest `onClose`.
  const fadeOut = useRef(() => {
    if (isLeaving.current) return;
    isLeaving.current = true;
    Animated.timing(opacity, { toValue: 0, duration: FADE_OUT, useNativeDriver: nativeDriver }).start(() => close());
  }).current;

  useEffect(() => {
    Animated.timing(opacity, { toValue: 1, duration: FADE_IN, useNativeDriver: nativeDriver }).start();
    const timer = setTimeout(fadeOut, TOAST_DURATION);
    // A toast that is swiped away or removed by the parent must not start a fade later.
    return () => clearTimeout(timer);
  }, [opacity, fadeOut]);

  const undo = () => {
    // Has to come before `fadeOut`, which sets the flag. A press during the fade-out, whatever
    // started it, no longer undoes anything.
    if (!isLeaving.current) onUndo?.();
    fadeOut();
  };

  return (
    <Animated.View
      {...handlers}
      role="alert"
      accessibilityLiveRegion="polite"
      style={[
        styles.toast,
        isTablet() ? [styles.onTablet, { width: tabletWidth }] : styles.onPhone,
        { backgroundColor: toastStyle.background, borderColor: toastStyle.border },
        { opacity, transform: [{ translateX: offset }] },
      ]}
    >
      <Icon name={toastStyle.icon} color={toastStyle.color} />
      <View style={styles.content}>{message ? <Text>{message}</Text> : renderContent?.()}</View>
      {useUndo ? (
        <ScaleTouchable onPress={undo}>
          <Text type="body1" color={Colors.PRIMARY}>
            Undo
          </Text>
        </ScaleTouchable>
      ) : (
        <ScaleTouchable onPress={fadeOut} accessibilityLabel="Close">
          <Icon name="basic-close" size={20} />
        </ScaleTouchable>
      )}
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  toast: {
    ...Shadows.shadow,
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: 70,
    padding: 16,
    borderRadius: 8,
    borderWidth: 1,
    marginTop: 8,
  },
  onPhone: { marginHorizontal: 24 },
  onTablet: { maxWidth: '100%', alignSelf: 'center' },
  content: { flex: 1, marginLeft: 8, marginRight: 10 },
});
