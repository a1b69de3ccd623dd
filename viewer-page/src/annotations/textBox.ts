import type { PageInfo } from '../engine/protocol';
import { rotatedSize } from '../view/layout';
import { apply, inverse, type Point, pageToView } from '../view/pageSpace';
import { styleOf } from './annotationStyle';
import { boxOf, writeBox } from './geometry';
import { backgroundOf, heightOfText, textBlock } from './textBlock';
import { naturalWidth } from './textLayout';
import { rotationOf, uprightBox, uprightCorner, uprightSize } from './upright';
import { childNamed, textOf, withAttributes, type XfdfElement } from './XfdfElement';

const margin = 4;

export interface TextPosition {
  /** Upper left corner of the text in page coordinates. */
  corner: Point;
  /** Width at which the text wraps, if the user has set one. Otherwise the text grows up to the edge of the page. */
  width?: number;
}

export function positionOf(element: XfdfElement): TextPosition {
  const { box, width, fontSize, lines } = textBlock(element);
  const text = textOf(childNamed(element, 'contents'));
  const isWrapped = lines.length > text.split('\n').length;
  // Earlier versions measured text with the fonts of the device. Their boxes can be wider than necessary.
  const hasOwnWidth = isWrapped || backgroundOf(element).isSeen || width > naturalWidth(text, fontSize) * 1.2;
  return { corner: uprightCorner(box, rotationOf(element)), width: hasOwnWidth ? width : undefined };
}

/** Returns the text's corner and width. At the edge of the page, growing text first moves left, then wraps. */
export function roomForText(
  element: XfdfElement,
  text: string,
  { corner, width }: TextPosition,
  page: PageInfo,
): Required<TextPosition> {
  if (width !== undefined) return { corner, width };
  const fontSize = styleOf(element).width;
  const upright = { ...page, turns: rotationOf(element) };
  const size = rotatedSize(upright);
  const seen = apply(pageToView(upright), corner);
  const beside = size.width - seen.x - margin;
  const most = Math.max(beside, Math.min(size.width - 2 * margin, fontSize * 16));
  const used = Math.min(naturalWidth(text, fontSize), most);
  const moved = { x: seen.x - Math.max(0, used - beside), y: seen.y };
  return { corner: apply(inverse(pageToView(upright)), moved), width: used };
}

/** Gives the annotation a box that is large enough for its text. */
export function withTextBox(element: XfdfElement, position: TextPosition, page: PageInfo): XfdfElement {
  const rotation = rotationOf(element);
  const text = textOf(childNamed(element, 'contents'));
  const { corner, width } = roomForText(element, text, position, page);
  const height = heightOfText(element, text, width, uprightSize(boxOf(element), rotation).height);
  return withAttributes(element, { rect: writeBox(uprightBox(corner, width, height, rotation)) });
}
