import { cutStroke } from './eraserTool';
import { simplifyStroke } from './inkTool';

const line = (...xs: number[]) => xs.map((x) => ({ x, y: 0 }));

it.each([
  [
    'in the middle',
    50,
    [
      [0, 40],
      [60, 100],
    ],
  ],
  ['at the end', 100, [[0, 90]]],
  ['beside it', 150, [[0, 100]]],
])('rubbing cuts a line %s', (_, x, pieces) => {
  expect(cutStroke(line(0, 100), { x, y: 0 }, 10)).toEqual(pieces.map((piece) => line(...piece)));
});

it('rubbing takes away what lies under the eraser whole', () => {
  expect(cutStroke(line(0, 3, 6), { x: 3, y: 0 }, 10)).toEqual([]);
});

it('a drawn line keeps its corners and loses the points between', () => {
  const corner = [...line(0, 10, 20, 30), { x: 30, y: 10 }, { x: 30, y: 20 }];
  expect(simplifyStroke(corner, 0.5)).toEqual([corner[0], corner[3], corner[5]]);
});
