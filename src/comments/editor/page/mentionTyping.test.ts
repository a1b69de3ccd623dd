/*
 * Checks findTypedMention with single edits, each given as the resulting text and a delta,
 * together with the mention known before the edit.
 */
import { findTypedMention } from './mentionTyping';

/**
 * At position 0 the retain step is left out, which covers the fallback to 0 when the delta begins
 * with an insertion.
 */
const typed = (text: string, position: number, length = 1) => ({
  text: `${text}\n`,
  delta: { ops: [...(position ? [{ retain: position }] : []), { insert: text.slice(position, position + length) }] },
});
const deleted = (text: string, position: number) => ({
  text: `${text}\n`,
  delta: { ops: [...(position ? [{ retain: position }] : []), { delete: 1 }] },
});

// In the row that loses a letter, position 5 lies within the earlier span of 3 to 6, and nothing
// is inserted, so the mention now ends at 5. Position 10 lies behind that span and abandons it.
it.each([
  ['begins a comment', typed('@', 0), undefined, { start: 0, end: 1 }],
  ['begins a word', typed('Hi @', 3), undefined, { start: 3, end: 4 }],
  ['stands in front of an earlier mention', typed('Hi @@ann@b.cd ', 3), undefined, { start: 3, end: 4 }],
  ['belongs to an email address', typed('ann@', 3), undefined, undefined],
  ['begins a line', typed('Hi\n@', 3), undefined, undefined],
  ['is followed by letters', typed('Hi @to', 5), { start: 3, end: 5 }, { start: 3, end: 6 }],
  ['is followed by its first letter', typed('@t', 1), { start: 0, end: 1 }, { start: 0, end: 2 }],
  ['loses a letter', deleted('Hi @t', 5), { start: 3, end: 6 }, { start: 3, end: 5 }],
  ['is followed by a space', typed('Hi @to ', 6), { start: 3, end: 6 }, undefined],
  ['is deleted', deleted('Hi ', 3), { start: 3, end: 4 }, undefined],
  ['is left for another position', typed('Hi @to youx', 10), { start: 3, end: 6 }, undefined],
])('detects whether a mention is being typed when an at sign %s', (_when, change, earlier, expected) => {
  expect(findTypedMention(change, earlier)).toEqual(expected);
});
