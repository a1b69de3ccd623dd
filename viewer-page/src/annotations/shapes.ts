/*
 * Turns annotation elements into SVG paths in page space, where y grows upwards. `shapesOf` reads
 * style and box once, then hands the element to the helper for its kind: text markup goes by
 * baselines, open lines get their endings, and boxes are filled from points given as fractions.
 * `smoothLine` and `smoothPoints` share `bendsOf`, so that the curve and its version in straight
 * pieces follow the same course.
 */
import type { Box, Point } from '../view/pageSpace';
import { boxOf, endsOf, quadsOf, readNumbers, strokesOf, verticesOf } from './geometry';
import { fillOf, styleOf } from './markStyle';
import type { XfdfElement } from './XfdfElement';

/** A part of a drawn mark, as an SVG path in the page's own space. */
export interface Shape {
  /**
   * Can be empty, for instance for a polygon without corners.
   */
  path: string;
  stroke?: string;
  fill?: string;
  /**
   * 0 for areas that are filled without an outline.
   */
  width: number;
  dashes?: number[];
}

/**
 * Two decimals keep the paths short.
 */
const round = (value: number) => Math.round(value * 100) / 100;
const at = ({ x, y }: Point) => `${round(x)} ${round(y)}`;
const between = (from: Point, to: Point, share: number): Point => ({
  x: from.x + (to.x - from.x) * share,
  y: from.y + (to.y - from.y) * share,
});

const lines = (points: Point[], isClosed = false) =>
  points.length === 0 ? '' : `M${points.map(at).join('L')}${isClosed ? 'Z' : ''}`;

/** Bends around the inner points, from middle to middle, so that a hand's line has no corners. */
function bendsOf(points: Point[]) {
  // The end of each bend is the start of the next, so the callbacks depend on running in order.
  // The points 0,0 10,0 10,10 20,10 give one bend around 10,0 that ends in the middle at 10,5, and
  // one around 10,10 that ends at 20,10. Callers must pass at least three points.
  let from = points[0];
  return points.slice(1, -1).map((around, index) => {
    // `index` counts the inner points only, so the last of them has the index `points.length - 3`.
    // Its bend ends at the last point itself instead of a middle, or the line would stop short.
    const isLast = index === points.length - 3;
    const bend = { from, around, to: isLast ? points[index + 2] : between(around, points[index + 2], 0.5) };
    from = bend.to;
    return bend;
  });
}

export function smoothLine(points: Point[]): string {
  // A single point is written twice, so that the path has a segment and not just a starting
  // position.
  if (points.length < 3) return lines(points.length === 1 ? [points[0], points[0]] : points);
  return `M${at(points[0])}${bendsOf(points)
    .map(({ around, to }) => `Q${at(around)} ${at(to)}`)
    .join('')}`;
}

/** The same line for programs that draw straight from point to point. */
export function smoothPoints(points: Point[]): Point[] {
  if (points.length < 3) return points;
  const bends = bendsOf(points).flatMap(({ from, around, to }) => {
    // The way over `around` is never shorter than the curve, so it serves as an estimate. There is
    // one step for each 3 units, up to 12: a length of 10 gives 4. If all three points coincide,
    // there are no steps and the bend adds nothing.
    const length = Math.hypot(around.x - from.x, around.y - from.y) + Math.hypot(to.x - around.x, to.y - around.y);
    const steps = Math.min(12, Math.ceil(length / 3));
    return Array.from({ length: steps }, (_, step) => {
      // Starts after 0, because the previous bend, or the first point of the line, has already
      // supplied the start. The last share is 1, so the end is met exactly.
      const share = (step + 1) / steps;
      // Interpolating between two interpolated points gives the point on the quadratic curve, the
      // same one that `Q` draws in `smoothLine`.
      return between(between(from, around, share), between(around, to, share), share);
    });
  });
  return [points[0], ...bends];
}

/** Writers differ in the order of the corners; for upright text the corners themselves tell. */
function baseline([first, second, third, fourth]: Point[]): { from: Point; to: Point; up: Point } {
  const ys = [first.y, second.y, third.y, fourth.y];
  // The corners 30,40 130,40 30,60 130,60 and the same ones with the upper pair first both give a
  // baseline from 30,40 to 130,40.
  const isUpright = Math.abs(first.y - second.y) < 0.01 && Math.abs(third.y - fourth.y) < 0.01;
  // For slanted text the order can't be told, so the first corner is taken to lie above the third,
  // and the third and fourth to form the baseline.
  if (!isUpright) return { from: third, to: fourth, up: first };
  const [left, right] = [Math.min(first.x, third.x), Math.max(second.x, fourth.x)];
  const bottom = Math.min(...ys);
  return { from: { x: left, y: bottom }, to: { x: right, y: bottom }, up: { x: left, y: Math.max(...ys) } };
}

function quadPath(quad: Point[]): string {
  const { from, to, up } = baseline(quad);
  // The fourth corner is computed from the other three. Joining the corners in their given order
  // could make the outline cross itself.
  const opposite = { x: to.x + up.x - from.x, y: to.y + up.y - from.y };
  return lines([from, to, opposite, up], true);
}

/**
 * `height` is that of the waves, not of the text: the caller passes 1/11 of the line's height.
 */
function squiggle(from: Point, to: Point, up: Point, height: number): string {
  const length = Math.hypot(to.x - from.x, to.y - from.y);
  const steps = Math.max(2, Math.round(length / (height * 1.6)));
  // Expresses the height of the waves as a fraction of the vector from `from` to `up`. The lower
  // limit prevents a division by zero for flat quads.
  const rise = height / Math.max(0.01, Math.hypot(up.x - from.x, up.y - from.y));
  return lines(
    Array.from({ length: steps + 1 }, (_, index) => {
      const low = between(from, to, index / steps);
      const lift = index % 2 ? rise * 1.4 : rise * 0.4;
      return { x: low.x + (up.x - from.x) * lift, y: low.y + (up.y - from.y) * lift };
    }),
  );
}

function markupShapes(element: XfdfElement, color: string): Shape[] {
  return quadsOf(element).map((quad): Shape => {
    const { from, to, up } = baseline(quad);
    const height = Math.hypot(up.x - from.x, up.y - from.y);
    // Grows with the text: 20 high gives about 1.43. Lines lower than 9.8 get the minimum.
    const width = Math.max(0.7, height / 14);
    // Raises both ends by the same part of the line's height, so the stroke stays parallel to the
    // baseline.
    const lifted = (share: number) =>
      lines([between(from, up, share), { x: to.x + (up.x - from.x) * share, y: to.y + (up.y - from.y) * share }]);
    switch (element.name) {
      case 'highlight':
        return { path: quadPath(quad), fill: color, width: 0 };
      case 'squiggly':
        return { path: squiggle(from, to, up, height / 11), stroke: color, width: width * 0.8 };
      case 'strikeout':
        return { path: lifted(0.42), stroke: color, width };
      // This is the underline, the only other name with which `shapesOf` calls this function.
      default:
        return { path: lifted(0.07), stroke: color, width };
    }
  });
}

export function ellipsePath([left, bottom, right, top]: Box): string {
  const [rx, ry] = [round((right - left) / 2), round((top - bottom) / 2)];
  const middle = (bottom + top) / 2;
  const [start, end] = [at({ x: left, y: middle }), at({ x: right, y: middle })];
  // Two halves are needed, because an SVG arc that ends where it starts isn't drawn. The box
  // 0,0,10,4 starts at 0 2, runs to 10 2 with radii of 5 and 2, and returns.
  return `M${start}A${rx} ${ry} 0 1 0 ${end}A${rx} ${ry} 0 1 0 ${start}Z`;
}

/** Half circles along the edge, bulging outwards whichever way round the corners go. */
export function cloudPath(corners: Point[], intensity: number): string {
  // Twice the signed area of the polygon. It is positive if the corners run counterclockwise, and
  // its sign chooses the arcs' direction below.
  const area = corners.reduce((sum, { x, y }, index) => {
    const next = corners[(index + 1) % corners.length];
    return sum + x * next.y - next.x * y;
  }, 0);
  const radius = 3 + 2.5 * intensity;
  let path = '';
  corners.forEach((corner, index) => {
    const next = corners[(index + 1) % corners.length];
    const length = Math.hypot(next.x - corner.x, next.y - corner.y);
    // An intensity of 2 gives a radius of 8. An edge 100 long then has 100 / 13.6, rounded to 7
    // bumps.
    const bumps = Math.max(1, Math.round(length / (radius * 1.7)));
    // Fits the radius to the rounded number of bumps: 100 / 7 / 1.8 is about 7.94. That is a
    // little more than half of the distance between two bumps, so the arcs are slightly flatter
    // than half circles. The lower limit keeps the radius above zero if two corners coincide.
    const own = round(Math.max(length / bumps / 1.8, 0.1));
    if (index === 0) path += `M${at(corner)}`;
    for (let bump = 1; bump <= bumps; bump++) {
      path += `A${own} ${own} 0 0 ${area > 0 ? 1 : 0} ${at(between(corner, next, bump / bumps))}`;
    }
  });
  return `${path}Z`;
}

/** The end of a line at `tip`, coming from `from`. */
function lineEnd(
  kind: string | undefined,
  tip: Point,
  from: Point,
  width: number,
): { path: string; isFilled: boolean } {
  // If both points coincide, 1 avoids a division by zero. The vectors below are then zero, too.
  const length = Math.hypot(tip.x - from.x, tip.y - from.y) || 1;
  const size = Math.min(Math.max(4 + width * 3, 6), Math.max(length * 0.9, 4));
  const along = { x: ((tip.x - from.x) / length) * size, y: ((tip.y - from.y) / length) * size };
  const side = { x: -along.y, y: along.x };
  // Places a point relative to the tip in units of `size`: `back` towards the line, `across` to
  // its side. With the tip at 100,0, a line from the left and a size of 10, `place(1, 0.55)` is
  // 90,5.5.
  const place = (back: number, across: number): Point => ({
    x: tip.x - along.x * back + side.x * across,
    y: tip.y - along.y * back + side.y * across,
  });
  const half = size / 2;
  switch (kind?.toLowerCase()) {
    case 'openarrow':
      return { path: lines([place(1, 0.55), tip, place(1, -0.55)]), isFilled: false };
    case 'closedarrow':
      return { path: lines([place(1, 0.5), tip, place(1, -0.5)], true), isFilled: true };
    // A negative `back` lies beyond the tip, so the reversed arrows open away from the line.
    case 'ropenarrow':
      return { path: lines([place(-1, 0.55), tip, place(-1, -0.55)]), isFilled: false };
    case 'rclosedarrow':
      return { path: lines([place(-1, 0.5), tip, place(-1, -0.5)], true), isFilled: true };
    case 'butt':
      return { path: lines([place(0, 0.5), place(0, -0.5)]), isFilled: false };
    case 'slash':
      return { path: lines([place(0.3, 0.5), place(-0.3, -0.5)]), isFilled: false };
    case 'diamond':
      return { path: lines([place(0.5, 0), place(0, 0.5), place(-0.5, 0), place(0, -0.5)], true), isFilled: true };
    case 'square':
      return {
        path: lines([place(0.5, 0.5), place(-0.5, 0.5), place(-0.5, -0.5), place(0.5, -0.5)], true),
        isFilled: true,
      };
    case 'circle':
      return { path: ellipsePath([tip.x - half, tip.y - half, tip.x + half, tip.y + half]), isFilled: true };
    // No ending, or one that isn't known. The caller filters out the empty path.
    default:
      return { path: '', isFilled: false };
  }
}

function openLineShapes(element: XfdfElement, points: Point[], base: Shape): Shape[] {
  // A single point gives no direction for the endings.
  if (points.length < 2) return [];
  const { head, tail } = element.attributes;
  // Each ending gets its neighbouring point as `from`, so it points outwards along the first or
  // last segment.
  const ends = [
    lineEnd(head, points[0], points[1], base.width),
    lineEnd(tail, points[points.length - 1], points[points.length - 2], base.width),
  ].filter(({ path }) => path);
  // Closed endings take the interior colour, or that of the line if there is none.
  const fill = fillOf(element) ?? base.stroke;
  return [
    { ...base, path: lines(points) },
    ...ends.map(({ path, isFilled }) => ({ ...base, dashes: undefined, path, fill: isFilled ? fill : undefined })),
  ];
}

/**
 * Stretches points given as fractions over the box: 0,0 is its lower left corner and 1,1 its upper
 * right one.
 */
const inBox = ([left, bottom, right, top]: Box, points: [number, number][]): Point[] =>
  points.map(([x, y]) => ({ x: left + (right - left) * x, y: bottom + (top - bottom) * y }));

/**
 * The first corner is at 0.5,1, the top centre. From there the corners go round in steps of 36
 * degrees, alternating between the outer radius of 0.5 and the inner one of 0.21.
 */
const starCorners = Array.from({ length: 10 }, (_, index): [number, number] => {
  const angle = Math.PI / 2 + (index * Math.PI) / 5;
  const radius = index % 2 ? 0.21 : 0.5;
  return [0.5 + Math.cos(angle) * radius, 0.5 + Math.sin(angle) * radius];
});

/** The lines and areas of a mark; notes, texts and pictures have none. */
export function shapesOf(element: XfdfElement): Shape[] {
  const { color, width } = styleOf(element);
  const { style, dashes, intensity } = element.attributes;
  const base: Shape = {
    path: '',
    stroke: width > 0 ? color : undefined,
    width,
    dashes: style === 'dash' ? readNumbers(dashes || '3,3') : undefined,
  };
  const box = boxOf(element);
  // Moves the edges inwards by half the line width, because a stroke extends to both sides of its
  // path. A box 0,0,100,20 with a width of 4 becomes 2,2,98,18, and the outer edge of the stroke
  // meets the box.
  const inner: Box = [box[0] + width / 2, box[1] + width / 2, box[2] - width / 2, box[3] - width / 2];
  // For ticks and crosses. The stroke depends on the size of the box instead of the element's
  // width: a box of 30 by 30 gets 30 / 9, about 3.33. It has a colour even if the width is 0, and
  // is never dashed.
  const thick = {
    ...base,
    stroke: color,
    width: Math.max(1, Math.min(box[2] - box[0], box[3] - box[1]) / 9),
    dashes: undefined,
  };
  switch (element.name) {
    case 'highlight':
    case 'underline':
    case 'squiggly':
    case 'strikeout':
      return markupShapes(element, color);
    case 'ink':
      return strokesOf(element).map((stroke) => ({ ...base, path: smoothLine(stroke) }));
    case 'square':
      return [
        {
          ...base,
          fill: fillOf(element),
          path: lines(
            inBox(inner, [
              [0, 0],
              [1, 0],
              [1, 1],
              [0, 1],
            ]),
            true,
          ),
        },
      ];
    case 'circle':
    case 'zurava':
      return [{ ...base, fill: fillOf(element), path: ellipsePath(inner) }];
    case 'line':
      return openLineShapes(element, endsOf(element), base);
    case 'polyline':
      return openLineShapes(element, verticesOf(element), base);
    case 'polygon': {
      // The cloudy border needs at least three corners; with fewer, the plain outline is drawn. An
      // intensity that is missing, zero or not a number counts as 1.
      const corners = verticesOf(element);
      const path =
        style === 'cloudy' && corners.length > 2 ? cloudPath(corners, Number(intensity) || 1) : lines(corners, true);
      return [{ ...base, fill: fillOf(element), path }];
    }
    case 'tick':
      return [
        {
          ...thick,
          path: lines(
            inBox(box, [
              [0.1, 0.48],
              [0.38, 0.16],
              [0.9, 0.86],
            ]),
          ),
        },
      ];
    case 'cross':
      return [
        {
          ...thick,
          path: `${lines(
            inBox(box, [
              [0.12, 0.12],
              [0.88, 0.88],
            ]),
          )}${lines(
            inBox(box, [
              [0.12, 0.88],
              [0.88, 0.12],
            ]),
          )}`,
        },
      ];
    case 'star':
      // The star is an area in the main colour, without an outline, so the element's width has no
      // effect on it.
      return [{ ...base, fill: color, width: 0, stroke: undefined, path: lines(inBox(box, starCorners), true) }];
    default:
      return [];
  }
}
