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

it('measures little more than there is, however long a text without blanks may be', () => {
  let measured = 0;
  const text = '語'.repeat(100_000);
  const lines = wrapText(text, 40, 1, (part) => {
    measured += part.length;
    return part.length;
  });
  expect(lines).toHaveLength(2500);
  expect(measured).toBeLessThan(text.length * 20);
});

it.each([
  ['1. مرحبا world', true],
  ['שלום', true],
  ['Hello, שלום', false],
  ['12:30', false],
])('%s reads from the right: %s', (text, isFromRight) => {
  expect(hasRightToLeftText(text)).toBe(isFromRight);
});
