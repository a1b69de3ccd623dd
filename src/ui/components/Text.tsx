/*
 * Wraps the platform's text with the theme's styles and turns it into a link when it has an
 * `onPress`.
 */
import { memo, type Ref } from 'react';
import { type ColorValue, Text as PlatformText, type TextProps as PlatformTextProps } from 'react-native';
import { type TextType, textStyles } from '../theme/textStyles';

export interface TextProps extends PlatformTextProps {
  type?: TextType;
  color?: ColorValue;
  bold?: boolean;
  uppercase?: boolean;
  center?: boolean;
  gray?: boolean;
  italic?: boolean;
  underline?: boolean;
  ref?: Ref<PlatformText>;
}

/** Makes pressable text a link for screen readers, and for the keyboard in browsers. */
const linkProps = (onPress: () => void) => ({
  accessibilityRole: 'link' as const,
  tabIndex: 0 as const,
  // Calls the handler without a press event, so handlers passed to `Text` can't rely on getting
  // one.
  onKeyDown: ({ key }: { key: string }) => key === 'Enter' && onPress(),
});

/** Used for all text in the app. Ignores the system's font size. */
export const Text = memo(function Text({
  type = 'body2',
  color,
  bold,
  uppercase,
  center,
  gray,
  italic,
  underline,
  style,
  ...rest
}: TextProps) {
  // The link props come before `rest`, so a caller can still choose another `accessibilityRole`.
  // In the style array later entries win: the flags refine the style of `type`, and the caller's
  // `style` overrides both.
  return (
    <PlatformText
      {...(rest.onPress && linkProps(rest.onPress as () => void))}
      {...rest}
      allowFontScaling={false}
      style={[
        textStyles[type],
        !!color && { color },
        bold && textStyles.bold,
        uppercase && textStyles.uppercase,
        center && textStyles.center,
        gray && textStyles.gray,
        italic && textStyles.italic,
        underline && textStyles.underline,
        style,
      ]}
    />
  );
});
