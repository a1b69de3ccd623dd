/*
 * Checks which of two commands for the same ID wins in `isSuperseded`. The helpers build minimal
 * commands that differ in action, date or color, and each row of the table gives the incoming
 * command, the known one and whether the known one wins.
 */
import { isSuperseded } from './concurrentEdits';

/**
 * `second` must be a single digit: 5 gives `D:20240102030405Z`, while 10 would make the date one
 * digit too long.
 */
const command = (action: string, second: number, color = '') =>
  `<xfdf><${action}><ink name="a" date="D:2024010203040${second}Z" color="${color}"/></${action}></xfdf>`;
const deletion = (second: number) => `<xfdf><delete><id date="D:2024010203040${second}Z">a</id></delete></xfdf>`;
/**
 * `date` is the whole attribute with its leading space, so an empty string leaves it out.
 */
const field = (date: string) => `<xfdf><fields><field name="a"${date}><value>1</value></field></fields></xfdf>`;
const undatedDeletion = '<xfdf><delete><id>a</id></delete></xfdf>';

it.each([
  ['an earlier change', command('modify', 5), command('modify', 6), true],
  ['a later change', command('modify', 6), command('modify', 5), false],
  ['the same change', command('modify', 5), command('modify', 5), false],
  ['an earlier deletion', deletion(5), command('modify', 6), true],
  ['a later deletion', deletion(6), command('modify', 5), false],
  ['an addition that is older than the deletion', command('add', 5), deletion(6), true],
  ['an annotation restored by undo after the deletion', command('add', 6), deletion(5), false],
  ['the deletion of an older app', undatedDeletion, command('modify', 6), false],
  ['a change after the deletion of an older app', command('modify', 6), undatedDeletion, false],
  ['an earlier form field', field(' date="D:20240102030405Z"'), field(' date="D:20240102030406Z"'), true],
  ['an annotation with the ID of a later form field', command('modify', 5), field(' date="D:20240102030406Z"'), false],
  ['the form field of an older app', field(''), field(' date="D:20240102030406Z"'), false],
])('decides whether a known change replaces %s', (_case, incoming, known, expected) => {
  expect(isSuperseded(incoming, known)).toBe(expected);
});

it('chooses the same change on every device if both were made in the same second', () => {
  // Both dates are equal, so the text decides: `#0` sorts before `#F`, and `one` is superseded in
  // either order of arrival.
  const [one, other] = [command('modify', 5, '#000000'), command('modify', 5, '#FFFFFF')];
  expect(isSuperseded(one, other)).toBe(!isSuperseded(other, one));
});
