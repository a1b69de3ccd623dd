import { readRichText } from './richText';

it.each([
  ['plain', [{ runs: [{ text: 'plain' }] }]],
  ['<p>a</p><p><br></p><p>b</p>', [{ runs: [{ text: 'a' }] }, { runs: [] }, { runs: [{ text: 'b' }] }]],
  [
    '<p>a <strong>b<em>c</em></strong> &lt;d&gt;</p>',
    [{ runs: [{ text: 'a ' }, { text: 'b', bold: true }, { text: 'c', bold: true, italic: true }, { text: ' <d>' }] }],
  ],
  [
    '<ol><li data-list="ordered">a</li><li data-list="ordered">b</li><li data-list="bullet">c</li></ol>',
    [
      { marker: '1.', runs: [{ text: 'a' }] },
      { marker: '2.', runs: [{ text: 'b' }] },
      { marker: '•', runs: [{ text: 'c' }] },
    ],
  ],
])('reads %s', (markup, expected) => {
  expect(readRichText(markup)).toEqual(expected);
});
