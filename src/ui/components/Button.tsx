/*
 * Draws a pressable bar with an optional icon and label in one of several looks. `Button` picks
 * the colours from a table by `type` and passes all its props on to `ButtonIcon`, which decides
 * what icon to draw and how to space it. While loading, a spinner takes the place of both icon and
 * label.
 */
import { memo, type ReactNode } from 'react';
import {
  ActivityIndicator,
  type ColorValue,
  type LayoutChangeEvent,
  type StyleProp,
  StyleSheet,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import { Icon } from '../icons/Icon';
import type { IconNameValue } from '../icons/iconGlyphMap';
import { Colors } from '../theme/colors';
import { BUTTON_HEIGHT } from '../theme/metrics';
import { ScaleTouchable } from './ScaleTouchable';
import { Text } from './Text';

export type ButtonType = 'primary' | 'secondary' | 'transparent' | 'unnoticed' | 'borderPrimary' | 'border';

export interface ButtonProps {
  type?: ButtonType;
  /**
   * Left undefined, it gives an icon-only button without a gap. An empty string still counts as a
   * label here and keeps the gap.
   */
  label?: string;
  textStyle?: StyleProp<TextStyle>;
  disabled?: boolean;
  /**
   * Blocks presses and dims the button, just as `disabled` does, but is announced as busy.
   */
  isLoading?: boolean;
  onPress?: () => void;
  /**
   * Comes last in the list, so it overrides the look of the type and the idle state.
   */
  style?: StyleProp<ViewStyle>;
  icon?: IconNameValue;
  /**
   * Also sets the height of the box around the icon. 24 by default.
   */
  iconSize?: number;
  iconColor?: ColorValue;
  iconStyle?: StyleProp<ViewStyle>;
  /** Places the icon after the label. */
  iconRight?: boolean;
  /** Places the icon at the left edge, so that the label stays centred. */
  absoluteIcon?: boolean;
  /**
   * Takes precedence over `icon`. The result is drawn as it is, without the gap, size or position
   * used for `icon`.
   */
  customIcon?: () => ReactNode;
  underlay?: boolean;
  underlayColor?: ColorValue;
  onLayout?: (event: LayoutChangeEvent) => void;
  /** For buttons without a label. */
  accessibilityLabel?: string;
}

/**
 * `Record` makes the compiler demand an entry for each new `ButtonType`. The bar style is laid
 * over `styles.bar`, so the empty one of `border` leaves only the basic layout, and any outline
 * must come from `style`.
 */
const buttonStyles: Record<ButtonType, { bar: ViewStyle; label: ColorValue }> = {
  primary: { bar: { backgroundColor: Colors.PRIMARY }, label: Colors.WHITE },
  secondary: {
    bar: { backgroundColor: Colors.TRANSPARENT, borderWidth: 1, borderColor: Colors.SECONDARY_100 },
    label: Colors.NEUTRAL,
  },
  transparent: { bar: { backgroundColor: Colors.TRANSPARENT }, label: Colors.NEUTRAL_60 },
  unnoticed: { bar: { backgroundColor: Colors.NEUTRAL_10 }, label: Colors.NEUTRAL },
  borderPrimary: {
    bar: { backgroundColor: Colors.TRANSPARENT, borderWidth: 1, borderColor: Colors.PRIMARY },
    label: Colors.PRIMARY,
  },
  border: { bar: {}, label: Colors.SECONDARY_100 },
};

function ButtonIcon({
  label,
  icon,
  iconSize = 24,
  iconColor,
  iconStyle,
  iconRight,
  absoluteIcon,
  customIcon,
}: ButtonProps) {
  if (customIcon) return customIcon();
  if (!icon) return null;
  // The margin belongs on the side facing the label. With `iconRight`, the row is reversed, so the
  // icon lies to the right of the label and needs its margin on the left. An absolutely placed
  // icon takes no room in the row and gets no margin.
  const gap = iconRight ? styles.gapLeft : styles.gapRight;
  return (
    <View
      style={[
        { height: iconSize },
        absoluteIcon && styles.absoluteIcon,
        label !== undefined && !absoluteIcon && gap,
        iconStyle,
      ]}
    >
      <Icon name={icon} size={iconSize} color={iconColor} />
    </View>
  );
}

export const Button = memo(function Button(props: ButtonProps) {
  const { type = 'primary', label, textStyle, disabled, isLoading, onPress, style, iconRight, underlay } = props;
  // May be undefined, hence the `!!` where the accessibility state needs a boolean.
  const isIdle = disabled || isLoading;
  return (
    <ScaleTouchable
      disabled={isIdle}
      onPress={() => onPress?.()}
      onLayout={props.onLayout}
      underlay={underlay}
      underlayColor={props.underlayColor}
      accessibilityLabel={props.accessibilityLabel ?? label}
      accessibilityState={{ disabled: !!isIdle, busy: !!isLoading }}
      style={[styles.bar, buttonStyles[type].bar, isIdle && styles.idle, iconRight && styles.reversed, style]}
    >
      {isLoading ? (
        <ActivityIndicator size="small" color={Colors.WHITE} />
      ) : (
        <>
          <ButtonIcon {...props} />
          {label !== undefined && (
            <Text type="body1" numberOfLines={1} style={[{ color: buttonStyles[type].label }, textStyle]}>
              {label}
            </Text>
          )}
        </>
      )}
    </ScaleTouchable>
  );
});

/**
 * `reversed` swaps the visual order only; the icon remains the first child. `absoluteIcon` is tied
 * to the left edge, so `iconRight` does not move it.
 */
const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 8,
    height: BUTTON_HEIGHT,
  },
  idle: { opacity: 0.5 },
  reversed: { flexDirection: 'row-reverse' },
  gapLeft: { marginLeft: 8 },
  gapRight: { marginRight: 8 },
  absoluteIcon: { position: 'absolute', left: 16, zIndex: 99 },
});
