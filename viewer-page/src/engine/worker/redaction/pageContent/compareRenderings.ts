import type { Box } from '../../../../view/pageSpace';

export interface Rendering {
  /** Four bytes a pixel. */
  pixels: Uint8Array;
  width: number;
}

/** Returns the positions of bytes that differ. Edges may lie one pixel further. */
function findDifferences(one: Rendering, other: Rendering): number[] {
  const { pixels, width } = one;
  const row = width * 4;
  const around = [-row - 4, -row, -row + 4, -4, 0, 4, row - 4, row, row + 4];
  const isNear = (value: number, { pixels: others }: Rendering, at: number) => {
    const near = around.map((offset) => others[at + offset] ?? others[at]);
    return value >= Math.min(...near) - 32 && value <= Math.max(...near) + 32;
  };
  const positions: number[] = [];
  // A plain loop, as there are millions of bytes.
  for (let at = 0; at < pixels.length; at++) {
    const value = pixels[at];
    const twin = other.pixels[at];
    if (Math.abs(value - twin) > 32 && !(isNear(value, other, at) && isNear(twin, one, at))) positions.push(at);
  }
  return positions;
}

export const isSameRendering = (one: Rendering, other: Rendering) =>
  findDifferences(one, other).length < one.pixels.length / 10_000;

/**
 * Returns small squares of the page, with a margin, that cover all differences. Both renderings show the whole `page`.
 */
export function findDifferingSquares(one: Rendering, other: Rendering, [left, , right, top]: Box): Box[] {
  const { width } = one;
  const pixelsPerSquare = 8;
  const size = ((right - left) / width) * pixelsPerSquare;
  const squares = new Map<string, Box>();
  for (const at of findDifferences(one, other)) {
    const pixel = at >> 2;
    const [column, row] = [pixel % width, Math.floor(pixel / width)].map((place) =>
      Math.floor(place / pixelsPerSquare),
    );
    const [x, y] = [left + column * size, top - row * size];
    squares.set(`${column} ${row}`, [x - 1, y - size - 1, x + size + 1, y + 1]);
  }
  return [...squares.values()];
}
