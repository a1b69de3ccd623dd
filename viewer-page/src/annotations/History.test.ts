/*
 * Checks that undoing and replaying edits leaves other users' changes alone, and that `History`
 * orders, groups and drops steps. The merge functions run on small elements built by hand. The
 * steps given to `History` carry only names, because it hands them to the replay callback and
 * itself looks only at whether their lists are empty.
 */
import { History, withDifference, withReplayedEdit } from './History';
import { makeElement } from './XfdfElement';

it('undoes only the changes of the step itself', () => {
  const before = makeElement('square', { color: 'red', width: '1' }, makeElement('contents', {}, 'old'));
  const after = makeElement('square', { color: 'blue', width: '1', style: 'dash' }, makeElement('contents', {}, 'new'));
  // Meanwhile, another user has made the line thicker and added an element.
  const now = {
    ...after,
    attributes: { ...after.attributes, width: '5' },
    children: [...after.children, makeElement('theirs')],
  };
  // `width` stays 5 because it is equal in `before` and `after`, and `style` goes because `before`
  // lacks it. Untouched children come first, so `theirs` precedes the restored `contents`.
  expect(withDifference(now, after, before)).toEqual({
    name: 'square',
    attributes: { color: 'red', width: '5' },
    children: [makeElement('theirs'), makeElement('contents', {}, 'old')],
  });
});

it('replays an edit unless another user has overwritten a part of it', () => {
  const versions = (values: [words: string, rect: string, color: string][]) =>
    values.map(([words, rect, color]) => makeElement('freetext', { rect, color }, makeElement('contents', {}, words)));
  const [before, after, rewritten, recoloured] = versions([
    ['short', '0,0,9,9', 'red'],
    ['very long', '0,0,30,9', 'red'],
    ['Very long', '0,0,30,9', 'red'],
    ['very long', '0,0,30,9', 'blue'],
  ]);
  // The edit changed the words, and so did the other user, so the very same object must come back.
  // The colour below isn't part of the edit, so words and box are still reverted.
  expect(withReplayedEdit(rewritten, after, before)).toBe(rewritten);
  expect(withReplayedEdit(recoloured, after, before)).toEqual({
    ...before,
    attributes: { rect: '0,0,9,9', color: 'blue' },
  });
});

describe('history', () => {
  const step = (name: string) => ({ annotations: [{ name }] });
  /** Undoes all steps and returns the names of their annotations. */
  const undoAll = (history: History) => {
    const names: string[][] = [];
    // The first undo must run before `canUndo` is read: steps in an open group don't count until
    // `undo` closes it.
    do {
      history.undo((undone) => {
        names.push(undone.annotations.map(({ name }) => name));
        return undone;
      });
    } while (history.canUndo.value);
    return names;
  };

  it('undoes steps, and clears redo after a new step', () => {
    const history = new History();
    history.add(step('a'));
    history.add(step('b'));
    history.undo((undone) => undone);
    expect(history.canRedo.value).toBe(true);
    history.add(step('c'));
    // `canRedo` is read first, since `undoAll` fills the redo steps again.
    expect([history.canRedo.value, undoAll(history)]).toEqual([false, [['c'], ['a']]]);
  });

  it('undoes a group as one step, even if the group was not closed', () => {
    const history = new History();
    history.beginGroup();
    history.add(step('a'));
    history.add(step('b'));
    expect(undoAll(history)).toEqual([['a', 'b']]);
  });
});
