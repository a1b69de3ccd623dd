import { hasRightToLeftText, wrapText } from './textLayout';

/** Every letter as wide as the font is high. */
const measure = (text: string, fontSize: number) => text.length * fontSize;

it.each([
  ['breaks between words', 'one two three', ['one two ', 'three']],
  ['breaks a word that is longer than the line', 'abcdefghijklmnopqrst uv', ['abcdefgh', 'ijklmnop', 'qrst uv']],
  ['keeps line breaks and blanks at the end', 'ab\n\ncdefghi   ', ['ab', '', 'cdefghi   ']],
  ['keeps signs of two units whole', 'abcdefg😀😀', ['abcdefg', '😀😀']],
])('%s', (_name, text, lines) => {
  expect(wrapText(text, 8, 1, measure)).toEqual(lines);
});

it.each([
  ['letters without spaces', '語', 80, 1, 2500],
  ['short words in a wide box', 'i ', 90_000, 1, 3],
  ['characters of no width', '\u200b\ufeff', 40, 0, 1],
  ['letters in a box of no width', 'a', 0, 1, 5000],
])('measures little more than there is: %s', (_name, piece, width, characterWidth, lineCount) => {
  let measured = 0;
  const text = piece.repeat(200_000 / piece.length);
  const lines = wrapText(text, width, 1, (part) => {
    measured += part.length;
    return part.length * characterWidth;
  });
  expect(lines).toHaveLength(lineCount);
  expect(measured).toBeLessThan(text.length * 40);
});

it.each([
  ['1. مرحبا world', true],
  ['שלום', true],
  ['Hello, שלום', false],
  ['12:30', false],
])('%s reads from the right: %s', (text, isFromRight) => {
  expect(hasRightToLeftText(text)).toBe(isFromRight);
});
