/*
 * Maps between the XFDF form of an annotation and one flat style of color, width and opacity.
 * `styleOf` reads the style and replaces missing or unusable values, and `withStyle` writes it
 * back. Free text is the special case: its color and font size can come from an attribute, the
 * default style or the default appearance, so each reader has an order of preference and
 * `withStyle` writes all of these places together.
 */
import { maxPageSize } from './annotationLimits';
import { childNamed, makeElement, textOf, withAttributes, withChild, type XfdfElement } from './XfdfElement';

export interface AnnotationStyle {
  /**
   * A number sign and six hexadecimal digits, because `withStyle` cuts out the digit pairs by
   * position.
   */
  color: string;
  /** Font size of text. */
  width: number;
  opacity: number;
}

/** A part of the style that users can change. */
export type StyleControl = 'color' | 'width' | 'fontSize' | 'opacity';

const sixDigits = /^#?([0-9a-f]{6})$/i;

/**
 * Accepts six digits with or without the number sign, so "ff8000" becomes "#FF8000". Anything
 * else, such as a three-digit color, gives undefined, which lets callers go on to their next
 * source.
 */
export function readColor(text: string | undefined): string | undefined {
  const digits = sixDigits.exec(text?.trim() ?? '')?.[1];
  return digits && `#${digits.toUpperCase()}`;
}

const numberOr = (text: string | undefined, other: number) => {
  const value = Number.parseFloat(text ?? '');
  return Number.isFinite(value) ? value : other;
};

export function styleOf(element: XfdfElement): AnnotationStyle {
  const { color, width, opacity } = element.attributes;
  return {
    color: (element.name === 'freetext' ? textColorOf(element) : readColor(color)) ?? '#000000',
    width: element.name === 'freetext' ? fontSizeOf(element) : Math.max(0, numberOr(width, 1)),
    opacity: Math.min(1, Math.max(0, numberOr(opacity, 1))),
  };
}

/**
 * The attribute wins over the default style, and the appearance string is only read if neither
 * holds a valid color.
 */
export function textColorOf(element: XfdfElement): string | undefined {
  const styled = /color:\s*(#[0-9a-f]{6})/i.exec(textOf(childNamed(element, 'defaultstyle')))?.[1];
  return readColor(element.attributes.TextColor) ?? readColor(styled) ?? colorOfAppearance(element);
}

/** Reads the default appearance string, such as "1 0 0 rg /Helv 12 Tf". */
function colorOfAppearance(element: XfdfElement): string | undefined {
  // The lookbehind keeps a match from starting in the middle of a number.
  const parts = /(?<![\d.])([\d.]+)\s+([\d.]+)\s+([\d.]+)\s+rg/.exec(textOf(childNamed(element, 'defaultappearance')));
  if (!parts) return undefined;
  // Each part from 0 to 1 becomes two hexadecimal digits: 0.5 gives 128, which is "80". Values
  // above 1 count as 1, and unreadable ones such as "1.2.3" as 0.
  const digits = parts.slice(1).map((part) =>
    Math.round(Math.min(1, +part || 0) * 255)
      .toString(16)
      .padStart(2, '0'),
  );
  return `#${digits.join('').toUpperCase()}`;
}

export function explicitFontSize(element: XfdfElement): number | undefined {
  const stated =
    /(?<![\d.])([\d.]+)\s+Tf/.exec(textOf(childNamed(element, 'defaultappearance'))) ??
    /(?<![\d.])([\d.]+)\s*pt/.exec(textOf(childNamed(element, 'defaultstyle')));
  // A missing, unreadable or zero size becomes undefined, so that `fontSizeOf` can fall back to
  // 14.
  return Number(stated?.[1]) || undefined;
}

const fontSizeOf = (element: XfdfElement) => Math.min(maxPageSize, Math.max(1, explicitFontSize(element) ?? 14));

export const fillOf = ({ attributes }: XfdfElement) => readColor(attributes['interior-color']);

export function withStyle(element: XfdfElement, { color, width, opacity }: AnnotationStyle): XfdfElement {
  if (element.name !== 'freetext') {
    const hasWidth = !['highlight', 'text', 'stamp'].includes(element.name);
    return withAttributes(element, { color, opacity: String(opacity), ...(hasWidth && { width: String(width) }) });
  }
  // Parts from 0 to 1 with three decimals: "#FF8000" gives 1, 0.502 and 0. That is precise enough
  // for `colorOfAppearance` to get the same digits back.
  const parts = [1, 3, 5].map(
    (start) => Math.round((Number.parseInt(color.slice(start, start + 2), 16) / 255) * 1000) / 1000,
  );
  const appearance = makeElement('defaultappearance', {}, `${parts.join(' ')} rg /Helv ${width} Tf`);
  const style = makeElement('defaultstyle', {}, `font: Helvetica ${width}pt;color:${color};`);
  const colored = withAttributes(element, { TextColor: color, opacity: String(opacity) });
  return withChild(withChild(colored, 'defaultappearance', appearance), 'defaultstyle', style);
}
