/*
 * Checks how markup is read into paragraphs and runs: text without tags, a paragraph that holds
 * only a line break, nested formats beside escaped angle brackets, and two lists in a row whose
 * numbers and bullets must stay apart.
 */
import { readRichText } from './richText';

it.each([
  ['plain', [{ runs: [{ text: 'plain' }] }]],
  ['<p>a</p><p><br></p><p>b</p>', [{ runs: [{ text: 'a' }] }, { runs: [] }, { runs: [{ text: 'b' }] }]],
  [
    '<p>a <strong>b<em>c</em></strong> &lt;d&gt;</p>',
    [{ runs: [{ text: 'a ' }, { text: 'b', bold: true }, { text: 'c', bold: true, italic: true }, { text: ' <d>' }] }],
  ],
  [
    '<ol><li data-list="ordered">a</li><li data-list="bullet">b</li><li data-list="ordered">c</li></ol><ul><li>d</li></ul>',
    [
      { marker: '1.', runs: [{ text: 'a' }] },
      { marker: '•', runs: [{ text: 'b' }] },
      { marker: '2.', runs: [{ text: 'c' }] },
      { marker: '•', runs: [{ text: 'd' }] },
    ],
  ],
])('reads %s', (markup, expected) => {
  expect(readRichText(markup)).toEqual(expected);
});
