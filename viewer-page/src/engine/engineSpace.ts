/*
 * Converts points and boxes between PDFium's coordinates and those of the page, where y points up
 * from `page.bottom`. Both directions use the same flip of y, so one undoes the other.
 */
import type { Position, Rect } from '@embedpdf/models';
import { type Box, boxAround, type Point } from '../view/pageSpace';
import type { PageInfo } from './protocol';

/** PDFium's coordinates start at the upper left corner of the visible page, and y points down. */

export const fromEngine =
  (page: PageInfo) =>
  (point: Position): Point => ({
    x: page.left + point.x,
    y: page.bottom + page.height - point.y,
  });

export const boxFromEngine = (page: PageInfo, { origin, size }: Rect): Box => {
  const corner = { x: origin.x + size.width, y: origin.y + size.height };
  // With `bottom` 0 and `height` 800, a box from y 20 to 50 gives 780 and 750.
  return boxAround([origin, corner].map(fromEngine(page)));
};

export const toEngine =
  (page: PageInfo) =>
  (point: Point): Position => ({
    x: point.x - page.left,
    y: page.bottom + page.height - point.y,
  });

export const boxToEngine = (page: PageInfo, [left, bottom, right, top]: Box): Rect => ({
  origin: toEngine(page)({ x: left, y: top }),
  size: { width: right - left, height: top - bottom },
});
