/*
 * Tests the geometry of the eraser and the ink tool, and how both behave if a drawing changes
 * between the start and the end of a drag. The first tests call the geometry functions directly.
 * The others run the tools against a small editor that keeps its elements in a map, which a test
 * can alter in the middle of a drag.
 */
import type { AnnotationStore } from '../annotations/AnnotationStore';
import { strokesOf, withStrokes } from '../annotations/geometry';
import { makeElement, type XfdfElement } from '../annotations/XfdfElement';
import type { DrawingContext } from './DrawingContext';
import { createEraserTool, cutStroke } from './eraserTool';
import { createInkTool, simplifyStroke } from './inkTool';
import type { PointerPosition } from './Tool';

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
  ['not at all', 150, [[0, 100]]],
])('cuts a line only where the eraser touches it: %s', (_, x, pieces) => {
  // The last argument is the reach of the eraser. At 50 with a reach of 10 it removes 40 to 60, so
  // two pieces remain. At 150 it does not reach the end at 100.
  expect(cutStroke(line(0, 100), { x, y: 0 }, 10)).toEqual(pieces.map((piece) => line(...piece)));
});

it('erases a line completely that lies under the eraser', () => {
  expect(cutStroke(line(0, 3, 6), { x: 3, y: 0 }, 10)).toEqual([]);
});

it('keeps the corners of a drawn line, and removes the points between them', () => {
  const corner = [...line(0, 10, 20, 30), { x: 30, y: 10 }, { x: 30, y: 20 }];
  // Indexes 0, 3 and 5 are the start, the bend at 30, 0 and the end. The others lie on straight
  // lines between them.
  expect(simplifyStroke(corner, 0.5)).toEqual([corner[0], corner[3], corner[5]]);
});

describe('if another user changes the drawing meanwhile', () => {
  const elements = new Map<string, XfdfElement>();
  // Adding an element under a known name replaces the old one, as a change by another user would.
  const put = (element: XfdfElement) => elements.set(element.attributes.name, element);
  const nothing = () => {};
  const context = {
    editor: {
      find: (name: string) => elements.get(name),
      add: put,
      change: nothing,
      // Stores the changed elements and ignores any further argument, which is enough for these
      // tests.
      changeAndRemove: (changed: XfdfElement[]) => changed.forEach(put),
      canChange: () => true,
    } as unknown as DrawingContext['editor'],
    style: () => ({ color: '#FF0000', width: 2, opacity: 1 }),
    preview: nothing,
    hide: nothing,
    endPreview: nothing,
    showDone: nothing,
  };
  const handAt = (x: number) => ({ page: { key: 1 }, point: { x, y: 0 }, pixelsPerPoint: 1 }) as PointerPosition;
  beforeEach(() => elements.clear());

  it('keeps a stroke that was to join a deleted drawing', () => {
    const tool = createInkTool(context);
    tool.begin(handAt(0))?.end(handAt(0));
    const second = tool.begin(handAt(0));
    // Stands for the other user deleting the drawing after the second stroke has begun.
    elements.clear();
    second?.end(handAt(0));
    expect(elements.size).toBe(1);
  });

  it('keeps added strokes when erasing', () => {
    const drawing = (...strokes: { x: number; y: number }[][]) =>
      withStrokes(makeElement('ink', { name: 'shared', width: '2' }), strokes);
    put(drawing(line(0, 100)));
    const store = { onPage: () => [...elements].map(([name, element]) => ({ name, element })) };
    const rubbing = createEraserTool(store as unknown as AnnotationStore, context).begin(handAt(50));
    // The eraser has already begun with one stroke when the second one arrives.
    put(drawing(line(0, 100), line(300, 400)));
    rubbing?.end(handAt(50));
    // The first stroke is cut into two pieces and the added one stays whole, which makes three.
    // Working from the old element would lose the added stroke.
    expect(strokesOf(elements.get('shared') as XfdfElement)).toHaveLength(3);
  });
});
