/*
 * Draws polylines and polygons corner by corner over several taps. The unfinished drawing is kept
 * in the tool between taps, and the preview is rebuilt from its corners after each change. It ends
 * with a tap on its first or last corner, a tap on another page, or when the tool is left. Then it
 * goes to the editor, or is dropped if it has too few corners.
 */
import { v4 as newName } from 'uuid';
import { withStyle } from '../annotations/annotationStyle';
import { withFrameAround, writePoints } from '../annotations/geometry';
import { makeElement, type XfdfElement } from '../annotations/XfdfElement';
import type { PageInfo } from '../engine/protocol';
import type { Point } from '../view/pageSpace';
import type { DrawingContext } from './DrawingContext';
import type { PointerPosition, Tool } from './Tool';

const closePixels = 18;

interface PolygonDrawing {
  page: PageInfo;
  corners: Point[];
}

interface CornerToolOptions {
  name: 'polyline' | 'polygon';
  attributes?: Record<string, string>;
}

/** Each tap adds a corner. Tapping the first or the last corner finishes the drawing. */
export function createPolygonTool(context: DrawingContext, { name, attributes }: CornerToolOptions): Tool {
  const { editor, style, preview, endPreview, showDone } = context;
  let drawing: (PolygonDrawing & { annotationName: string }) | undefined;

  const build = (corners: Point[], annotationName: string): XfdfElement => {
    const element = makeElement(
      name,
      { ...attributes, name: annotationName },
      makeElement('vertices', {}, writePoints(corners)),
    );
    // The frame needs room for half the line width and a margin. At a width of 2 that makes 2
    // points, or 11 if there are extra attributes, as for the cloud.
    return withFrameAround(withStyle(element, style()), corners, style().width / 2 + (attributes ? 10 : 1));
  };

  const finish = () => {
    if (!drawing) return;
    const { page, corners, annotationName } = drawing;
    // Cleared first, so the next tap starts a new drawing under a new name, and a second call of
    // finish does nothing.
    drawing = undefined;
    showDone(false);
    const isWhole = corners.length >= (name === 'polygon' ? 3 : 2);
    if (isWhole) editor.add(build(corners, annotationName), page.key);
    else endPreview(page, annotationName);
  };

  // Corners are in page units, but the limit is in pixels, so it feels the same at any zoom. At 2
  // pixels per point, a tap 8 points away hits the corner (16 pixels), and one 9 points away
  // misses it (18).
  const isAt = ({ point, pixelsPerPoint }: PointerPosition, corner: Point) =>
    Math.hypot(point.x - corner.x, point.y - corner.y) * pixelsPerPoint < closePixels;

  return {
    begin(pointer) {
      if (drawing && drawing.page.key !== pointer.page.key) finish();
      // With one corner, first and last are the same. A second tap near it adds a corner instead
      // of ending a drawing that is too short.
      if (drawing && drawing.corners.length > 1) {
        const { corners } = drawing;
        if (isAt(pointer, corners[0]) || isAt(pointer, corners[corners.length - 1])) {
          finish();
          return undefined;
        }
      }
      drawing ??= { page: pointer.page, corners: [], annotationName: newName() };
      const { corners, page, annotationName } = drawing;
      // The corner counts from the moment of touching. Moves replace it, the end has nothing left
      // to do, and a cancel takes it out again.
      corners.push(pointer.point);
      showDone(true);
      // A single corner would be invisible. Doubled, it is drawn as a dot.
      const draw = () => preview(page, build(corners.length > 1 ? corners : [corners[0], corners[0]], annotationName));
      draw();
      return {
        move(pointers) {
          corners[corners.length - 1] = pointers[pointers.length - 1].point;
          draw();
        },
        end: () => undefined,
        cancel() {
          corners.pop();
          if (corners.length > 0) return draw();
          drawing = undefined;
          showDone(false);
          endPreview(page, annotationName);
        },
      };
    },
    leave: finish,
  };
}
