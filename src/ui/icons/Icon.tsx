/*
 * Draws an icon as a character of the icon font, hidden from screen readers and unaffected by the
 * system's text size.
 */
import { memo } from 'react';
import { type ColorValue, Text, type TextProps } from 'react-native';
import { Colors } from '../theme/colors';
import { IconGlyphMap, type IconNameValue } from './iconGlyphMap';

export interface IconProps extends TextProps {
  /** With an empty name, only the icon's space is reserved. */
  name?: IconNameValue | '';
  size?: number;
  color?: ColorValue;
}

/**
 * Props in `rest` override the defaults set before them, and `style` overrides the size and color.
 */
export const Icon = memo(function Icon({ name, size = 24, color = Colors.NEUTRAL_60, style, ...rest }: IconProps) {
  return (
    <Text
      allowFontScaling={false}
      aria-hidden
      selectable={false}
      {...rest}
      style={[{ fontFamily: 'tavix-icon', fontSize: size, lineHeight: size, color }, style]}
    >
      {name ? String.fromCodePoint(IconGlyphMap[name]) : ''}
    </Text>
  );
});
