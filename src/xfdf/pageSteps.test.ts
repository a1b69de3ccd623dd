/*
 * Checks that the text of a page change becomes steps with indexes from 0, and that a step then
 * moves, drops or keeps pages as expected. The first tests give readPageSteps JSON, while
 * pageIndexAfter and validStep get steps built by hand. The tests share nothing but a constant
 * list of a million page numbers.
 */
import { type PageStep, pageIndexAfter, readPageSteps, validStep } from './pageSteps';

it.each([
  ['INSERT_BLANK_PAGE', { insertPages: [2, 4] }, { kind: 'insertBlank', indexes: [1, 3] }],
  ['ROTATE_PAGE', { rotatePages: [1] }, { kind: 'rotate', indexes: [0] }],
  ['REMOVE_PAGE', { pagesRemove: [3] }, { kind: 'delete', indexes: [2] }],
  ['MOVE_PAGE', { pagesToMove: [5], insertBeforePage: 2 }, { kind: 'move', from: 4, to: 1 }],
])('reads the page change %s', (type, option, step) => {
  expect(readPageSteps(JSON.stringify({ type, roomId: 'r', option }))).toEqual([step]);
  expect(readPageSteps(JSON.stringify([{ type: 'MERGE_PAGE' }, { type, option }]))).toEqual([step]);
});

const endless = Array.from({ length: 1_000_000 }, () => 1);

it.each([
  ['inserted pages in any order', 'INSERT_BLANK_PAGE', { insertPages: [4, 0, 2, 2] }, [1, 1, 3]],
  ['an absurd number of inserted pages as no change', 'INSERT_BLANK_PAGE', { insertPages: endless }, undefined],
  ['a page that is listed many times only once', 'REMOVE_PAGE', { pagesRemove: endless }, [0]],
])('reads %s', (_, type, option, indexes) => {
  const [step] = readPageSteps(JSON.stringify({ type, option }));
  // More than 1000 blank pages yield no step at all, so step is undefined here and the expression
  // passes that on.
  expect(step && 'indexes' in step && step.indexes).toEqual(indexes);
});

it.each(['', 'no json', 'null', '[3]'])('reads no page changes from %j', (text) =>
  expect(readPageSteps(text)).toEqual([]),
);

it.each<[string, PageStep, string]>([
  ['insertBlank', { kind: 'insertBlank', indexes: [1, 3] }, 'a-b-cd'],
  ['delete', { kind: 'delete', indexes: [0, 2] }, 'bd'],
  ['move down', { kind: 'move', from: 0, to: 2 }, 'bcad'],
  ['move up', { kind: 'move', from: 3, to: 1 }, 'adbc'],
])('returns the new page indexes after %s', (_, step, expected) => {
  const order = [...'-'.repeat(expected.length)];
  [...'abcd'].forEach((page, index) => {
    // For blank pages at 1 and 3, b goes from 1 to 2, and d from 3 to 4 and then to 5. That leaves
    // the dashes at 1 and 3: a-b-cd.
    const newIndex = pageIndexAfter(step, index);
    if (newIndex !== undefined) order[newIndex] = page;
  });
  expect(order.join('')).toBe(expected);
});

it.each<[string, PageStep]>([
  ['a missing page', { kind: 'rotate', indexes: [9] }],
  ['no page left', { kind: 'delete', indexes: [0, 1, 2] }],
  ['a move beyond the last page', { kind: 'move', from: 0, to: 3 }],
])('discards a page change that no longer fits: %s', (_, step) => expect(validStep(step, 3)).toBeUndefined());
