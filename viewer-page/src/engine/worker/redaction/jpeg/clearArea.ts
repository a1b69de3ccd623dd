import {
  applyToBox,
  type Box,
  boxAroundAll,
  contains,
  inverse,
  type Matrix,
  overlaps,
} from '../../../../view/pageSpace';
import { blockSize, type Jpeg } from './Jpeg';

/** The position of each coefficient in its block, from the lowest frequency to the highest. */
const zigzag = Array.from({ length: blockSize }, (_, at) => ({ x: at % 8, y: at >> 3 }))
  .sort((a, b) => {
    const [one, other] = [a.x + a.y, b.x + b.y];
    return one - other || (one % 2 === 0 ? a.x - b.x : a.y - b.y);
  })
  .map(({ x, y }) => y * 8 + x);

/** `waves[frequency * 8 + position]` */
const waves = Float64Array.from(
  { length: blockSize },
  (_, at) => (at < 8 ? Math.SQRT1_2 : 1) * 0.5 * Math.cos(((2 * (at % 8) + 1) * (at >> 3) * Math.PI) / 16),
);

/** Transforms the rows and columns of a block between samples and frequencies. */
function transform(block: Float64Array, isToSamples: boolean) {
  for (const [step, next] of [
    [1, 8],
    [8, 1],
  ]) {
    for (let line = 0; line < 8; line++) {
      const values = Array.from({ length: 8 }, (_, at) => block[line * next + at * step]);
      for (let to = 0; to < 8; to++) {
        let sum = 0;
        for (let from = 0; from < 8; from++) sum += values[from] * waves[isToSamples ? from * 8 + to : to * 8 + from];
        block[line * next + to * step] = sum;
      }
    }
  }
}

/** Compression spreads faint traces of letters over their blocks. They differ less than this from the paper. */
const faint = 24;

/**
 * Removes everything in an area of the page. `toPage` maps the pixels of the image, with y downwards. The blocks at the
 * edge keep what is beside the area, but not its traces there. The area takes on the colour around it, because black
 * would leave traces, too. Returns the box of all changed blocks on the page.
 */
export function clearArea(jpeg: Jpeg, area: Box, toPage: Matrix): Box {
  const { components, quantizations } = jpeg;
  const [mostAcross, mostDown] = [
    Math.max(...components.map(({ across }) => across)),
    Math.max(...components.map(({ down }) => down)),
  ];
  const [left, top, right, bottom] = applyToBox(inverse(toPage), area);
  const changed: Box[] = [area];
  const block = new Float64Array(blockSize);
  for (const { across, down, blocksAcross, blocksDown, quantization, coefficients } of components) {
    /** Of a sample in pixels. */
    const [width, height] = [mostAcross / across, mostDown / down];
    /** The last blocks repeat the edge of the image beyond it, where only other programs would find it. */
    const boxOf = (x: number, y: number, samples: number) => {
      const [start, end] = [Math.min(x * width, jpeg.width - width), Math.min((x + samples) * width, jpeg.width)];
      const [first, last] = [Math.min(y * height, jpeg.height - height), Math.min((y + samples) * height, jpeg.height)];
      return applyToBox(toPage, [start, first, end, last]);
    };
    const lastColumn = right > jpeg.width - width ? blocksAcross - 1 : Math.floor(right / width / 8);
    const lastRow = bottom > jpeg.height - height ? blocksDown - 1 : Math.floor(bottom / height / 8);
    const steps = quantizations[quantization];
    for (let row = Math.max(0, Math.floor(top / height / 8)); row <= lastRow; row++) {
      for (let column = Math.max(0, Math.floor(left / width / 8)); column <= lastColumn; column++) {
        const start = (row * blocksAcross + column) * blockSize;
        const own = coefficients.subarray(start, start + blockSize);
        const box = boxOf(column * 8, row * 8, 8);
        if (!overlaps(area, box)) continue;
        if (contains(area, { x: box[0], y: box[1] }) && contains(area, { x: box[2], y: box[3] })) {
          own.fill(0);
          continue;
        }
        changed.push(box);
        for (let at = 0; at < blockSize; at++) block[zigzag[at]] = own[at] * steps[at];
        transform(block, true);
        const isIn = Array.from(block, (_, at) => overlaps(area, boxOf(column * 8 + (at % 8), row * 8 + (at >> 3), 1)));
        const kept = block.filter((_, at) => !isIn[at]).sort();
        const paper = kept[kept.length >> 1] ?? 0;
        for (let at = 0; at < blockSize; at++) if (isIn[at] || Math.abs(block[at] - paper) < faint) block[at] = paper;
        transform(block, false);
        for (let at = 0; at < blockSize; at++) own[at] = Math.round(block[zigzag[at]] / steps[at]);
      }
    }
  }
  return boxAroundAll(changed);
}
