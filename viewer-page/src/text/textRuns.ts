import { apply, type Box, boxAround, contains, cornersOf, inflate, inverse, type Point } from '../view/pageSpace';
import { type ReadingText, runsLeft } from './readingText';

const boxAt = ({ boxes }: ReadingText, index: number): Box => [
  boxes[index * 4],
  boxes[index * 4 + 1],
  boxes[index * 4 + 2],
  boxes[index * 4 + 3],
];

const hasBox = ({ boxes }: ReadingText, index: number) => boxes[index * 4 + 2] > boxes[index * 4];

const isSpace = (character: number) => character <= 32 || character === 0xa0;

/** Includes apostrophes and hyphens, also those that divide a word at the end of a line. */
const isInWord = (character: number) =>
  !isSpace(character) && /[\p{L}\p{N}\p{M}'’_\u00ad-]/u.test(String.fromCodePoint(character));

const isLetter = (character: number) => /\p{L}/u.test(String.fromCodePoint(character));

/** Returns the character at the point, or the nearest one on the nearest line; -1 if the page has no text. */
export function characterNear(text: ReadingText, point: Point): number {
  const { x, y } = apply(text.turning, point);
  let best = -1;
  let least = Infinity;
  for (let index = 0; index < text.characters.length; index++) {
    if (!hasBox(text, index)) continue;
    const [left, bottom, right, top] = boxAt(text, index);
    const aside = Math.max(left - x, x - right, 0);
    const beyond = Math.max(bottom - y, y - top, 0);
    // Prefer characters of the same line, even if one of the next line is closer.
    const outside = aside + beyond * 20;
    // The boxes of lines may overlap, so prefer the line whose middle is closer.
    const distance = outside || Math.abs(y - (bottom + top) / 2) / (top - bottom) - 1;
    if (distance >= least) continue;
    least = distance;
    best = index;
  }
  return best;
}

const isLineEnd = (character: number) => character === 10 || character === 13;

function endOfLine({ characters }: ReadingText, index: number, step: 1 | -1): number {
  let end = index;
  while (end + step in characters && !isLineEnd(characters[end + step])) end += step;
  return end;
}

/** Returns the nearest character, and whether the point is before (-1), on (0) or after it (1) in reading direction. */
function positionIn(text: ReadingText, point: Point): { index: number; side: number } {
  const index = characterNear(text, point);
  if (index < 0) return { index, side: 0 };
  const [left, bottom, right, top] = boxAt(text, index);
  const { x, y } = apply(text.turning, point);
  // The user may drag slightly above or below the line.
  const tolerance = top - bottom;
  if (y > top + tolerance) return { index: endOfLine(text, index, -1), side: -1 };
  if (y < bottom - tolerance) return { index: endOfLine(text, index, 1), side: 1 };
  return x < left || x > right ? positionBeside(text, index, x) : { index, side: 0 };
}

/** Returns the characters on the line of the one at `index`. PDFium's own lines can continue on the next one. */
function lineAround(text: ReadingText, index: number): number[] {
  const [first, last] = [endOfLine(text, index, -1), endOfLine(text, index, 1)];
  const [, bottom, , top] = boxAt(text, index);
  return Array.from({ length: last - first + 1 }, (_, offset) => first + offset).filter((at) => {
    const middle = (text.boxes[at * 4 + 1] + text.boxes[at * 4 + 3]) / 2;
    return hasBox(text, at) && middle > bottom && middle < top;
  });
}

/** Arabic and Hebrew run to the left, but numbers and foreign words within them to the right. */
function positionBeside(text: ReadingText, index: number, x: number): { index: number; side: number } {
  const isLeft = x < text.boxes[index * 4];
  const sideIn = (isToLeft: boolean) => (isLeft === isToLeft ? 1 : -1);
  const line = lineAround(text, index);
  const letters = line.map((at) => text.characters[at]).filter(isLetter);
  const isLineToLeft = letters.filter(runsLeft).length > letters.length / 2;
  const isToLeft = runsLeft(text.characters[index]);
  const isInMargin = line.every((at) => (isLeft ? text.boxes[at * 4] > x : text.boxes[at * 4 + 2] < x));
  if (!isInMargin || isToLeft === isLineToLeft) return { index, side: sideIn(isToLeft) };
  const side = sideIn(isLineToLeft);
  return { index: side > 0 ? line[line.length - 1] : line[0], side };
}

/** Returns the first and last character between two points, or undefined if there is only blank space. */
export function charactersBetween(text: ReadingText, from: Point, to: Point): [number, number] | undefined {
  const [start, end] = [positionIn(text, from), positionIn(text, to)].sort(
    (a, b) => a.index - b.index || a.side - b.side,
  );
  let [first, last] = [start.index + Math.max(0, start.side), end.index + Math.min(0, end.side)];
  while (first <= last && isSpace(text.characters[first])) first++;
  while (first <= last && isSpace(text.characters[last])) last--;
  return start.index < 0 || first > last ? undefined : [first, last];
}

/** Extends the selection to whole words, because the finger hides the exact position. */
export function wordRangeBetween(text: ReadingText, from: Point, to: Point): [number, number] | undefined {
  const passed = charactersBetween(text, from, to);
  return passed && [wordAround(text, passed[0])[0], wordAround(text, passed[1])[1]];
}

/** True if the point is on text, or not farther away than `tolerance`. */
export function isOnText(text: ReadingText, point: Point, tolerance: number): boolean {
  const index = characterNear(text, point);
  if (index < 0) return false;
  return contains(inflate(boxAt(text, index), tolerance), apply(text.turning, point));
}

export function wordAround({ characters }: ReadingText, index: number): [number, number] {
  if (!isInWord(characters[index])) return [index, index];
  let [first, last] = [index, index];
  while (first > 0 && isInWord(characters[first - 1])) first--;
  while (last < characters.length - 1 && isInWord(characters[last + 1])) last++;
  return [first, last];
}

/** Returns the corners of each line in reading direction: upper left, upper right, lower left, lower right. */
export function quadsBetween(text: ReadingText, first: number, last: number): Point[][] {
  const toPage = inverse(text.turning);
  return runsBetween(text, first, last).map((run) => cornersOf(run).map((corner) => apply(toPage, corner)));
}

/** One box for each line that the characters from `first` to `last` touch. */
export const linesBetween = (text: ReadingText, first: number, last: number): Box[] =>
  quadsBetween(text, first, last).map(boxAround);

function runsBetween(text: ReadingText, first: number, last: number): Box[] {
  const lines: Box[] = [];
  for (let index = Math.min(first, last); index <= Math.max(first, last); index++) {
    if (!hasBox(text, index) || isLineEnd(text.characters[index])) continue;
    const box = boxAt(text, index);
    const line = lines.at(-1);
    const height = box[3] - box[1];
    const middle = (box[1] + box[3]) / 2;
    // Text after a large gap belongs to another column.
    const continues =
      line && middle > line[1] && middle < line[3] && box[0] > line[0] - height && box[0] < line[2] + height * 3;
    if (!continues) {
      lines.push([...box]);
      continue;
    }
    line[0] = Math.min(line[0], box[0]);
    line[1] = Math.min(line[1], box[1]);
    line[2] = Math.max(line[2], box[2]);
    line[3] = Math.max(line[3], box[3]);
  }
  return lines;
}

/** Joins words that were divided at the end of a line. */
export function textBetween({ characters }: ReadingText, first: number, last: number): string {
  return Array.from(characters.subarray(Math.min(first, last), Math.max(first, last) + 1), (character) =>
    String.fromCodePoint(character),
  )
    .join('')
    .replaceAll('\0', ' ')
    .replaceAll('\u00ad', '')
    .replace(/\r\n?/g, '\n');
}
