import type { PageText } from '../engine/protocol';
import { applyToBox, type Box, type Matrix } from '../view/pageSpace';

/** The text of a page, with the boxes rotated so that the lines run from left to right. */
export interface ReadingText extends PageText {
  /** Maps page coordinates to those of the boxes. */
  turning: Matrix;
}

const turnings: Record<'right' | 'up' | 'left' | 'down', Matrix> = {
  right: [1, 0, 0, 1, 0, 0],
  up: [0, -1, 1, 0, 0, 0],
  left: [-1, 0, 0, -1, 0, 0],
  down: [0, 1, -1, 0, 0, 0],
};

/** Hebrew, Arabic and similar scripts run to the left, though the page isn't upside down. Their digits don't. */
export const runsLeft = (character: number) =>
  character >= 0x590 && character < 0x900 && !/\p{Nd}/u.test(String.fromCodePoint(character));

/** Returns the direction of most lines. On rotated pages, text often runs up or down. */
function directionOf({ characters, boxes }: PageText): keyof typeof turnings {
  const votes = { right: 0, up: 0, left: 0, down: 0 };
  for (let index = 1; index < characters.length; index++) {
    const [before, here] = [index * 4 - 4, index * 4];
    const hasBoxes = boxes[before + 2] > boxes[before] && boxes[here + 2] > boxes[here];
    if (!hasBoxes || runsLeft(characters[index])) continue;
    const x = boxes[here] + boxes[here + 2] - boxes[before] - boxes[before + 2];
    const y = boxes[here + 1] + boxes[here + 3] - boxes[before + 1] - boxes[before + 3];
    if (Math.abs(x) > Math.abs(y)) votes[x > 0 ? 'right' : 'left']++;
    else if (y !== 0) votes[y > 0 ? 'up' : 'down']++;
  }
  const most = Math.max(...Object.values(votes));
  return (Object.keys(votes) as (keyof typeof votes)[]).find((direction) => votes[direction] === most) ?? 'right';
}

export function inReadingDirection(text: PageText): ReadingText {
  const direction = directionOf(text);
  const turning = turnings[direction];
  if (direction === 'right') return { ...text, turning };
  const boxes = new Float32Array(text.boxes.length);
  for (let start = 0; start < boxes.length; start += 4) {
    boxes.set(applyToBox(turning, Array.from(text.boxes.subarray(start, start + 4)) as Box), start);
  }
  return { ...text, boxes, turning };
}
