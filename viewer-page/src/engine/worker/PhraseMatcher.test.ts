/*
 * Runs the matcher over short texts in several scripts and over one very large set of lines. Each
 * redacted text goes back through the same matcher, which must then find nothing.
 */
import { isDistinctive, PhraseMatcher } from './PhraseMatcher';

it.each([
  ['Ann Hall', '1. On ANN_HALL, Ann Halle and Joann Hall', '1. On ████████, Ann Halle and Joann Hall'],
  ['Ann Hall', 'Ann Ann Hall Hall', 'Ann ███ ████ Hall'],
  ['José O’Brien', "For Jose\u0301 O'Brien", 'For ████ ███████'],
  ['ΝΙΚΟΣ ΠΑΠΠΑΣ', 'ΝΙΚΟΣ.ΠΑΠΠΑΣ.PDF', '████████████.PDF'],
  ['山田太郎', '氏名山田太郎様', '氏名████様'],
  ['홍길동', '홍길동은', '███은'],
  ['สมชาย ใจดี', 'คุณสมชาย ใจดีครับ', 'คุณ█████ ████ครับ'],
  ['משה כהן', 'למשה כהן', 'ל███ ███'],
])('finds "%s" in "%s"', (line, text, rest) => {
  expect(isDistinctive(line)).toBe(true);
  // The extra line "1." has a single character, so it must be ignored: the first row keeps its
  // "1."
  const finder = new PhraseMatcher([line, '1.']);
  expect(finder.redactText(text)).toBe(rest);
  expect(finder.matches(rest)).toBe(false);
});

it('finds each of many lines, even inside other lines', () => {
  const lines = Array.from({ length: 20_000 }, (_, index) => `Line ${index} of a long report that goes on and on`);
  const finder = new PhraseMatcher([...lines, 'long report']);
  // The shorter line comes first because its last word is reached earlier in the text.
  expect(finder.find(`${lines[19_999]}.`).map(({ line }) => line)).toEqual([
    'long report',
    lines[19_999].toLowerCase(),
  ]);
});
