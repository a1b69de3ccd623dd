/*
 * Places content beside an anchor once two measurements are known: the anchor's rectangle and the
 * popover's own size. `Popover` mounts `OpenPopover` only while visible, so closing removes it at
 * once and discards its state, and the next opening measures afresh. `OpenPopover` resolves the
 * anchor and puts `PopoverLayer` into a portal. The layer first renders at zero opacity, stores
 * its size from `onLayout`, then renders again at the final position and fades in.
 */
import { type ReactNode, useEffect, useState } from 'react';
import {
  Animated,
  type ColorValue,
  type LayoutRectangle,
  Pressable,
  type StyleProp,
  StyleSheet,
  useWindowDimensions,
  View,
  type ViewStyle,
} from 'react-native';
import { Portal } from '../dialogs/PortalHost';
import { tapGuard } from '../dialogs/tapGuard';
import { Colors } from '../theme/colors';
import { animationDuration, nativeDriver } from '../theme/motion';
import { Shadows } from '../theme/shadows';
import { type PopoverAlign, positionPopover } from './positionPopover';
import { type Anchor, useAnchorRectangle } from './useAnchorRectangle';

interface PopoverProps {
  isVisible: boolean;
  /** Called by a tap outside the popover and by the Back key. */
  onClose: () => void;
  /** The control that opened the popover, or its position in the window. */
  anchor: Anchor;
  /** Preferred side. If the popover doesn't fit there, the side with more room is used. */
  placement?: 'below' | 'above';
  align?: PopoverAlign;
  /** Distance between anchor and popover, including the arrow. */
  gap?: number;
  /** Without it, there is no arrow. */
  arrow?: { width: number; height: number; color?: ColorValue };
  backdropColor?: ColorValue;
  style?: StyleProp<ViewStyle>;
  accessibilityLabel?: string;
  children: ReactNode;
}

const ANIMATION_DURATION = 150;

/** Shows content next to the control that opened it, on top of all screens and sheets. */
export const Popover = ({ isVisible, ...rest }: PopoverProps) => isVisible && <OpenPopover {...rest} />;

function OpenPopover(props: Omit<PopoverProps, 'isVisible'>) {
  const anchor = useAnchorRectangle(props.anchor);
  // Runs once per opening, even while the anchor is still unknown, because the hook comes before
  // the early return below. The cleanup runs when the popover closes or its parent unmounts.
  useEffect(() => {
    tapGuard.blockSlowDoubleTap();
    return () => tapGuard.block();
  }, []);
  if (!anchor) return null;
  const pressBack = () => {
    props.onClose();
    return true;
  };
  return (
    <Portal onBack={pressBack}>
      <PopoverLayer {...props} anchor={anchor} />
    </Portal>
  );
}

/**
 * The default gap equals the arrow's height, because the arrow sticks out of the card by exactly
 * that much. An arrow 6 high therefore fills a gap of 6.
 */
function PopoverLayer({
  onClose,
  anchor,
  placement = 'below',
  align,
  arrow,
  gap = arrow ? arrow.height : 8,
  backdropColor,
  style,
  accessibilityLabel,
  children,
}: Omit<PopoverProps, 'isVisible' | 'anchor'> & { anchor: LayoutRectangle }) {
  const window = useWindowDimensions();
  // Undefined until the first `onLayout`. Until then, the position is computed for a size of zero
  // and is only provisional.
  const [size, setSize] = useState<{ width: number; height: number }>();
  const [shown] = useState(() => new Animated.Value(0));
  const isMeasured = !!size;

  // Depends on `isMeasured` and not on `size`, so that content that changes its size later moves
  // the popover without restarting the fade. Before this runs, `shown` is 0, which hides the
  // provisional position.
  useEffect(() => {
    if (!isMeasured) return;
    Animated.timing(shown, {
      toValue: 1,
      duration: animationDuration(ANIMATION_DURATION),
      useNativeDriver: nativeDriver,
    }).start();
  }, [shown, isMeasured]);

  const position = positionPopover({ anchor, size: size ?? { width: 0, height: 0 }, window, gap, placement, align });
  // First render without a limit. Otherwise the popover would always seem to fit on the preferred side.
  const maxHeight = size && position.room;
  const scale = shown.interpolate({ inputRange: [0, 1], outputRange: [0.95, 1] });
  return (
    <View style={StyleSheet.absoluteFill}>
      <Pressable
        accessibilityLabel="Close"
        tabIndex={-1}
        style={[StyleSheet.absoluteFill, { backgroundColor: backdropColor }]}
        onPress={() => onClose()}
      />
      <Animated.View
        role="dialog"
        accessibilityLabel={accessibilityLabel}
        accessibilityViewIsModal
        onLayout={({ nativeEvent: { layout } }) => setSize({ width: layout.width, height: layout.height })}
        style={[
          styles.popover,
          { left: position.left, top: position.top, maxHeight, opacity: shown, transform: [{ scale }] },
        ]}
      >
        {arrow && <Arrow {...arrow} isAbove={position.isBelow} left={position.arrowLeft} />}
        <View style={[styles.card, { maxHeight }, style]}>{children}</View>
      </Animated.View>
    </View>
  );
}

interface ArrowProps {
  width: number;
  height: number;
  color?: ColorValue;
  isAbove: boolean;
  left: number;
}

/**
 * Draws a triangle from the borders of an empty box: the side borders are transparent, and the
 * coloured one forms the base at the card's edge. With a width of 12 and `left` 50, the box starts
 * at 44, so the tip is at 50.
 */
function Arrow({ width, height, color = Colors.WHITE, isAbove, left }: ArrowProps) {
  const base = { borderLeftWidth: width / 2, borderRightWidth: width / 2, left: left - width / 2 };
  return (
    <View
      style={[
        styles.arrow,
        base,
        isAbove
          ? { top: -height, borderBottomWidth: height, borderBottomColor: color }
          : { bottom: -height, borderTopWidth: height, borderTopColor: color },
      ]}
    />
  );
}

const styles = StyleSheet.create({
  popover: { position: 'absolute' },
  card: { ...Shadows.popoverShadow, backgroundColor: Colors.WHITE, borderRadius: 8 },
  arrow: {
    position: 'absolute',
    width: 0,
    height: 0,
    borderLeftColor: Colors.TRANSPARENT,
    borderRightColor: Colors.TRANSPARENT,
    zIndex: 2,
  },
});
