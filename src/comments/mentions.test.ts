/*
 * Checks how stored comments are read and shown: finding mentions by email address, replacing them
 * with names, and reducing markup to what the editor writes. The mention tests share one list of
 * people, whose entries stand for different cases.
 */
import { redoMarkupSymbol } from './commentMarkup';
import { getMentionEmail, getMentionIdByMentionEmail, getNewMentionEmail, renderMention } from './mentions';

/**
 * The second name contains markup, to test escaping. The third equals its email address, so it is
 * shown without the highlighting.
 */
const people = [
  { _id: 'a', email: 'ann@fernhill.example', name: 'Ann Lee', avatarRemoteId: '' },
  { _id: 'b', email: 'bo@fernhill.example', name: '<b onclick="x()">Bo</b>', avatarRemoteId: '' },
  { _id: 'c', email: 'cy@fernhill.example', name: 'cy@fernhill.example', avatarRemoteId: '' },
];
/**
 * The colour is written out here and has to equal Colors.ANNOTATION_1.
 */
const shown = (name: string) => `<span class="mention" style='font-weight:bold; color:#3885F8;'>${name}</span>`;

// Tags inside an address are kept, but move behind the name, which leaves an empty pair in the
// fourth row. In the last row nothing is replaced: the comma stays part of the first word, and the
// second address belongs to nobody in the list.
it.each([
  ['<p>hi @ann@fernhill.example you</p>', `<p>hi ${shown('Ann Lee')} you</p>`],
  ['<p>@ann@fernhill.example </p>', `<p>${shown('Ann Lee')} </p>`],
  ['<p>one two</p><p>@ann@fernhill.example</p>', `<p>one two</p><p>${shown('Ann Lee')}</p>`],
  ['<em>so @ann@fern<strong>hill.example</strong></em>', `<em>so ${shown('Ann Lee')}<strong></strong></em>`],
  ['<p>@cy@fernhill.example</p>', '<p>cy@fernhill.example</p>'],
  ['a\n@ann@fernhill.example', `a\n${shown('Ann Lee')}`],
  ['@ann@fernhill.example, @eve@fernhill.example', '@ann@fernhill.example, @eve@fernhill.example'],
])('shows mentioned users by their names: %s', (comment, expected) => {
  expect(renderMention(comment, people)).toBe(expected);
});

it('lists the email of every mention, but each user id only once', () => {
  const emails = getMentionEmail(
    '<p>@bo@fernhill.example @ann@fernhill.example</p><p>@bo@fernhill.example</p>',
    people,
  );
  // Emails follow the order of the text and may repeat; only the step to ids removes duplicates.
  expect(emails).toEqual(['bo@fernhill.example', 'ann@fernhill.example', 'bo@fernhill.example']);
  expect(getMentionIdByMentionEmail(emails, people)).toEqual(['b', 'a']);
});

it('lists only users who were not mentioned before the edit', () => {
  const before = '<p>@bo@fernhill.example</p>';
  expect(getNewMentionEmail(`${before}<p>and @ann@fernhill.example</p>`, before, people)).toEqual([
    'ann@fernhill.example',
  ]);
});

// Escaped tags become real ones in the first row, where the whole comment is escaped. Next to real
// tags they stay text, as do entities in a comment without tags.
it.each([
  ['&lt;p&gt;a &lt;strong&gt;b&lt;/strong&gt;&lt;/p&gt;', '<p>a <strong>b</strong></p>'],
  ['<p onclick="x()">a</p>', '<p>a</p>'],
  ['<p>&lt;img src=x onerror=x()&gt;</p>', '<p>&lt;img src=x onerror=x()&gt;</p>'],
  ['<script>x()</script>', '&lt;script&gt;x()&lt;/script&gt;'],
  ['<p>1 < 2 <<b>b</b></p>', '<p>1 &lt; 2 &lt;<b>b</b></p>'],
  ['<p>&lt;b&gt; &amp; 1 &lt; 2 &amp; 3</p>', '<p>&lt;b&gt; &amp; 1 &lt; 2 &amp; 3</p>'],
  ['1 &lt; 2 &amp; 3', '1 &lt; 2 &amp; 3'],
  ['<p>10&nbsp;km &amp;nbsp;</p>', '<p>10 km &amp;nbsp;</p>'],
  [
    '<ol><li data-list="bullet" onclick="x()"><span class="ql-ui"></span>a</li></ol>',
    '<ol><li data-list="bullet">a</li></ol>',
  ],
])('keeps only the markup that the editor writes: %s', (comment, expected) => {
  expect(redoMarkupSymbol(comment)).toBe(expected);
});

it('escapes markup in the name of a mentioned user', () => {
  expect(renderMention('@bo@fernhill.example', people)).toBe(shown('&lt;b onclick=&quot;x()&quot;&gt;Bo&lt;/b&gt;'));
});
