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

/** All text of the app: a named style that never follows the system's text size. */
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
  return (
    <PlatformText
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
