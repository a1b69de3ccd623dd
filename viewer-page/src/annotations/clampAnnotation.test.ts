/*
 * Checks that `clampAnnotation` and the shapes of the kinds keep hostile or broken sizes from
 * producing huge output, while ordinary annotations pass through untouched. Most cases build an
 * element, clamp it for one small page and measure the length of the result instead of its exact
 * content.
 */
import type { PageInfo } from '../engine/protocol';
import { kindOf } from './annotationKinds';
import { clampAnnotation } from './clampAnnotation';
import { makeElement } from './XfdfElement';

/**
 * `farthestOn` gives 2 * (400 + 500) = 1800 for this page, so coordinates are limited to 1800
 * points in either direction.
 */
const page: PageInfo = { key: 1, left: 0, bottom: 0, width: 400, height: 500, turns: 0 };

/**
 * Clamps first and then adds up the characters of all paths. A kind without shapes gives 0, which
 * the lower bound in the test below rejects.
 */
const pathLength = (element: ReturnType<typeof makeElement>) =>
  (kindOf(element)?.shapes?.(clampAnnotation(element, page)) ?? []).reduce((sum, { path }) => sum + path.length, 0);

const cloud = { rect: '0,0,100,100', width: '2', style: 'cloudy', intensity: '1' };

describe('oversized annotations', () => {
  // An intensity of -1.2 is chosen because `radiusOfBulges` would return 3 - 3 = 0 for it, leaving
  // no distance between the bulges.
  it.each([
    ['clouds with a negative intensity', makeElement('square', { ...cloud, intensity: '-1.2' })],
    ['corners far outside the page', makeElement('square', { ...cloud, rect: '-1e7,-1e7,1e7,1e7' })],
    ['waves with almost no height', makeElement('squiggly', { coords: '0,60,300,60,0,59.9999999,300,59.9999999' })],
    ['infinite sizes', makeElement('square', { ...cloud, width: 'Infinity', intensity: '1e999' })],
    ['a line without ends', makeElement('line', { rect: '0,0,100,100' })],
  ])('are drawn with a limited path: %s', (_, element) => {
    const length = pathLength(element);
    expect(length).toBeGreaterThan(0);
    expect(length).toBeLessThan(3_000_000);
  });

  it.each(['\n', '\r'])('lose the lines of text that do not fit on the page: %j', (lineEnd) => {
    // The limit on characters alone would leave 50,000 lines, which take 150,000 characters as
    // JSON. Only the limit of 5,000 lines gets below the bound.
    const text = makeElement('freetext', {}, makeElement('contents', {}, `a${lineEnd}`.repeat(300_000)));
    expect(JSON.stringify(clampAnnotation(text, page)).length).toBeLessThan(100_000);
  });

  it('lose dashes that are too short to see', () => {
    const dashesOf = (dashes: string) => clampAnnotation(makeElement('square', { dashes }), page).attributes.dashes;
    // The first pair adds up to 0.02, less than 0.25 for each of its two lengths. A zero is fine
    // as long as the average is long enough.
    expect(['0.01,0.01', '0,2', '3,1'].map(dashesOf)).toEqual([undefined, '0,2', '3,1']);
  });

  it('are drawn with a solid line instead of too many dashes', () => {
    const dashesWith = (strokes: number) => {
      // Each stroke is a diagonal of about 640 points and so has about 640 dashes. Nine strokes
      // stay far below `maxDashes`, and 900 exceed it.
      const gestures = Array.from({ length: strokes }, () => makeElement('gesture', {}, '0,0;400,500'));
      const ink = makeElement('ink', { style: 'dash', dashes: '1,1' }, makeElement('inklist', {}, ...gestures));
      return kindOf(ink)?.shapes?.(ink)[0].dashes;
    };
    expect([9, 900].map(dashesWith)).toEqual([[1, 1], undefined]);
  });

  it('lose long content even in unknown attributes and elements', () => {
    const long = 'x'.repeat(1_000_000);
    const inside = makeElement('unheard-of', { 'unheard-of': long }, long);
    // Three texts of a million characters go in, and each is cut to 100,000.
    const element = clampAnnotation(makeElement('square', { 'unheard-of': long }, inside), page);
    expect(JSON.stringify(element).length).toBeLessThan(400_000);
  });

  it('stay the same object if nothing is oversized', () => {
    const gesture = makeElement('gesture', {}, '1,2;30.5,-40');
    const ink = makeElement('ink', { rect: '1,-40,30.5,2', width: '2pt' }, makeElement('inklist', {}, gesture));
    expect(clampAnnotation(ink, page)).toBe(ink);
  });
});
