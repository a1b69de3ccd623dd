import { ownValue } from '../ownValue';
import type { Box } from '../view/pageSpace';
import { fillOf, styleOf } from './annotationStyle';
import { hasRightToLeftText, lineOffsets, wrapText } from './textLayout';
import { rotationOf, uprightSize } from './upright';
import { childNamed, textOf, type XfdfElement } from './XfdfElement';

type TextSide = 'left' | 'center' | 'right';

const sides: Record<string, TextSide> = { left: 'left', centered: 'center', right: 'right' };

/** Free text from other programs may have a background, and a border in the colour of the text. */
export function backgroundOf(element: XfdfElement) {
  const line = Math.max(0, Number(element.attributes.width) || 0);
  return { line, fill: fillOf(element), isSeen: line > 0 || fillOf(element) !== undefined };
}

/** Lays out a free text annotation. Coordinates start at its upper left corner and point down. */
export function textBlock(element: XfdfElement, box: Box) {
  const { width, height } = uprightSize(box, rotationOf(element));
  const { line } = backgroundOf(element);
  const { color, width: fontSize } = styleOf(element);
  const words = textOf(childNamed(element, 'contents'));
  const isRightToLeft = hasRightToLeftText(words);
  const side = ownValue(sides, element.attributes.justification ?? '') ?? (isRightToLeft ? 'right' : 'left');
  const x = { left: line, center: width / 2, right: width - line }[side];
  const { step, first } = lineOffsets(fontSize);
  const lines = wrapText(words, width - 2 * line, fontSize).map((text, index) => ({
    text: text.trimEnd(),
    y: line + first + index * step,
  }));
  return { width, height, color, fontSize, isRightToLeft, side, x, lines };
}

/** Returns the height that the text needs. A larger box keeps its height if it has a visible background or border. */
export function heightOfText(element: XfdfElement, text: string, width: number, present: number): number {
  const { line, isSeen } = backgroundOf(element);
  const fontSize = styleOf(element).width;
  const needed = wrapText(text, width - 2 * line, fontSize).length * lineOffsets(fontSize).step + 2 * line;
  return isSeen ? Math.max(needed, present) : needed;
}
