/*
 * Erases along the path of the pointer. Each position cuts or takes the annotations it touches,
 * and the result is only previewed until the gesture ends, when all changes and removals go to the
 * editor in one call. The path is recorded so that erasing can be repeated on an annotation that
 * changed during the gesture.
 */
import { type AnnotationStore, isDrawn } from '../annotations/AnnotationStore';
import { styleOf } from '../annotations/annotationStyle';
import { strokesOf, withFrameAround, withStrokes } from '../annotations/geometry';
import { distanceToAnnotation } from '../annotations/hitTest';
import type { XfdfElement } from '../annotations/XfdfElement';
import type { Point } from '../view/pageSpace';
import type { DrawingContext } from './DrawingContext';
import type { PointerPosition, Tool } from './Tool';

/**
 * Screen pixels, so the eraser feels equally large at any zoom. At 1.5 pixels per point, it covers
 * 9 / 1.5 = 6 points on the page.
 */
const radiusPixels = 9;
/** The eraser skips notes and images, so that users don't delete them by accident. */
const spared = new Set(['text', 'stamp']);

/** Returns the parts of the stroke that are outside the circle. */
export function cutStroke(points: Point[], center: Point, radius: number): Point[][] {
  // A dot has no segments to intersect, so its distance to the centre decides.
  if (points.length === 1) {
    return Math.hypot(points[0].x - center.x, points[0].y - center.y) <= radius ? [] : [points];
  }
  const pieces: Point[][] = [];
  let piece: Point[] = [];
  // Drops a piece with fewer than two points, since it has no length.
  const close = () => {
    if (piece.length > 1) pieces.push(piece);
    piece = [];
  };
  for (let index = 1; index < points.length; index++) {
    const [from, to] = [points[index - 1], points[index]];
    const [dx, dy] = [to.x - from.x, to.y - from.y];
    const [cx, cy] = [from.x - center.x, from.y - center.y];
    // Solves a·t² + b·t + c = 0 for the shares t of the segment that lie on the circle. From (0,
    // 0) to (10, 0) with centre (5, 0) and radius 2, a = 100, b = -100 and root = 1600, so enter =
    // 0.3 and leave = 0.7. What remains is 0 to 3 and 7 to 10.
    const a = dx * dx + dy * dy;
    const b = 2 * (cx * dx + cy * dy);
    const root = b * b - 4 * a * (cx * cx + cy * cy - radius * radius);
    const at = (share: number): Point => ({ x: from.x + dx * share, y: from.y + dy * share });
    // Without two crossings both shares become 1, which counts as a miss below. Testing a also
    // avoids dividing by zero when two points coincide.
    const enter = root <= 0 || a === 0 ? 1 : Math.max(0, (-b - Math.sqrt(root)) / (2 * a));
    const leave = root <= 0 || a === 0 ? 1 : Math.min(1, (-b + Math.sqrt(root)) / (2 * a));
    // Also true if the circle lies wholly before the segment (leave is negative) or after it
    // (enter is above 1).
    if (enter >= leave) {
      if (piece.length === 0) piece.push(from);
      piece.push(to);
      continue;
    }
    if (enter > 0) {
      if (piece.length === 0) piece.push(from);
      piece.push(at(enter));
    }
    close();
    // The line comes out of the circle again, so the next piece begins at the exit point.
    if (leave < 1) piece = [at(leave), to];
  }
  close();
  return pieces;
}

/** Erases parts of ink annotations, and deletes other annotations as a whole. */
export function createEraserTool(store: AnnotationStore, { editor, preview, hide, endPreview }: DrawingContext): Tool {
  return {
    begin(start) {
      const { page } = start;
      const left = new Map<string, XfdfElement>();
      const gone = new Set<string>();
      const path: { point: Point; radius: number }[] = [];
      const atStart = new Map(
        store
          .onPage(page.key)
          .filter(
            (annotation) => isDrawn(annotation) && !spared.has(annotation.element.name) && editor.canChange(annotation),
          )
          .map(({ name, element }) => [name, element]),
      );
      // A working copy that shrinks as ink is cut. atStart stays untouched, because end compares
      // against it.
      const candidates = new Map(atStart);

      const eraseInk = (name: string, element: XfdfElement, point: Point, radius: number) => {
        const strokes = strokesOf(element);
        // Half the line width is added, so touching the visible edge of the ink is enough.
        const pieces = strokes.flatMap((stroke) => cutStroke(stroke, point, radius + styleOf(element).width / 2));
        if (pieces.length === 0) return take(name);
        const cut = withFrameAround(withStrokes(element, pieces), pieces.flat(), styleOf(element).width / 2 + 1);
        // The next position must cut what is left, not the original strokes.
        candidates.set(name, cut);
        left.set(name, cut);
        preview(page, cut);
      };
      // Moves the name from left to gone, so that it is never both changed and removed.
      const take = (name: string) => {
        candidates.delete(name);
        left.delete(name);
        gone.add(name);
        hide(page, name);
      };
      const eraseAnnotation = (name: string, { point, radius }: (typeof path)[number]) => {
        const element = candidates.get(name);
        if (!element || distanceToAnnotation(element, point) > radius) return;
        if (element.name === 'ink') eraseInk(name, element, point, radius);
        else take(name);
      };
      const rub = ({ point, pixelsPerPoint }: PointerPosition) => {
        const spot = { point, radius: radiusPixels / pixelsPerPoint };
        path.push(spot);
        for (const name of [...candidates.keys()]) eraseAnnotation(name, spot);
      };
      /** If another user has changed the annotation meanwhile, repeats the erasing on its current version. */
      const rubAnew = (name: string, present: XfdfElement | undefined) => {
        left.delete(name);
        gone.delete(name);
        if (!present) return;
        // Starts again from the current version and replays the whole path in order.
        candidates.set(name, present);
        for (const spot of path) eraseAnnotation(name, spot);
        // The replay no longer touches it, so nothing will be saved and the preview must go.
        if (!left.has(name) && !gone.has(name)) endPreview(page, name);
      };

      rub(start);
      return {
        move: (pointers) => pointers.forEach(rub),
        end() {
          // Copies the names first, because rubAnew alters both collections.
          for (const name of [...left.keys(), ...gone]) {
            const present = editor.find(name);
            // Compares object identity, not content.
            if (present !== atStart.get(name)) rubAnew(name, present);
          }
          editor.changeAndRemove([...left.values()], [...gone]);
        },
        cancel: () => {
          // Nothing has reached the editor yet, so ending the previews undoes the gesture.
          for (const name of [...left.keys(), ...gone]) endPreview(page, name);
        },
      };
    },
  };
}
