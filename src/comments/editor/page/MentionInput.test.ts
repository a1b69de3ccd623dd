/*
 * Takes one mention from the at sign to its insertion, with mocks in place of the page. The steps
 * share one instance, so their order matters.
 */
import { MentionInput } from './MentionInput';

it('inserts the selected user on Enter, and then leaves the keys to the text', () => {
  const tell = jest.fn();
  const replace = jest.fn();
  const mentions = new MentionInput(tell, replace);
  const type = (text: string) =>
    mentions.hear({ text: `${text}\n`, delta: { ops: [{ retain: text.length - 1 }, { insert: text.slice(-1) }] } });

  type('Hi @');
  expect(mentions.press('ArrowDown')).toBe(false);
  mentions.offer(['ann@fernhill.example', 'bo@fernhill.example']);
  expect(mentions.press('Enter')).toBe(false);
  type('Hi @b');
  // With nobody chosen, ArrowUp gives (0 - 1 + 2) % 2 = 1, the last person. Enter inserts that
  // address and ends the mention.
  expect(['ArrowUp', 'Enter', 'Enter', 'ArrowDown'].map((key) => mentions.press(key))).toEqual([
    true,
    true,
    false,
    false,
  ]);
  expect(replace.mock.calls).toEqual([[{ start: 3, end: 5 }, '@bo@fernhill.example ']]);
  expect(tell.mock.lastCall).toEqual([{ type: 'mention-change', data: {} }]);
});
