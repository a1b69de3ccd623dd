/*
 * Draws the frame of a text field around its children, as a full box or as a line at the bottom.
 * It holds no state: the caller says whether the field is focused, disabled or in error, and the
 * frame picks its styles from that.
 */
import { memo, type ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Colors } from '../theme/colors';
import { TEXT_INPUT_HEIGHT } from '../theme/metrics';

/**
 * Each value is also the name of a style below, and of another one with `_disabled` appended, so a
 * new type needs both.
 */
export type InputType = 'normal' | 'borderBottom';

interface InputLayoutProps {
  type?: InputType;
  disabled?: boolean;
  isFocused?: boolean;
  /**
   * Only changes the border's colour, as the text itself isn't drawn here. An empty string counts
   * as no error.
   */
  errorText?: string;
  wrapperStyle?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/** Border of a text field. The error style overrides `wrapperStyle`, which overrides the focus style. */
export const InputLayout = memo(function InputLayout({
  type = 'normal',
  disabled,
  isFocused,
  errorText,
  wrapperStyle,
  children,
}: InputLayoutProps) {
  return (
    <View
      style={[
        styles.line,
        styles[type],
        disabled && styles[`${type}_disabled`],
        isFocused && styles.focused,
        wrapperStyle,
        !!errorText && styles.error,
      ]}
    >
      {children}
    </View>
  );
});

/**
 * `focused` and `error` set both colours because `borderBottomColor` takes precedence over
 * `borderColor` at the bottom edge. With `borderColor` alone, the `borderBottom` type would keep
 * its normal line.
 */
const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'stretch', alignSelf: 'stretch' },
  normal: {
    borderWidth: 1,
    borderColor: Colors.NEUTRAL_40,
    backgroundColor: Colors.WHITE,
    borderRadius: 8,
    paddingHorizontal: 16,
    height: TEXT_INPUT_HEIGHT,
  },
  borderBottom: { borderBottomWidth: 1, borderBottomColor: Colors.NEUTRAL_20, paddingTop: 16, paddingBottom: 8 },
  normal_disabled: { borderColor: Colors.NEUTRAL_20, backgroundColor: Colors.NEUTRAL_20 },
  borderBottom_disabled: {
    borderColor: Colors.NEUTRAL_20,
    borderBottomColor: Colors.NEUTRAL_20,
    backgroundColor: Colors.NEUTRAL_20,
  },
  focused: { borderColor: Colors.SECONDARY_50, borderBottomColor: Colors.SECONDARY_50 },
  error: { borderColor: Colors.DANGER, borderBottomColor: Colors.DANGER },
});
