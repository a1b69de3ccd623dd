import { isSuperseded } from './concurrentEdits';

const command = (action: string, second: number, color = '') =>
  `<xfdf><${action}><ink name="a" date="D:2024010203040${second}Z" color="${color}"/></${action}></xfdf>`;
const deletion = '<xfdf><delete><id>a</id></delete></xfdf>';

it.each([
  ['an earlier change', command('modify', 5), command('modify', 6), true],
  ['a later change', command('modify', 6), command('modify', 5), false],
  ['the same change', command('modify', 5), command('modify', 5), false],
  ['a deletion, whatever else happened', deletion, command('modify', 6), false],
  ['a modification after the deletion', command('modify', 6), deletion, true],
  ['what Undo adds again after the deletion', command('add', 5), deletion, false],
])('%s: superseded %s', (_case, incoming, known, expected) => {
  expect(isSuperseded(incoming, known)).toBe(expected);
});

it('picks the same change everywhere if both were made within a second, and the last one of a single sender', () => {
  const [one, other] = [command('modify', 5, '#000000'), command('modify', 5, '#FFFFFF')];
  expect(isSuperseded(one, other)).toBe(!isSuperseded(other, one));
  expect([isSuperseded(one, other, true), isSuperseded(other, one, true)]).toEqual([false, false]);
});
