import { History, withDifference } from './History';
import { makeElement } from './XfdfElement';

it('takes back only what the step had changed', () => {
  const before = makeElement('square', { color: 'red', width: '1' }, makeElement('contents', {}, 'old'));
  const after = makeElement('square', { color: 'blue', width: '1', style: 'dash' }, makeElement('contents', {}, 'new'));
  // Meanwhile a colleague made the line thicker and added something.
  const now = {
    ...after,
    attributes: { ...after.attributes, width: '5' },
    children: [...after.children, makeElement('theirs')],
  };
  expect(withDifference(now, after, before)).toEqual({
    name: 'square',
    attributes: { color: 'red', width: '5' },
    children: [makeElement('theirs'), makeElement('contents', {}, 'old')],
  });
});

describe('history', () => {
  const step = (name: string) => ({ marks: [{ name }] });

  it('goes back and forth, and forgets the way forward at a new step', () => {
    const history = new History();
    history.add(step('a'));
    history.add(step('b'));
    expect(history.takeUndo()).toEqual(step('b'));
    expect(history.canRedo.value).toBe(true);
    history.add(step('c'));
    expect([history.canRedo.value, history.takeUndo(), history.takeUndo(), history.takeUndo()]).toEqual([
      false,
      step('c'),
      step('a'),
      undefined,
    ]);
  });

  it('makes one step of a group, also of one that nobody ended', () => {
    const history = new History();
    history.beginGroup();
    history.add(step('a'));
    history.add(step('b'));
    expect(history.takeUndo()?.marks).toEqual([{ name: 'a' }, { name: 'b' }]);
  });
});
