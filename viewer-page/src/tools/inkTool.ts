/*
 * Draws freehand strokes. While the pointer moves, the raw points are previewed under a fresh
 * name; at the end the stroke is simplified and either added to the previous annotation or saved
 * as a new one. The closure remembers the last saved annotation between gestures, which is what
 * makes joining possible.
 */
import { v4 as newName } from 'uuid';
import { type AnnotationStyle, withStyle } from '../annotations/annotationStyle';
import { strokesOf, withFrameAround, withStrokes } from '../annotations/geometry';
import { distanceToSegment } from '../annotations/kinds/linePaths';
import { makeElement, withAttributes, type XfdfElement } from '../annotations/XfdfElement';
import type { Point } from '../view/pageSpace';
import type { DrawingContext } from './DrawingContext';
import type { Tool } from './Tool';

/** Strokes that follow within this time are added to the same annotation. */
const joinMilliseconds = 1000;

/** Removes points that hardly change the line (Douglas-Peucker algorithm). */
export function simplifyStroke(points: Point[], tolerance: number): Point[] {
  if (points.length < 3) return points;
  const kept = new Uint8Array(points.length);
  kept[0] = kept[points.length - 1] = 1;
  // A stack of index ranges still to check, used instead of recursion, so long strokes can't
  // exhaust the call stack.
  const ranges: [number, number][] = [[0, points.length - 1]];
  for (let range = ranges.pop(); range; range = ranges.pop()) {
    const [first, last] = range;
    let farthest = 0;
    // Starting at the tolerance means only points beyond it can win. Between (0, 0) and (10, 0)
    // with tolerance 0.35, (5, 1) is kept and (5, 0.2) is dropped.
    let greatest = tolerance;
    for (let index = first + 1; index < last; index++) {
      const distance = distanceToSegment(points[index], points[first], points[last]);
      if (distance > greatest) [farthest, greatest] = [index, distance];
    }
    // Index 0 is never a candidate, so 0 means that no point was far enough.
    if (!farthest) continue;
    kept[farthest] = 1;
    ranges.push([first, farthest], [farthest, last]);
  }
  return points.filter((_, index) => kept[index]);
}

/**
 * The frame gets half the line width plus 1 as margin, for example 3 for a width of 4.
 */
const inkOf = (strokes: Point[][], style: AnnotationStyle): XfdfElement =>
  withFrameAround(withStrokes(withStyle(makeElement('ink'), style), strokes), strokes.flat(), style.width / 2 + 1);

export function createInkTool({ editor, style, preview, endPreview }: DrawingContext): Tool {
  let last: { name: string; pageKey: number; time: number; style: AnnotationStyle } | undefined;

  // Joins only on the same page and with an equal style, compared as JSON.
  const findJoinable = (pageKey: number) => {
    const isFresh = last && last.pageKey === pageKey && performance.now() - last.time < joinMilliseconds;
    const isSameStyle = last && JSON.stringify(last.style) === JSON.stringify(style());
    return isFresh && isSameStyle ? editor.find((last as { name: string }).name) : undefined;
  };

  return {
    begin({ page, point, pixelsPerPoint }) {
      const name = newName();
      // Looked up when the stroke begins, so the time spent drawing it doesn't count towards the
      // limit.
      const started = findJoinable(page.key);
      const chosen = style();
      const points = [point];
      const draw = () => preview(page, withAttributes(inkOf([points], chosen), { name }));
      draw();
      return {
        move(pointers) {
          points.push(...pointers.map((pointer) => pointer.point));
          draw();
        },
        end() {
          // The tolerance is 0.35 screen pixels, which is 0.175 points at 2 pixels per point.
          // Zooming in therefore keeps finer detail.
          const stroke = simplifyStroke(points, 0.35 / pixelsPerPoint);
          // Start a new annotation if another user has changed the last one meanwhile.
          const joined = started && editor.find(started.attributes.name) === started ? started : undefined;
          if (joined) {
            const strokes = [...strokesOf(joined), stroke];
            editor.change([withFrameAround(withStrokes(joined, strokes), strokes.flat(), chosen.width / 2 + 1)]);
            // The stroke now belongs to the joined annotation, so the preview under the temporary
            // name must go.
            endPreview(page, name);
          } else {
            editor.add(withAttributes(inkOf([stroke], chosen), { name }), page.key);
          }
          // Keeps the joined name and restarts the time, so a quick series of strokes ends up in
          // one annotation.
          last = { name: joined?.attributes.name ?? name, pageKey: page.key, time: performance.now(), style: chosen };
        },
        cancel: () => endPreview(page, name),
      };
    },
  };
}
