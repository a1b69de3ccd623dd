/*
 * Checks where text lines break and which box results, in page coordinates whose y axis points up.
 * Each case gives a text and its rect, and expects the rounded box and the trimmed lines.
 */
import { textBlock } from './textBlock';
import { makeElement } from './XfdfElement';

/** Lays out a text of 20 points, whose lines are 25 points high. */
function layOut(text: string, rect: string, attributes: Record<string, string> = {}) {
  const style = makeElement('defaultstyle', {}, 'font: Helvetica 20pt;');
  const { box, lines } = textBlock(
    makeElement('freetext', { rect, ...attributes }, style, makeElement('contents', {}, text)),
  );
  // Widening goes in steps of 1%, so edges are fractions: 76 points become about 77.5, and the
  // right edge rounds to 88.
  return { box: box.map(Math.round), lines: lines.map((line) => line.text) };
}

// The boxes of earlier versions were measured with the fonts of the author's device.
it.each([
  ['widens a box that is slightly too narrow', '1/3/2027', '10,10,86,35', {}, [10, 10, 88, 35], ['1/3/2027']],
  ['widens it to the left', '1/3/2027', '10,10,86,35', { justification: 'right' }, [8, 10, 86, 35], ['1/3/2027']],
  ['widens it upwards on a rotated page', 'OK', '10,10,35,37', { rotation: '90' }, [10, 10, 35, 39], ['OK']],
  ['keeps the line breaks of other scripts', 'ทดสอบ ทดสอบ', '10,10,90,35', {}, [10, 10, 90, 35], ['ทดสอบ ทดสอบ']],
  ['keeps a narrow column', 'To VA 11', '10,10,40,85', {}, [10, 10, 40, 85], ['To', 'VA', '11']],
  [
    'extends a box that is too low',
    'Approved by Ingrid',
    '10,10,100,28',
    {},
    [10, -22, 100, 28],
    ['Approved', 'by Ingrid'],
  ],
])('%s', (_name, text, rect, attributes, box, lines) => {
  // The low box is 18 points high, which counts as one line. Even 1.2 times its width can't hold
  // that line, so the text wraps and two lines of 25 points move the bottom from 28 to -22.
  expect(layOut(text, rect, attributes)).toEqual({ box, lines });
});
