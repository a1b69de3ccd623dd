/*
 * Checks `splitByKey` by joining its parts again with each match in square brackets, so a lost,
 * repeated or misplaced character fails as well.
 */
import { splitByKey } from './splitByKey';

test.each([
  ['Annual Report', 'an', '[An]nual Report'],
  ['banana', 'AN', 'b[an][an]a'],
  ['Plan (v1.2)', '(v1.', 'Plan [(v1.]2)'],
  ['Plan', '', 'Plan'],
  ['Plan', 'x', 'Plan'],
  // In lower case, `İ` becomes two characters.
  ['İstanbul an', 'an', 'İstanbul an'],
])('finds the matches in "%s" for "%s"', (name, key, marked) => {
  const text = splitByKey(name, key).map((part) => (part.isMatch ? `[${part.text}]` : part.text));
  expect(text.join('')).toBe(marked);
});
