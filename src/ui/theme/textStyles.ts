/*
 * Combines the families and sizes from `FONTS` with line heights into complete text types, and
 * adds small modifiers that change one property each. Both groups end up in a single style sheet,
 * while the type names are also exported as a union and as a list.
 */
import { StyleSheet, type TextStyle } from 'react-native';
import { Colors } from './colors';
import { FONTS } from './fonts';

const { FAMILY, SIZE } = FONTS;

/**
 * Every type sets a colour, so a modifier such as `gray` only works if it comes after the type in
 * a style array.
 */
const textStyle = (fontFamily: string, fontSize: number, lineHeight: number): TextStyle => ({
  fontFamily,
  fontSize,
  lineHeight,
  color: Colors.NEUTRAL,
});

/** Each weight is a separate font family, so no style sets `fontWeight`. */
const types = {
  h1: textStyle(FAMILY.AXIFOMA_BOLD, SIZE.h1, 56),
  h2: textStyle(FAMILY.AXIFOMA_SEMIBOLD, SIZE.h2, 48),
  h3: textStyle(FAMILY.AXIFOMA_SEMIBOLD, SIZE.h3, 36),
  h4: textStyle(FAMILY.AXIFOMA_SEMIBOLD, SIZE.h4, 32),
  h4_normal: textStyle(FAMILY.AXIFOMA_BOOK, SIZE.h4, 32),
  h5: textStyle(FAMILY.AXIFOMA_SEMIBOLD, SIZE.h5, 32),
  h5_normal: textStyle(FAMILY.AXIFOMA_BOOK, SIZE.h5, 32),
  body1: textStyle(FAMILY.AXIFOMA_MEDIUM, SIZE.body1, 24),
  body1_normal: textStyle(FAMILY.AXIFOMA_BOOK, SIZE.body1, 24),
  body1_medium: textStyle(FAMILY.AXIFOMA_MEDIUM, SIZE.body1, 20),
  body1_semiBold: textStyle(FAMILY.AXIFOMA_SEMIBOLD, SIZE.body1, 24),
  body2: textStyle(FAMILY.AXIFOMA_BOOK, SIZE.body2, 20),
  body2_medium: textStyle(FAMILY.AXIFOMA_MEDIUM, SIZE.body2, 20),
  body2_semiBold: textStyle(FAMILY.AXIFOMA_SEMIBOLD, SIZE.body2, 20),
  caption: textStyle(FAMILY.AXIFOMA_MEDIUM, SIZE.caption, 20),
  caption2: textStyle(FAMILY.AXIFOMA_MEDIUM, SIZE.caption2, 20),
  caption_normal: textStyle(FAMILY.AXIFOMA_BOOK, SIZE.caption, 20),
  caption_semiBold: textStyle(FAMILY.AXIFOMA_SEMIBOLD, SIZE.caption, 20),
  caption2_semiBold: textStyle(FAMILY.AXIFOMA_SEMIBOLD, SIZE.caption2, 20),
  small: textStyle(FAMILY.AXIFOMA_MEDIUM, SIZE.small, 12),
  small_semiBold: textStyle(FAMILY.AXIFOMA_MEDIUM, SIZE.small, 12),
  small2_semiBold: textStyle(FAMILY.AXIFOMA_SEMIBOLD, SIZE.small2, 12),
} satisfies Record<string, TextStyle>;

/**
 * `bold` and `italic` both replace `fontFamily`. Together they don't add up: the later one wins,
 * and the weight of the type is lost too.
 */
const modifiers = {
  bold: { fontFamily: FAMILY.AXIFOMA_BOLD },
  uppercase: { textTransform: 'uppercase' },
  center: { textAlign: 'center' },
  gray: { color: Colors.NEUTRAL_60 },
  italic: { fontFamily: FAMILY.AXIFORMA_ITALIC },
  underline: { textDecorationLine: 'underline' },
} satisfies Record<string, TextStyle>;

/**
 * Covers the types only. Modifiers are not valid values.
 */
export type TextType = keyof typeof types;
/**
 * `Object.keys` returns plain strings, hence the cast.
 */
export const textTypes = Object.keys(types) as TextType[];

/**
 * The modifiers are spread last, so one named like a type would silently replace it. Keep the
 * names distinct.
 */
export const textStyles = StyleSheet.create({ ...types, ...modifiers });
