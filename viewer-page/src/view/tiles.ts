/** A part of a page that has its own canvas, in pixels. */
export interface TileRect {
  key: string;
  x: number;
  y: number;
  width: number;
  height: number;
  /** Size of the whole page at the same scale. */
  total: Size;
}

interface Size {
  width: number;
  height: number;
}

/** The visible part, in fractions of the page. */
type Seen = Pick<DOMRect, 'left' | 'top' | 'right' | 'bottom'>;

/** Tiles are aligned to a grid of this many pixels. Otherwise, scrolling would request many narrow tiles. */
const gridStep = 256;
const onGrid = (length: number) => Math.max(gridStep, Math.floor(length / gridStep) * gridStep);

type Cell = [left: number, top: number, right: number, bottom: number];

/** Returns the grid cells in the visible part of the page. */
function cellsIn(seen: Seen, { width, height }: Size): Cell[] {
  const steps = (from: number, to: number, length: number) => {
    const first = Math.floor(Math.max(0, from * length) / gridStep);
    const after = Math.ceil(Math.min(length, to * length) / gridStep);
    return Array.from({ length: Math.max(0, after - first) }, (_, index) => (first + index) * gridStep);
  };
  return steps(seen.top, seen.bottom, height).flatMap((y) =>
    steps(seen.left, seen.right, width).map(
      (x): Cell => [x, y, Math.min(x + gridStep, width), Math.min(y + gridStep, height)],
    ),
  );
}

const covers = ({ x, y, width, height }: TileRect, [left, top, right, bottom]: Cell) =>
  x <= left && y <= top && x + width >= right && y + height >= bottom;

/**
 * Returns the existing tiles that are still visible, and one new tile for the rest, because PDFium processes the whole
 * page for each. The new tile is split if it exceeds `largest` or `maxPixels`.
 */
export function planTiles(
  seen: Seen,
  total: Size,
  present: TileRect[],
  { largest, maxPixels, version }: { largest: Size; maxPixels: number; version: number },
): TileRect[] {
  const used = new Set<TileRect>();
  let [left, top, right, bottom] = [Infinity, Infinity, 0, 0];
  for (const cell of cellsIn(seen, total)) {
    const cover = present.find((piece) => covers(piece, cell));
    if (cover) {
      used.add(cover);
      continue;
    }
    [left, top] = [Math.min(left, cell[0]), Math.min(top, cell[1])];
    [right, bottom] = [Math.max(right, cell[2]), Math.max(bottom, cell[3])];
  }
  const tiles = [...used];
  const columns = Math.min(right - left, onGrid(largest.width));
  const rows = onGrid(Math.min(maxPixels / columns, largest.height));
  for (let y = top; y < bottom; y += rows) {
    for (let x = left; x < right; x += columns) {
      const [width, height] = [Math.min(columns, right - x), Math.min(rows, bottom - y)];
      const key = `${version}:${total.width}:${x}:${y}:${width}:${height}`;
      tiles.push({ key, x, y, width, height, total });
    }
  }
  return tiles;
}
