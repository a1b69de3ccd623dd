/*
 * Draws a checkbox with its label or custom content in front of it. The whole line is one touch
 * target, so tapping the text toggles the value as well. It keeps no state: the tick, the box
 * style and the accessibility state all follow `value`.
 */
import { memo, type ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Touchable } from '@/platform/screen/Touchable';
import { Icon } from '../icons/Icon';
import type { IconNameValue } from '../icons/iconGlyphMap';
import { Colors } from '../theme/colors';
import { Text, type TextProps } from './Text';

interface CheckBoxProps {
  /**
   * Counts as true if omitted, so an unchecked box needs an explicit false.
   */
  value?: boolean;
  onChange?: (value: boolean) => void;
  /**
   * Also read out by screen readers unless `accessibilityLabel` is given.
   */
  label?: string;
  /** Replaces the label. */
  children?: ReactNode;
  labelProps?: TextProps;
  disabled?: boolean;
  icon?: IconNameValue;
  iconSize?: number;
  /**
   * Width and height are applied after the box styles, so this wins over a size set in
   * `checkBoxStyle`.
   */
  checkBoxSize?: number;
  activeOpacity?: number;
  style?: StyleProp<ViewStyle>;
  checkBoxStyle?: StyleProp<ViewStyle>;
  activeCheckBoxStyle?: StyleProp<ViewStyle>;
  inactiveCheckBoxStyle?: StyleProp<ViewStyle>;
  /** For checkboxes without a label. */
  accessibilityLabel?: string;
}

/**
 * With the default box of 24, the touch area is at least 24 + 10 + 10 = 44 points high.
 */
const HIT_SLOP = { top: 10, bottom: 10, left: 10, right: 10 };

/** Controlled: `onChange` receives the opposite value, but the checkbox only changes with `value`. */
export const CheckBox = memo(function CheckBox({
  value = true,
  onChange,
  label,
  children,
  labelProps,
  disabled,
  icon = 'basic-checkbox',
  iconSize = 16,
  checkBoxSize = 24,
  activeOpacity = 0.8,
  style,
  checkBoxStyle,
  activeCheckBoxStyle = styles.active,
  inactiveCheckBoxStyle = styles.inactive,
  accessibilityLabel = label,
}: CheckBoxProps) {
  // `children` replaces the label unless it is null or undefined. The `!!` keeps an empty label
  // from being rendered as a bare string, which React Native does not allow outside a text
  // element.
  return (
    <Touchable
      accessibilityRole="checkbox"
      accessibilityState={{ checked: !!value, disabled }}
      aria-checked={!!value}
      accessibilityLabel={accessibilityLabel}
      activeOpacity={activeOpacity}
      disabled={disabled}
      hitSlop={HIT_SLOP}
      onPress={() => onChange?.(!value)}
      style={[styles.line, style]}
    >
      {children ??
        (!!label && (
          <Text {...labelProps} style={[styles.label, labelProps?.style]}>
            {label}
          </Text>
        ))}
      <View
        style={[
          styles.box,
          checkBoxStyle,
          value ? activeCheckBoxStyle : inactiveCheckBoxStyle,
          { width: checkBoxSize, height: checkBoxSize },
        ]}
      >
        {!!value && <Icon name={icon} size={iconSize} color={Colors.WHITE} />}
      </View>
    </Touchable>
  );
});

/**
 * `label` takes up the free width, which pushes the box to the end of the line. Only the inactive
 * box has a border, but the fixed width and height include it, so toggling does not shift the
 * layout.
 */
const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', borderRadius: 4 },
  label: { flex: 1, marginHorizontal: 10 },
  box: { borderRadius: 4, alignItems: 'center', justifyContent: 'center' },
  active: { backgroundColor: Colors.SECONDARY_100 },
  inactive: { borderWidth: 1.5, borderColor: Colors.NEUTRAL_30, backgroundColor: Colors.WHITE },
});
