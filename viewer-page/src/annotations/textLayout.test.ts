/*
 * Checks line breaking, its speed on 200,000 code units, and the detection of text direction.
 */
import { hasRightToLeftText, wrapText } from './textLayout';

const digitWidth = 0.556;

it.each([
  ['breaks between words', '123 456 78901', ['123 456 ', '78901']],
  ['breaks a word that is longer than the line', '01234567890123456789 12', ['01234567', '89012345', '6789 12']],
  ['keeps line breaks and trailing spaces', '12\n\n345678   ', ['12', '', '345678   ']],
  ['does not split characters of two code units', '0123456😀😀', ['0123456', '😀😀']],
  ['does not split letters and their accents', '0000000e\u03010', ['0000000e\u0301', '0']],
])('%s', (_name, text, lines) => {
  // Eight digits fill a line at this width and font size. Spaces at the end of a word may extend
  // beyond it.
  expect(wrapText(text, 800 * digitWidth, 100)).toEqual(lines);
});

// With repeated measuring, these would take minutes.
it.each([
  ['letters without spaces', '語', 80, 2500],
  ['short words in a wide box', 'i ', 20_000, 3],
  ['characters without a width', '\u200b\ufeff', 40, 1],
  ['letters in a box without a width', 'a', 0, 5000],
])('wraps long text quickly: %s', (_name, piece, width, lineCount) => {
  // At font size 1, a width of 80 holds 80 wide characters, hence 2500 lines. Without a width,
  // each letter takes a line until `maxLines` cuts the result.
  expect(wrapText(piece.repeat(200_000 / piece.length), width, 1)).toHaveLength(lineCount);
});

it.each([
  ['1. مرحبا world', true],
  ['שלום', true],
  ['Hello, שלום', false],
  ['12:30', false],
])('detects whether "%s" is right-to-left text: %s', (text, isFromRight) => {
  // Digits and punctuation before the first letter are skipped; without letters, the result is
  // false.
  expect(hasRightToLeftText(text)).toBe(isFromRight);
});
