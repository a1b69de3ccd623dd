/*
 * Decides which handles an annotation offers and computes the annotation that results from
 * dragging one, moving the whole, or moving a line end. Resizing takes two steps: `dragFrame`
 * works in view coordinates, and `resizeAnnotation` converts its result to page coordinates before
 * changing the element. Moves and line ends are in page coordinates from the start. The functions
 * keep no state and return the changed element to the caller.
 */
import { isImageOnly, kindOf } from '../annotations/annotationKinds';
import { styleOf } from '../annotations/annotationStyle';
import {
  boxOf,
  endsOf,
  matrixBetween,
  transformAnnotation,
  withFrameAround,
  writeBox,
  writePoints,
} from '../annotations/geometry';
import { heightOfText } from '../annotations/textBlock';
import { rotationOf, uprightBox, uprightCorner, uprightSize } from '../annotations/upright';
import { childNamed, textOf, withAttributes, type XfdfElement } from '../annotations/XfdfElement';
import type { PageInfo } from '../engine/protocol';
import { applyToBox, type Box, inverse, type Point, pageToView } from '../view/pageSpace';

/** The sides that a handle moves, in view coordinates: -1 left or top, 1 right or bottom, 0 none. */
export interface Handle {
  x: -1 | 0 | 1;
  y: -1 | 0 | 1;
}

const corners: Handle[] = [
  { x: -1, y: -1 },
  { x: 1, y: -1 },
  { x: -1, y: 1 },
  { x: 1, y: 1 },
];
const sides: Handle[] = [
  { x: 0, y: -1 },
  { x: -1, y: 0 },
  { x: 1, y: 0 },
  { x: 0, y: 1 },
];

export function canMove(element: XfdfElement) {
  const kind = kindOf(element);
  return kind !== undefined && !kind.isFixed;
}

/**
 * An unknown kind, or one without handles, gets an empty list. The arrays are shared between
 * calls, so callers must not modify them.
 */
export function handlesOf(element: XfdfElement): Handle[] {
  const handles = kindOf(element)?.handles;
  if (!handles) return [];
  return handles === 'corners' ? corners : [...corners, ...sides];
}

/**
 * In view coordinates, like the frame it limits.
 */
const minSide = 8;

/** Returns the frame after dragging a handle to `point`. Both are in view coordinates. */
export function dragFrame([left, top, right, bottom]: Box, { x, y }: Handle, point: Point, keepsShape: boolean): Box {
  // Only the dragged sides move, and they stop before they reach the opposite one. With left at
  // 100 and right at 200, dragging the left side to 197 gives 192.
  const frame: Box = [
    x < 0 ? Math.min(point.x, right - minSide) : left,
    y < 0 ? Math.min(point.y, bottom - minSide) : top,
    x > 0 ? Math.max(point.x, left + minSide) : right,
    y > 0 ? Math.max(point.y, top + minSide) : bottom,
  ];
  if (!keepsShape) return frame;
  const [width, height] = [right - left, bottom - top];
  // The larger ratio wins, so the result is never smaller than the freely dragged frame. A 100 by
  // 50 frame dragged to 150 by 60 has the ratios 1.5 and 1.2, and becomes 150 by 75.
  const scale = Math.max((frame[2] - frame[0]) / width, (frame[3] - frame[1]) / height);
  return [
    x < 0 ? right - width * scale : left,
    y < 0 ? bottom - height * scale : top,
    x < 0 ? right : left + width * scale,
    y < 0 ? bottom : top + height * scale,
  ];
}

/** `seen` is the new frame in view coordinates. */
export function resizeAnnotation(element: XfdfElement, page: PageInfo, seen: Box): XfdfElement {
  const frame = applyToBox(inverse(pageToView(page)), seen);
  if (element.name !== 'freetext' || isImageOnly(element))
    return transformAnnotation(element, matrixBetween(boxOf(element), frame));
  // Text keeps its font size; only its line breaks change.
  const rotation = rotationOf(element);
  // Measured along the text's own direction, because line breaks depend on the width that a
  // rotated text sees. The final height comes from `heightOfText`, so the written box can differ
  // from the dragged frame.
  const size = uprightSize(frame, rotation);
  const { width } = size;
  const height = heightOfText(element, textOf(childNamed(element, 'contents')), width, size.height);
  return withAttributes(element, {
    rect: writeBox(uprightBox(uprightCorner(frame, rotation), width, height, rotation)),
  });
}

export function moveAnnotation(element: XfdfElement, page: PageInfo, dx: number, dy: number): XfdfElement {
  const [left, bottom, right, top] = boxOf(element);
  // Keep at least a corner on the page. Otherwise users couldn't reach the annotation again.
  const within = (by: number, low: number, high: number, start: number, length: number) =>
    Math.max(start - high + 10, Math.min(start + length - low - 10, by));
  // For a box from 50 to 150 on a page from 0 to 600, `dx` is limited to -140 to 540. Either way,
  // 10 points stay on the page.
  const x = within(dx, left, right, page.left, page.width);
  const y = within(dy, bottom, top, page.bottom, page.height);
  return transformAnnotation(element, [1, 0, 0, 1, x, y]);
}

export function moveLineEnd(element: XfdfElement, end: 0 | 1, point: Point): XfdfElement {
  const ends = endsOf(element);
  ends[end] = point;
  const moved = withAttributes(element, { start: writePoints([ends[0]]), end: writePoints([ends[1]]) });
  // The frame must be computed again, since the old one fits the old ends. Its margin grows with
  // the line: a width of 2 gives 12.
  return withFrameAround(moved, ends, styleOf(element).width * 3 + 6);
}
