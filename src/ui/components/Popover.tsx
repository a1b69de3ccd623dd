import { type ReactNode, type RefObject, useEffect, useState } from 'react';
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
import { Layer } from '../dialogs/LayerHost';
import { Colors } from '../theme/colors';
import { nativeDriver } from '../theme/motion';
import { Shadows } from '../theme/shadows';
import { placePopover } from './placePopover';

export interface PopoverProps {
  isVisible: boolean;
  /** Asked for by a tap beside it and by the Back key. */
  onClose: () => void;
  /** The pressed control, or its place in the window. */
  anchor: RefObject<View | null> | LayoutRectangle;
  /** Where it stands if there is room; else on the other side. */
  placement?: 'below' | 'above';
  /** Space between anchor and popover, the arrow included. */
  gap?: number;
  /** No arrow without it. */
  arrow?: { width: number; height: number };
  backdropColor?: ColorValue;
  style?: StyleProp<ViewStyle>;
  accessibilityLabel?: string;
  children: ReactNode;
}

const ANIMATION_DURATION = 150;

function useAnchorRectangle(anchor: PopoverProps['anchor'], isVisible: boolean) {
  const [measured, setMeasured] = useState<LayoutRectangle>();
  const { width, height } = useWindowDimensions();
  // biome-ignore lint/correctness/useExhaustiveDependencies: a turned window moves the anchor
  useEffect(() => {
    if (!isVisible || !('current' in anchor)) return;
    anchor.current?.measureInWindow((x, y, anchorWidth, anchorHeight) =>
      setMeasured({ x, y, width: anchorWidth, height: anchorHeight }),
    );
  }, [isVisible, anchor, width, height]);
  return 'current' in anchor ? measured : anchor;
}

/** Content beside the control that opened it, above all screens and sheets. */
export function Popover({ isVisible, ...rest }: PopoverProps) {
  const anchor = useAnchorRectangle(rest.anchor, isVisible);
  if (!isVisible || !anchor) return null;
  const pressBack = () => {
    rest.onClose();
    return true;
  };
  return (
    <Layer onBack={pressBack}>
      <PopoverLayer {...rest} anchor={anchor} />
    </Layer>
  );
}

function PopoverLayer({
  onClose,
  anchor,
  placement = 'below',
  arrow,
  gap = arrow ? arrow.height : 8,
  backdropColor,
  style,
  accessibilityLabel,
  children,
}: Omit<PopoverProps, 'isVisible' | 'anchor'> & { anchor: LayoutRectangle }) {
  const window = useWindowDimensions();
  const [size, setSize] = useState<{ width: number; height: number }>();
  const [shown] = useState(() => new Animated.Value(0));
  const isMeasured = !!size;

  useEffect(() => {
    if (!isMeasured) return;
    Animated.timing(shown, { toValue: 1, duration: ANIMATION_DURATION, useNativeDriver: nativeDriver }).start();
  }, [shown, isMeasured]);

  const place = placePopover({ anchor, size: size ?? { width: 0, height: 0 }, window, gap, placement });
  const scale = shown.interpolate({ inputRange: [0, 1], outputRange: [0.95, 1] });
  return (
    <View style={StyleSheet.absoluteFill}>
      <Pressable
        accessibilityLabel="Close"
        tabIndex={-1}
        style={[StyleSheet.absoluteFill, { backgroundColor: backdropColor }]}
        onPress={onClose}
      />
      <Animated.View
        role="dialog"
        accessibilityLabel={accessibilityLabel}
        accessibilityViewIsModal
        onLayout={({ nativeEvent: { layout } }) => setSize({ width: layout.width, height: layout.height })}
        style={[
          styles.popover,
          { left: place.left, top: place.top, maxHeight: place.room, opacity: shown, transform: [{ scale }] },
        ]}
      >
        {arrow && <Arrow {...arrow} isAbove={place.isBelow} left={place.arrowLeft} />}
        <View style={[styles.card, { maxHeight: place.room }, style]}>{children}</View>
      </Animated.View>
    </View>
  );
}

interface ArrowProps {
  width: number;
  height: number;
  isAbove: boolean;
  left: number;
}

function Arrow({ width, height, isAbove, left }: ArrowProps) {
  const base = { borderLeftWidth: width / 2, borderRightWidth: width / 2, left: left - width / 2 };
  return (
    <View
      style={[
        styles.arrow,
        base,
        isAbove
          ? { top: -height, borderBottomWidth: height, borderBottomColor: Colors.WHITE }
          : { bottom: -height, borderTopWidth: height, borderTopColor: Colors.WHITE },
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
