/*
 * Checks the calculation of form fields in three stages: recognising the script, reading typed
 * numbers, and working out the changed values in order of dependency.
 */
import { calculate, readCalculation, readNumber } from './calculation';

it.each([
  ['AFSimple_Calculate("SUM", new Array ("a", "b c"));', { operation: 'SUM', fieldNames: ['a', 'b c'] }],
  ['AFSimple_Calculate("AVG", ["a\\"b"])', { operation: 'AVG', fieldNames: ['a"b'] }],
  ['AFSimple_Calculate("MAX", "a, b")', { operation: 'MAX', fieldNames: ['a', 'b'] }],
  ['AFSimple_Calculate("SUM", new Array ("a")); app.alert("b");', undefined],
  ['AFSimple_Calculate("SUM", names)', undefined],
  ['event.value = 1', undefined],
])('reads the calculation %s', (script, calculation) => {
  expect(readCalculation(script)).toEqual(calculation);
});

it.each([
  ['2.5', '.', 2.5],
  ['2,5', '.', 2.5],
  ['€ 1,234.50', '.', 1234.5],
  ['1.234,50 €', ',', 1234.5],
  ['1,234', '.', 1234],
  ['1,234', ',', 1.234],
  ['1 234 567', '.', 1234567],
  ['1.234.567', '.', 1234567],
  ['−3', '.', -3],
  ['none', '.', 0],
] as const)('reads "%s" as a number (decimal separator "%s")', (text, separator, number) => {
  expect(readNumber(text, separator)).toBe(number);
});

it('calculates sums after the fields that they depend on, except in circles', () => {
  // Without `calculation` the script ends in `(undefined)`, which isn't recognised, so the field
  // counts as plain input.
  const field = (value: string, calculation?: string) => ({
    value,
    decimalSeparator: ',' as const,
    calculation: readCalculation(`AFSimple_Calculate(${calculation})`),
  });
  // `total` comes before `item.1`, which it needs: "item" stands for both items, so 3 × 2.5 = 7.5
  // is calculated first, then 7.5 + 0.1 + 0.2 = 7.8. `same` is left out because "3,00" already
  // equals 3, and `circle` because its sum includes its own NaN.
  const fields = {
    total: field('9', '"SUM", new Array("item", "shipping")'),
    'item.1': field('', '"PRD", new Array("count", "price")'),
    'item.2': field('0,1'),
    count: field('3'),
    price: field('2,5'),
    shipping: field('0,2'),
    same: field('3,00', '"MIN", new Array("count")'),
    circle: field('4', '"SUM", new Array("circle", "count")'),
  };
  expect(Object.fromEntries(calculate(new Map(Object.entries(fields))))).toEqual({ total: '7,8', 'item.1': '7,5' });
});
