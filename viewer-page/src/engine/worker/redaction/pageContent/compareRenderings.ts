import { type Box, inflate } from '../../../../view/pageSpace';

export interface Rendering {
  /** Four bytes a pixel. */
  pixels: Uint8Array;
  width: number;
  /** The part of the page that it shows. */
  box: Box;
}

/** Copies the pixels in the `parts` of the page. Both renderings show the same box. */
export function copyPixels(from: Rendering, to: Rendering, parts: Box[]) {
  const { pixels, width } = from;
  const [pageLeft, pageBottom, pageRight, pageTop] = from.box;
  const height = pixels.length / 4 / width;
  const [x, y] = [width / (pageRight - pageLeft), height / (pageTop - pageBottom)];
  for (const [left, bottom, right, top] of parts) {
    const start = Math.max(0, Math.floor((left - pageLeft) * x));
    const end = Math.min(width, Math.ceil((right - pageLeft) * x));
    const lastRow = Math.min(height, Math.ceil((pageTop - bottom) * y));
    for (let row = Math.max(0, Math.floor((pageTop - top) * y)); row < lastRow && start < end; row++) {
      const first = (row * width + start) * 4;
      to.pixels.set(pixels.subarray(first, (row * width + end) * 4), first);
    }
  }
}

/** Small, because pale colours and shadows differ little from white. */
const tolerance = 3;

/** Returns the indexes of pixels that differ. Edges may lie one pixel further. */
function findDifferences(one: Rendering, other: Rendering): number[] {
  const { pixels, width } = one;
  const row = width * 4;
  const around = [-row - 4, -row, -row + 4, -4, 0, 4, row - 4, row, row + 4];
  const isNear = (value: number, { pixels: others }: Rendering, at: number) => {
    const near = around.map((offset) => others[at + offset] ?? others[at]);
    return value >= Math.min(...near) - tolerance && value <= Math.max(...near) + tolerance;
  };
  const isDifferent = (at: number) => {
    const [value, twin] = [pixels[at], other.pixels[at]];
    return Math.abs(value - twin) > tolerance && !(isNear(value, other, at) && isNear(twin, one, at));
  };
  const [colors, otherColors] = [pixels, other.pixels].map(({ buffer }) => new Uint32Array(buffer));
  const found: number[] = [];
  // A plain loop, as there are millions of pixels.
  for (let pixel = 0; pixel < colors.length; pixel++) {
    if (colors[pixel] === otherColors[pixel]) continue;
    if ([0, 1, 2].some((part) => isDifferent(pixel * 4 + part))) found.push(pixel);
  }
  return found;
}

/** Returns true if less than `maxShare` of the pixels differ. */
export const isSameRendering = (one: Rendering, other: Rendering, maxShare = 1 / 10_000) =>
  findDifferences(one, other).length < (one.pixels.length / 4) * maxShare;

const pixelsPerSquare = 8;

/** Neighbouring squares of a rendering. */
interface Squares {
  /** The first column and row, and those behind the last. */
  left: number;
  top: number;
  right: number;
  bottom: number;
}

/** Joins neighbours in a row, then equal runs in neighbouring rows. `squares` contains columns by row. */
function joinSquares(rows: Map<number, Set<number>>): Squares[] {
  const joined: Squares[] = [];
  /** By the place where the next row could continue them. */
  const open = new Map<string, Squares>();
  for (const [top, columns] of [...rows].sort(([a], [b]) => a - b)) {
    for (const left of columns) {
      if (columns.has(left - 1)) continue;
      let right = left + 1;
      while (columns.has(right)) right++;
      const run = open.get(`${left} ${right} ${top}`) ?? { left, top, right, bottom: top };
      run.bottom = top + 1;
      open.set(`${left} ${right} ${run.bottom}`, run);
      if (run.top === top) joined.push(run);
    }
  }
  return joined;
}

/**
 * Returns boxes of the page, with a margin, that cover all differences and little else. Both renderings show the same.
 */
export function findDifferingBoxes(one: Rendering, other: Rendering): Box[] {
  const { width, box } = one;
  const [pageLeft, , pageRight, pageTop] = box;
  const rows = new Map<number, Set<number>>();
  for (const pixel of findDifferences(one, other)) {
    const row = Math.floor(pixel / width / pixelsPerSquare);
    const columns = rows.get(row) ?? new Set();
    rows.set(row, columns.add(Math.floor((pixel % width) / pixelsPerSquare)));
  }
  const size = ((pageRight - pageLeft) / width) * pixelsPerSquare;
  return joinSquares(rows).map(({ left, top, right, bottom }) =>
    inflate([pageLeft + left * size, pageTop - bottom * size, pageLeft + right * size, pageTop - top * size], 1),
  );
}
