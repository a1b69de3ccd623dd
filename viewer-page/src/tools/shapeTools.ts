/*
 * Draws rectangles, ellipses, lines, arrows, check marks and crosses by dragging. createDragTool
 * handles the pointer, while small build functions turn two points into an element, so a new shape
 * needs little more than its own build function. Check marks and crosses also have a build
 * function for taps. Style and name are put on last, in the same way for the preview and for the
 * element that is added.
 */
import { v4 as newName } from 'uuid';
import { withStyle } from '../annotations/annotationStyle';
import { boxOf, withFrameAround, writeBox, writePoints } from '../annotations/geometry';
import { withRotation } from '../annotations/upright';
import { makeElement, withAttributes, type XfdfElement } from '../annotations/XfdfElement';
import type { PageInfo } from '../engine/protocol';
import type { Point } from '../view/pageSpace';
import { boxAround, isFlat } from '../view/pageSpace';
import type { DrawingContext } from './DrawingContext';
import { type PointerPosition, pixelsBetween, type Tool } from './Tool';

type Build = (from: Point, to: Point, page: PageInfo) => XfdfElement;

/** Size of a shape that is added by a tap, in points. */
const tapSize = 24;
/**
 * Shorter movements are taps, so a slightly shaky tap still adds a check mark of the standard size
 * and not a tiny one.
 */
const minDragPixels = 6;

/** Creates a tool that draws a shape by dragging. `tap` builds the shape for a tap. Without it, taps do nothing. */
function createDragTool({ editor, style, preview, endPreview }: DrawingContext, build: Build, tap?: Build): Tool {
  return {
    addsByTap: tap !== undefined,
    begin(start) {
      // One name for the whole drag: each preview and the final element share it, and endPreview
      // needs it to remove the right one.
      const name = newName();
      const finished = (element: XfdfElement) => withAttributes(withStyle(element, style()), { name });
      const isDrag = (pointer: PointerPosition) => pixelsBetween(start, pointer) >= minDragPixels;
      return {
        move(pointers) {
          const pointer = pointers[pointers.length - 1];
          if (isDrag(pointer))
            preview(start.page, finished(build(start.point, straighten(start.point, pointer), start.page)));
        },
        end(pointer) {
          const element = isDrag(pointer)
            ? build(start.point, straighten(start.point, pointer), start.page)
            : tap?.(start.point, pointer.point, start.page);
          // Catches a tap with a tool that has no `tap`, and a drag along one axis with a box
          // shape. In both cases the preview has to be ended here, since nothing is added.
          if (element && !isFlat(boxOf(element))) editor.add(finished(element), start.page.key);
          else endPreview(start.page, name);
        },
        cancel: () => endPreview(start.page, name),
      };
    },
  };
}

/** With Shift: a square, a circle, or a line in steps of 45 degrees. */
function straighten(from: Point, { point, isShiftHeld }: PointerPosition): Point {
  if (!isShiftHeld) return point;
  const [dx, dy] = [point.x - from.x, point.y - from.y];
  const [width, height] = [Math.abs(dx), Math.abs(dy)];
  // The limit of 2.4 is close to the tangent of 67.5 degrees, halfway between a diagonal and an
  // axis. A drag of 50 by 20 becomes horizontal, since 50 is more than 48. One of 30 by -20
  // becomes the diagonal 30 by -30, because the longer side wins and the signs are kept.
  if (width > height * 2.4) return { x: point.x, y: from.y };
  if (height > width * 2.4) return { x: from.x, y: point.y };
  const side = Math.max(width, height);
  return { x: from.x + Math.sign(dx) * side, y: from.y + Math.sign(dy) * side };
}

const boxed =
  (name: string): Build =>
  (from, to) =>
    makeElement(name, { rect: writeBox(boxAround([from, to])) });

/** Keeps the shape upright on rotated pages. */
const upright =
  (name: string): Build =>
  (from, to, page) =>
    withRotation(boxed(name)(from, to, page), page.turns);

/**
 * Centres the shape on the start of the tap and ignores where it ended. A tap at 100, 100 gives a
 * box from 88 to 112 in both directions.
 */
const aroundTap =
  (name: string): Build =>
  ({ x, y }, _to, page) =>
    upright(name)({ x: x - tapSize / 2, y: y - tapSize / 2 }, { x: x + tapSize / 2, y: y + tapSize / 2 }, page);

/**
 * The frame is wider than the bare line and grows with the line width: 12 points at a width of 2.
 * The width is read when the line is built, so a later change of style counts.
 */
const line =
  (context: DrawingContext, attributes: Record<string, string>): Build =>
  (from, to) =>
    withFrameAround(
      makeElement('line', { start: writePoints([from]), end: writePoints([to]), ...attributes }),
      [from, to],
      context.style().width * 3 + 6,
    );

export const createRectangleTool = (context: DrawingContext) => createDragTool(context, boxed('square'));
export const createEllipseTool = (context: DrawingContext) => createDragTool(context, boxed('circle'));
export const createLineTool = (context: DrawingContext) => createDragTool(context, line(context, {}));
export const createArrowTool = (context: DrawingContext) =>
  createDragTool(context, line(context, { tail: 'OpenArrow' }));
export const createCheckMarkTool = (context: DrawingContext) =>
  createDragTool(context, upright('tick'), aroundTap('tick'));
export const createCrossTool = (context: DrawingContext) =>
  createDragTool(context, upright('cross'), aroundTap('cross'));
