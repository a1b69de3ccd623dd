import type { TextBlock } from '../engine/protocol';
import { ownValue } from '../ownValue';
import { apply } from '../view/pageSpace';
import { fillOf, styleOf } from './annotationStyle';
import { isInFont } from './characterWidths';
import { boxOf } from './geometry';
import { hasRightToLeftText, lineOffsets, wrapText } from './textLayout';
import { rotationOf, uprightBox, uprightMatrix, uprightSize } from './upright';
import { childNamed, textOf, type XfdfElement } from './XfdfElement';

const sides: Record<string, TextBlock['side']> = { left: 'left', centered: 'center', right: 'right' };

/** Free text from other programs may have a background, and a border in the colour of the text. */
export function backgroundOf(element: XfdfElement) {
  const line = Math.max(0, Number(element.attributes.width) || 0);
  return { line, fill: fillOf(element), isSeen: line > 0 || fillOf(element) !== undefined };
}

/**
 * Returns the width at which the text has as many lines as its author saw. Earlier versions measured it with the fonts
 * of the author's device, which can be narrower.
 */
function widthForLines(text: string, width: number, fontSize: number, lineCount: number): number {
  const fits = (room: number) => wrapText(text, room, fontSize).length <= lineCount;
  // The widths of characters that the font lacks are only estimates.
  if (fits(width) || !fits(width * (isInFont(text) ? 1.2 : 2))) return width;
  let wider = width;
  while (!fits(wider)) wider *= 1.01;
  return wider;
}

/** The only layout of a free text annotation. The viewer and saved files draw exactly this. */
export function textBlock(element: XfdfElement): TextBlock {
  const rect = boxOf(element);
  const rotation = rotationOf(element);
  const stated = uprightSize(rect, rotation);
  const { line: border, fill } = backgroundOf(element);
  const { color, opacity, width: fontSize } = styleOf(element);
  const { step, first } = lineOffsets(fontSize);
  const text = textOf(childNamed(element, 'contents'));
  const lineCount = Math.ceil((stated.height - 2 * border) / step - 0.1);
  const wrapWidth = widthForLines(text, stated.width - 2 * border, fontSize, lineCount);
  const lines = wrapText(text, wrapWidth, fontSize).map((line, index) => ({
    text: line.trimEnd(),
    y: border + first + index * step,
  }));

  const maxLineWidth = isInFont(text) ? wrapWidth : stated.width - 2 * border;
  const width = maxLineWidth + 2 * border;
  const height = Math.max(stated.height, lines.length * step + 2 * border);
  const isRightToLeft = hasRightToLeftText(text);
  const side = ownValue(sides, element.attributes.justification ?? '') ?? (isRightToLeft ? 'right' : 'left');
  const shift = { left: 0, center: (stated.width - width) / 2, right: stated.width - width }[side];
  const corner = apply(uprightMatrix(rect, rotation), { x: shift, y: 0 });
  const box = uprightBox(corner, width, height, rotation);
  const x = { left: border, center: width / 2, right: width - border }[side];
  const style = { border, fill, color, opacity, fontSize };
  return { ...style, box, rotation, width, height, isRightToLeft, side, x, lines, maxLineWidth };
}

/** Returns the height that the text needs. A larger box keeps its height if it has a visible background or border. */
export function heightOfText(element: XfdfElement, text: string, width: number, present: number): number {
  const { line, isSeen } = backgroundOf(element);
  const fontSize = styleOf(element).width;
  const needed = wrapText(text, width - 2 * line, fontSize).length * lineOffsets(fontSize).step + 2 * line;
  return isSeen ? Math.max(needed, present) : needed;
}
