import type { PageText } from '../engine/protocol';
import { characterNear, isOnText, linesBetween, wordAround, wordsBetween } from './textRuns';

/** Letters of 10 by 10, the first line uppermost. */
function page(...lines: string[]): PageText {
  const letters = lines.flatMap((line, row) => [...`${line}\n`].map((letter, column) => ({ letter, row, column })));
  const boxes = letters.flatMap(({ letter, row, column }) => {
    const [left, bottom] = [column * 10, 100 - row * 20];
    return letter === '\n' ? [0, 0, 0, 0] : [left, bottom, left + 10, bottom + 10];
  });
  return {
    characters: Uint32Array.from(letters, ({ letter }) => letter.codePointAt(0) ?? 0),
    boxes: Float32Array.from(boxes),
  };
}

const text = page('Đọc the words', 'of this page');

it.each([
  ['on a letter', { x: 45, y: 105 }, 't'],
  ['behind the end of a line', { x: 400, y: 105 }, 's'],
  ['between two lines, nearer to the lower one', { x: 5, y: 92 }, 'o'],
])('finds the character %s', (_, point, letter) => {
  expect(String.fromCodePoint(text.characters[characterNear(text, point)])).toBe(letter);
});

it('finds whole words, accents included', () => {
  expect(wordsBetween(text, ...wordAround(text, 1))).toBe('Đọc');
});

it('gives one box a line', () => {
  const last = characterNear(text, { x: 15, y: 85 });
  expect(linesBetween(text, 8, last)).toEqual([
    [80, 100, 130, 110],
    [0, 80, 20, 90],
  ]);
  expect(wordsBetween(text, 8, last)).toBe('words\nof');
});

it('tells paper from text', () => {
  expect([isOnText(text, { x: 5, y: 105 }, 3), isOnText(text, { x: 300, y: 105 }, 3)]).toEqual([true, false]);
  expect(characterNear(page(), { x: 0, y: 0 })).toBe(-1);
});
