/*
 * Renders a text field with an optional label, floating title, icons, clear button and error
 * message. The text itself belongs to the parent: it comes in as `value` and changes go out
 * through `onChangeText`. The field's own state is just whether it has the focus, which together
 * with `value` decides where the title sits. Props that aren't handled here go straight to the
 * platform's input.
 */
import { memo, type ReactNode, type Ref, useState } from 'react';
import {
  type BlurEvent,
  type ColorValue,
  type FocusEvent,
  Keyboard,
  TextInput as PlatformInput,
  type TextInputProps as PlatformInputProps,
  type StyleProp,
  StyleSheet,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import { isAndroid, isBrowser } from '@/platform/platformInfo';
import { keepFocus } from '@/platform/screen/keepFocus';
import { Icon } from '../icons/Icon';
import type { IconNameValue } from '../icons/iconGlyphMap';
import { Colors } from '../theme/colors';
import { textStyles } from '../theme/textStyles';
import { FloatingTitle } from './FloatingTitle';
import { InputLayout, type InputType } from './InputLayout';
import { LabelInput } from './LabelInput';
import { ScaleTouchable } from './ScaleTouchable';
import { Text } from './Text';

/**
 * `style` is left out of the platform's props because here it styles the container. Use
 * `textInputStyle` for the input.
 */
export interface TextInputProps extends Omit<PlatformInputProps, 'style'> {
  /** The placeholder floats up as a small title when the field is focused or filled. */
  isDisplayTitle?: boolean;
  /**
   * Also names the field for screen readers. Without it, the trimmed placeholder is used, or
   * nothing if that is empty.
   */
  label?: string;
  labelStyle?: StyleProp<TextStyle>;
  type?: InputType;
  /**
   * Stops editing, keeps the soft keyboard closed and hides the clear button. The right icon can
   * still be pressed.
   */
  disabled?: boolean;
  /**
   * Hides the characters. Submitting dismisses the keyboard, unless the caller passes its own
   * `onSubmitEditing`, which replaces this.
   */
  password?: boolean;
  /**
   * Is also passed to the border's layout. An empty string shows no message.
   */
  errorText?: string;
  errorTextStyle?: StyleProp<TextStyle>;
  icon?: IconNameValue;
  iconSize?: number;
  iconColor?: ColorValue;
  onIconClick?: () => void;
  /** For screen readers. */
  iconLabel?: string;
  /** Shown before the right icon, and only if there is one. */
  statusText?: string;
  statusStyle?: StyleProp<TextStyle>;
  /**
   * The button appears when the field is enabled and has text.
   */
  clearIcon?: boolean;
  /**
   * Runs after `onChangeText` has received the empty string.
   */
  onClearInput?: () => void;
  iconLeft?: IconNameValue;
  /**
   * Also moves the floating title, which starts at 16 + size + 8. The default of 24 gives 48;
   * without a left icon, the title starts at 16.
   */
  iconLeftSize?: number;
  iconLeftColor?: ColorValue;
  /** Style of the container, which includes the error message. */
  style?: StyleProp<ViewStyle>;
  /** Style of the border. */
  wrapperStyle?: StyleProp<ViewStyle>;
  /**
   * Applied to the input and to the box around it, so a margin or border given here takes effect
   * twice.
   */
  textInputStyle?: StyleProp<TextStyle>;
  /**
   * Reaches the platform's input as part of `rest`, which lets callers focus it.
   */
  ref?: Ref<PlatformInput>;
}

interface InputIconProps {
  name: IconNameValue;
  size?: number;
  color?: ColorValue;
  label?: string;
  onPress?: () => void;
}

/**
 * The wrapper around `onPress` allows for a missing handler and keeps the press event from being
 * passed on.
 */
const InputIcon = ({ name, size, color, label, onPress }: InputIconProps): ReactNode => (
  <ScaleTouchable onPress={() => onPress?.()} style={styles.icon} accessibilityLabel={label}>
    <Icon name={name} size={size} color={color} />
  </ScaleTouchable>
);

export const TextInput = memo(function TextInput({
  value,
  onChangeText,
  placeholder = '',
  isDisplayTitle = true,
  label,
  labelStyle,
  type,
  disabled,
  password,
  errorText,
  errorTextStyle,
  icon,
  iconSize,
  iconColor,
  onIconClick,
  iconLabel,
  statusText,
  statusStyle,
  clearIcon,
  onClearInput,
  iconLeft,
  iconLeftSize = 24,
  iconLeftColor,
  onFocus,
  onBlur,
  style,
  wrapperStyle,
  textInputStyle,
  ...rest
}: TextInputProps) {
  // Kept here even if the parent tracks the focus too, since the border and the title depend on
  // it.
  const [isFocused, setIsFocused] = useState(false);

  // `onFocus` and `onBlur` are taken out of `rest` and called from these handlers. If they
  // replaced the handlers instead, `isFocused` would stop following the field.
  const focus = (event: FocusEvent) => {
    setIsFocused(true);
    onFocus?.(event);
  };
  const blur = (event: BlurEvent) => {
    setIsFocused(false);
    onBlur?.(event);
  };
  // The input is controlled, so clearing means asking the parent for an empty `value`. If the
  // parent ignores `onChangeText`, the text stays.
  const clear = () => {
    onChangeText?.('');
    onClearInput?.();
  };

  // With `isDisplayTitle`, the platform's placeholder stays empty, because `FloatingTitle` shows
  // the same text and the two would overlap. `rest` is spread after the defaults, so callers can
  // change for example `autoCapitalize`, but before `onFocus`, `onBlur` and `style`, which must
  // stay under this component's control. `scrollEnabled={false}` also selects the `growing` style.
  return (
    <LabelInput label={label} labelStyle={labelStyle}>
      <View style={style}>
        <InputLayout
          type={type}
          disabled={disabled}
          isFocused={isFocused}
          errorText={errorText}
          wrapperStyle={wrapperStyle}
        >
          {isDisplayTitle && (
            <FloatingTitle
              title={placeholder}
              isUp={!!value || isFocused}
              left={iconLeft ? 16 + iconLeftSize + 8 : 16}
            />
          )}
          {iconLeft && <Icon name={iconLeft} size={iconLeftSize} color={iconLeftColor} style={styles.iconLeft} />}
          <View style={[styles.box, textInputStyle as StyleProp<ViewStyle>]}>
            <PlatformInput
              value={value}
              onChangeText={onChangeText}
              placeholder={isDisplayTitle ? '' : placeholder}
              placeholderTextColor={Colors.NEUTRAL_40}
              accessibilityLabel={label || placeholder.trim() || undefined}
              autoCapitalize="none"
              allowFontScaling={false}
              selectionColor="#0066ff"
              editable={!disabled}
              showSoftInputOnFocus={!disabled}
              {...(password && {
                secureTextEntry: true,
                submitBehavior: 'submit' as const,
                onSubmitEditing: Keyboard.dismiss,
              })}
              {...rest}
              onFocus={focus}
              onBlur={blur}
              style={[
                textStyles.body2,
                styles.input,
                isDisplayTitle && styles.inputWithTitle,
                rest.scrollEnabled === false && styles.growing,
                textInputStyle,
              ]}
            />
          </View>
          {clearIcon && !disabled && !!value && (
            <View {...keepFocus} style={styles.icon}>
              <InputIcon name="basic-close" color={iconColor} label="Clear" onPress={clear} />
            </View>
          )}
          {icon && (
            <View style={styles.right}>
              {!!statusText && (
                <Text type="caption" style={statusStyle}>
                  {statusText}
                </Text>
              )}
              <InputIcon name={icon} size={iconSize} color={iconColor} label={iconLabel} onPress={onIconClick} />
            </View>
          )}
        </InputLayout>
        {!!errorText && (
          <Text type="caption" color={Colors.DANGER} accessibilityRole="alert" style={[styles.error, errorTextStyle]}>
            {errorText}
          </Text>
        )}
      </View>
    </LabelInput>
  );
});

/**
 * The right margin of `iconLeft` is the 8 in the calculation of the floating title's position, so
 * change both together.
 */
const styles = StyleSheet.create({
  icon: { alignSelf: 'center' },
  iconLeft: { alignSelf: 'center', marginRight: 8, marginBottom: 2 },
  box: { flex: 1, justifyContent: 'center' },
  // The border already shows the focus, so hide the browser's outline.
  input: { padding: 0, flexGrow: 1, outlineStyle: 'none' as 'solid' },
  // Browsers centre the text instead of aligning it to the bottom. More padding keeps it clear of the title.
  inputWithTitle: {
    textAlignVertical: 'bottom',
    paddingTop: isBrowser ? 26 : 16,
    paddingBottom: isAndroid ? 8 : 0,
  },
  // As high as the text, as on phones. By default, browsers show two lines and scroll.
  growing: { fieldSizing: 'content' } as object,
  right: { flexDirection: 'row', alignItems: 'center', marginLeft: 8 },
  error: { marginTop: 4 },
});
