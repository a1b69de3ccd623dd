/*
 * Checks how points on a page become characters, words and line boxes, using small pages whose
 * geometry is easy to calculate. Most tests share one page of two lines, and the last ones turn
 * that page to show that the reading direction makes no difference.
 */
import { apply, applyToBox, type Box, type Matrix } from '../view/pageSpace';
import { inReadingDirection, type ReadingText } from './readingText';
import {
  characterNear,
  charactersBetween,
  isOnText,
  linesBetween,
  textBetween,
  wordAround,
  wordRangeBetween,
} from './textRuns';

/** Letters of 10 by 10, the first line uppermost. */
function page(...lines: string[]): ReadingText {
  const letters = lines.flatMap((line, row) => [...`${line}\n`].map((letter, column) => ({ letter, row, column })));
  const boxes = letters.flatMap(({ letter, row, column }) => {
    // The first line spans 100 to 110 in height and the second 80 to 90. Line breaks get an empty
    // box, so no point can hit them.
    const [left, bottom] = [column * 10, 100 - row * 20];
    return letter === '\n' ? [0, 0, 0, 0] : [left, bottom, left + 10, bottom + 10];
  });
  return inReadingDirection({
    characters: Uint32Array.from(letters, ({ letter }) => letter.codePointAt(0) ?? 0),
    boxes: Float32Array.from(boxes),
  });
}

const text = page('Đọc the words', 'of this page');

it.each([
  ['on a letter', { x: 45, y: 105 }, 't'],
  ['after the end of a line', { x: 400, y: 105 }, 's'],
  ['between two lines, nearer to the lower one', { x: 5, y: 92 }, 'o'],
])('finds the character nearest to a point %s', (_, point, letter) => {
  expect(String.fromCodePoint(text.characters[characterNear(text, point)])).toBe(letter);
});

it('finds the character on the nearer line if their boxes overlap', () => {
  // The lines now span 92 to 118 and 72 to 98, so a height of 94 is in both. The middles are 105
  // and 85, which makes the lower line nearer.
  const boxes = text.boxes.map((edge, at) => edge + [0, -8, 0, 8][at % 4]);
  // Searching from 12 skips the "o" in "words", which is at 9.
  expect(characterNear({ ...text, boxes }, { x: 5, y: 94 })).toBe(text.characters.indexOf(0x6f, 12));
});

it('finds whole words, accents included', () => {
  expect(textBetween(text, ...wordAround(text, 1))).toBe('Đọc');
});

// Each row has two points, the exact selection and the one extended to whole words. In the margin
// case, the second point is before the "o" at 14, so the range ends at the line break at 13, which
// is then trimmed.
it.each([
  ['along a line', [45, 105], [65, 105], 'the', 'the'],
  ['backwards, and slightly next to the line', [65, 98], [45, 112], 'the', 'the'],
  ['from the space before a word to its middle', [75, 105], [105, 105], 'wor', 'words'],
  ['from one line to the next', [105, 105], [15, 85], 'rds\nof', 'words\nof'],
  ['from margin to margin', [-20, 105], [-20, 85], 'Đọc the words', 'Đọc the words'],
  ['in the empty space after a line', [150, 105], [300, 105], undefined, undefined],
  ['in the empty space below the text', [0, 20], [300, 30], undefined, undefined],
  ['in the empty space above the text', [0, 200], [300, 220], undefined, undefined],
  ['down the whole page', [200, 200], [10, 0], 'Đọc the words\nof this page', 'Đọc the words\nof this page'],
] as const)('selects the text, if there is any, %s', (_, [fromX, fromY], [toX, toY], letters, words) => {
  const way = [
    { x: fromX, y: fromY },
    { x: toX, y: toY },
  ] as const;
  const [passed, whole] = [charactersBetween(text, ...way), wordRangeBetween(text, ...way)];
  expect(passed && textBetween(text, ...passed)).toBe(letters);
  expect(whole && textBetween(text, ...whole)).toBe(words);
});

it('selects a whole Arabic line from margin to margin, though its numbers run to the right', () => {
  const line = 'عام 2027';
  // On the page: the number, a space, and the word from right to left.
  const columns = [7, 6, 5, 4, 0, 1, 2, 3];
  const boxes = Float32Array.from(columns.flatMap((column) => [column * 10, 100, column * 10 + 10, 110]));
  // The three steps between the digits outvote the two leftward steps around the space, so the
  // page counts as unturned. A shorter number could change that.
  const arabic = inReadingDirection({ characters: Uint32Array.from(line, (letter) => letter.charCodeAt(0)), boxes });
  // The left margin is next to the number but is the end of the line, so it must give the last
  // digit, not the first.
  const passed = charactersBetween(arabic, { x: -20, y: 105 }, { x: 120, y: 105 });
  expect(passed && textBetween(arabic, ...passed)).toBe(line);
});

it('returns one box for each line', () => {
  const last = characterNear(text, { x: 15, y: 85 });
  // Character 8 is the "w" of "words", and the last one is the "f" in the second line.
  expect(linesBetween(text, 8, last)).toEqual([
    [80, 100, 130, 110],
    [0, 80, 20, 90],
  ]);
  expect(textBetween(text, 8, last)).toBe('words\nof');
});

it('distinguishes text from empty space', () => {
  expect([isOnText(text, { x: 5, y: 105 }, 3), isOnText(text, { x: 300, y: 105 }, 3)]).toEqual([true, false]);
  expect(characterNear(page(), { x: 0, y: 0 })).toBe(-1);
});

it.each<[string, Matrix]>([
  ['upwards', [0, 1, -1, 0, 300, 50]],
  ['downwards', [0, -1, 1, 0, 20, 400]],
  ['upside down', [-1, 0, 0, -1, 300, 300]],
])('reads text that runs %s', (_, turn) => {
  // The copy matters, because the loop overwrites the boxes and the other tests share the
  // original.
  const boxes = text.boxes.slice();
  for (let start = 0; start < boxes.length; start += 4) {
    boxes.set(applyToBox(turn, Array.from(boxes.subarray(start, start + 4)) as Box), start);
  }
  const turned = inReadingDirection({ ...text, boxes });
  const passed = wordRangeBetween(turned, apply(turn, { x: 45, y: 105 }), apply(turn, { x: 15, y: 85 }));
  expect(passed && textBetween(turned, ...passed)).toBe('the words\nof');
  // Boxes are returned in page coordinates, so the expected one, from "the" to the end of "words",
  // is turned as well.
  expect(passed && linesBetween(turned, ...passed)[0]).toEqual(applyToBox(turn, [40, 100, 130, 110]));
});
