/*
 * Checks that a drag adds a rectangle if it has an extent in both directions, and adds nothing if
 * its box is flat.
 */
import type { AnnotationEditor } from '../annotations/AnnotationEditor';
import type { Point } from '../view/pageSpace';
import { createRectangleTool } from './shapeTools';
import type { PointerPosition } from './Tool';

it.each<[string, Point, number]>([
  ['with a width and a height', { x: 160, y: 160 }, 1],
  ['without a width', { x: 100, y: 160 }, 0],
])('adds a rectangle only if it has a size: %s', (_where, to, count) => {
  const add = jest.fn();
  const ignore = () => undefined;
  const tool = createRectangleTool({
    editor: { add } as unknown as AnnotationEditor,
    style: () => ({ color: '#FF0000', width: 2, opacity: 1 }),
    preview: ignore,
    hide: ignore,
    endPreview: ignore,
    showDone: ignore,
  });
  // Page and window positions are the same here, so both drags are at least 60 units long and
  // neither passes for a tap.
  const pointer = (point: Point) => ({ page: { key: 1 }, point, window: point }) as PointerPosition;
  tool.begin(pointer({ x: 100, y: 100 }))?.end(pointer(to));
  expect(add).toHaveBeenCalledTimes(count);
});
