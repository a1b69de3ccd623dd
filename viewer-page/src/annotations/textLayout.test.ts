import { hasRightToLeftText, wrapText } from './textLayout';

/** Every letter as wide as the font is high. */
const measure = (text: string, fontSize: number) => text.length * fontSize;

it.each([
  ['breaks between words', 'one two three', ['one two ', 'three']],
  ['breaks a word that is longer than the line', 'abcdefghijklmnopqrst uv', ['abcdefgh', 'ijklmnop', 'qrst uv']],
  ['keeps line breaks and trailing spaces', 'ab\n\ncdefghi   ', ['ab', '', 'cdefghi   ']],
  ['does not split characters of two code units', 'abcdefg😀😀', ['abcdefg', '😀😀']],
])('%s', (_name, text, lines) => {
  expect(wrapText(text, 8, 1, measure)).toEqual(lines);
});

it.each([
  ['letters without spaces', '語', 80, 1, 2500],
  ['short words in a wide box', 'i ', 90_000, 1, 3],
  ['characters without a width', '\u200b\ufeff', 40, 0, 1],
  ['letters in a box without a width', 'a', 0, 1, 5000],
])('measures long text without much repetition: %s', (_name, piece, width, characterWidth, lineCount) => {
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
])('detects whether "%s" is right-to-left text: %s', (text, isFromRight) => {
  expect(hasRightToLeftText(text)).toBe(isFromRight);
});
