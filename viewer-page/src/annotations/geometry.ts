/*
 * Reads and writes the coordinates that XFDF stores as text in attributes and child elements. The
 * readers turn the text into points and boxes and skip what they can't use; the writers round and
 * join the numbers again. `transformAnnotation` combines both to move all coordinates of an
 * annotation with one matrix, which `matrixBetween` can supply.
 */
import { apply, type Box, boxAround, inflate, type Matrix, type Point } from '../view/pageSpace';
import {
  childNamed,
  childrenNamed,
  makeElement,
  textOf,
  withAttributes,
  withChild,
  type XfdfElement,
} from './XfdfElement';

/**
 * Three decimals keep the text short: 1.23456 becomes "1.235".
 */
const writeNumber = (value: number) => String(Math.round(value * 1000) / 1000);

/** Commands contain rounded numbers. */
export const isNearly = (a: number, b: number) => Math.abs(a - b) < 0.05;

/**
 * Commas, semicolons and white space all separate numbers, so one function reads every list.
 * Pieces that aren't finite numbers are dropped, and later numbers move up: "1,x,3" gives 1 and 3.
 */
export function readNumbers(text: string | undefined): number[] {
  return (text ?? '')
    .split(/[\s,;]+/)
    .filter(Boolean)
    .map(Number)
    .filter(Number.isFinite);
}

/**
 * A last number without a partner is ignored.
 */
function readPoints(text: string | undefined): Point[] {
  const numbers = readNumbers(text);
  return Array.from({ length: Math.floor(numbers.length / 2) }, (_, index) => ({
    x: numbers[index * 2],
    y: numbers[index * 2 + 1],
  }));
}

/**
 * Strokes and vertices separate their points by semicolons; `coords` and `callout` need commas
 * throughout.
 */
export const writePoints = (points: Point[], between = ';') =>
  points.map(({ x, y }) => `${writeNumber(x)},${writeNumber(y)}`).join(between);

export function writeBox(box: Box) {
  return box.map(writeNumber).join(',');
}

/** Returns left, bottom, right and top, whichever two corners `rect` contains. */
export function boxOf(element: XfdfElement): Box {
  const corners = readPoints(element.attributes.rect);
  // Anything but exactly two corners gives an empty box at the origin.
  return corners.length === 2 ? boxAround(corners) : [0, 0, 0, 0];
}

/** Four corners for each line of text: top left, top right, bottom left, bottom right. */
export function quadsOf(element: XfdfElement): Point[][] {
  const points = readPoints(element.attributes.coords);
  return Array.from({ length: Math.floor(points.length / 4) }, (_, index) => points.slice(index * 4, index * 4 + 4));
}

export function strokesOf(element: XfdfElement): Point[][] {
  const list = childNamed(element, 'inklist');
  return list ? childrenNamed(list, 'gesture').map((gesture) => readPoints(textOf(gesture))) : [];
}

export function verticesOf(element: XfdfElement): Point[] {
  // The text of the child element takes precedence over the attribute.
  return readPoints(textOf(childNamed(element, 'vertices')) || element.attributes.vertices);
}

/** Without valid end points, the line is the diagonal of its frame. */
export function endsOf(element: XfdfElement): Point[] {
  const { start, end } = element.attributes;
  // An end without a complete point is undefined and filtered out, so a single valid end isn't
  // used either.
  const ends = [readPoints(start)[0], readPoints(end)[0]].filter(Boolean);
  const [left, bottom, right, top] = boxOf(element);
  return ends.length === 2
    ? ends
    : [
        { x: left, y: bottom },
        { x: right, y: top },
      ];
}

export const pointsOfLines = (element: XfdfElement): Point[] => [
  ...(element.name === 'line' ? endsOf(element) : []),
  ...verticesOf(element),
  ...strokesOf(element).flat(),
];

/**
 * Sets the frame together with the quads, so that the two can't disagree.
 */
export const withQuads = (element: XfdfElement, quads: Point[][]) =>
  withAttributes(element, { coords: writePoints(quads.flat(), ','), rect: writeBox(boxAround(quads.flat())) });

export function withStrokes(element: XfdfElement, strokes: Point[][]) {
  const gestures = strokes.map((stroke) => makeElement('gesture', {}, writePoints(stroke)));
  return withChild(element, 'inklist', makeElement('inklist', {}, ...gestures));
}

/** `margin` must cover the line width and the line endings. */
export function withFrameAround(element: XfdfElement, points: Point[], margin: number): XfdfElement {
  return withAttributes(element, { rect: writeBox(inflate(boxAround(points), margin)) });
}

export function transformAnnotation(element: XfdfElement, matrix: Matrix): XfdfElement {
  const move = (point: Point) => apply(matrix, point);
  // The frame is the box around the moved corners, so its sides stay parallel to the page even if
  // the matrix rotates.
  const changes: Record<string, string> = { rect: writeBox(boxAround(readPoints(element.attributes.rect).map(move))) };
  for (const name of ['coords', 'callout']) {
    const text = element.attributes[name];
    if (text) changes[name] = writePoints(readPoints(text).map(move), ',');
  }
  // Only ends that exist are written, so a line without them keeps following the diagonal of its
  // frame.
  for (const name of ['start', 'end']) {
    const [point] = readPoints(element.attributes[name]);
    if (point) changes[name] = writePoints([move(point)]);
  }
  // Strokes and vertices are child elements, so they are replaced after the attributes. Their
  // points are read from the original element and moved once.
  const moved = withAttributes(element, changes);
  const strokes = strokesOf(element);
  const vertices = childNamed(element, 'vertices');
  const withLines =
    strokes.length > 0
      ? withStrokes(
          moved,
          strokes.map((stroke) => stroke.map(move)),
        )
      : moved;
  return vertices
    ? withChild(withLines, 'vertices', makeElement('vertices', {}, writePoints(readPoints(textOf(vertices)).map(move))))
    : withLines;
}

/** Returns the matrix that moves and scales `from` to `to`. */
export function matrixBetween(from: Box, to: Box): Matrix {
  const scale = (index: number) => {
    const [before, after] = [from, to].map((box) => box[index + 2] - box[index]);
    // A side of length 0 can't be scaled, and a difference within the rounding of commands
    // shouldn't stretch the annotation.
    return before === 0 || isNearly(before, after) ? 1 : after / before;
  };
  const [x, y] = [scale(0), scale(1)];
  // The offset makes up for scaling around the origin. From 10, 10, 60, 60 to 20, 10, 120, 60, the
  // x scale is 2 and the offset 20 - 10 * 2 = 0, so 10 moves to 20 and 60 to 120.
  return [x, 0, 0, y, to[0] - from[0] * x, to[1] - from[1] * y];
}
