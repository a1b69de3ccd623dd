/** Clockwise rotation in quarter turns. */
export type Turns = 0 | 1 | 2 | 3;

/** Visible area of a page in the PDF file, in points and before rotation. */
export interface PageFrame {
  left: number;
  bottom: number;
  width: number;
  height: number;
  turns: Turns;
}

/** A point in page coordinates: in points, with x to the right and y upwards. */
export interface Point {
  x: number;
  y: number;
}

/** Transformation matrix `[a b c d e f]`, as in SVG and PDF. */
export type Matrix = [number, number, number, number, number, number];

/** Returns the matrix from page coordinates to view coordinates: rotated, with y downwards, still in points. */
export function pageToView({ left, bottom, width, height, turns }: PageFrame): Matrix {
  const right = left + width;
  const top = bottom + height;
  switch (turns) {
    case 0:
      return [1, 0, 0, -1, -left, top];
    case 1:
      return [0, 1, 1, 0, -bottom, -left];
    case 2:
      return [-1, 0, 0, 1, right, -bottom];
    case 3:
      return [0, -1, -1, 0, top, right];
  }
}

export function apply([a, b, c, d, e, f]: Matrix, { x, y }: Point): Point {
  return { x: a * x + c * y + e, y: b * x + d * y + f };
}

export function inverse([a, b, c, d, e, f]: Matrix): Matrix {
  const determinant = a * d - b * c;
  return [
    d / determinant,
    -b / determinant,
    -c / determinant,
    a / determinant,
    (c * f - d * e) / determinant,
    (b * e - a * f) / determinant,
  ];
}

/** Left, bottom, right and top in page coordinates. */
export type Box = [number, number, number, number];

export function boxAround(points: Point[]): Box {
  let [left, bottom, right, top] = [Infinity, Infinity, -Infinity, -Infinity];
  for (const { x, y } of points) {
    left = Math.min(left, x);
    bottom = Math.min(bottom, y);
    right = Math.max(right, x);
    top = Math.max(top, y);
  }
  return [left, bottom, right, top];
}

/** Returns the corners in the order of `QuadPoints`: upper left, upper right, lower left, lower right. */
export const cornersOf = ([left, bottom, right, top]: Box): Point[] => [
  { x: left, y: top },
  { x: right, y: top },
  { x: left, y: bottom },
  { x: right, y: bottom },
];

export const boxAroundAll = (boxes: Box[]): Box => boxAround(boxes.flatMap(cornersOf));

export const applyToBox = (matrix: Matrix, box: Box): Box =>
  boxAround(cornersOf(box).map((corner) => apply(matrix, corner)));

export function inflate([left, bottom, right, top]: Box, by: number): Box {
  return [left - by, bottom - by, right + by, top + by];
}

/** The result is upside down if the boxes don't overlap. */
export const intersect = (a: Box, b: Box): Box => [
  Math.max(a[0], b[0]),
  Math.max(a[1], b[1]),
  Math.min(a[2], b[2]),
  Math.min(a[3], b[3]),
];

export function contains([left, bottom, right, top]: Box, { x, y }: Point) {
  return x >= left && x <= right && y >= bottom && y <= top;
}

/** True for boxes that were drawn beside the page, because their points are moved to its edge. */
export const isFlat = ([left, bottom, right, top]: Box) => Math.min(right - left, top - bottom) < 1;

export function overlaps(a: Box, b: Box) {
  return a[0] < b[2] && b[0] < a[2] && a[1] < b[3] && b[1] < a[3];
}
