/*
 * Draws highlights, underlines, squiggles and strikeouts, and converts them to and from the
 * engine's annotations. `markup` builds a kind from a drawing function: each quad of the element
 * passes through `baselineOf`, and the function turns the resulting baseline into one shape.
 * `toPdf` uses the same shapes as plain strokes where the engine's own markup can't follow a
 * slanted line.
 */
import { PdfBlendMode, type PdfHighlightAnnoObject, PdfAnnotationSubtype as Subtype } from '@embedpdf/models';
import { type DocumentAnnotationType, DocumentAnnotationTypeEnum as Label } from '@/xfdf/xfdfVocabulary';
import { boxFromEngine, boxToEngine } from '../../engine/engineSpace';
import { boxAround, contains, cornersOf, type Point } from '../../view/pageSpace';
import { styleOf } from '../annotationStyle';
import { quadsOf, writePoints } from '../geometry';
import { withAttributes, type XfdfElement } from '../XfdfElement';
import type { AnnotationKind, Shape } from './AnnotationKind';
import { interpolate, linePath, strokesToPdf } from './linePaths';
import { penFromPdf } from './pen';

/** The baseline of a line of text runs from `from` to `to`. `up` lies above `from`, at the top of the line. */
interface Baseline {
  from: Point;
  to: Point;
  up: Point;
  height: number;
}

/** Programs write the corners in different orders. For horizontal text, the coordinates show which is which. */
function baselineOf([first, second, third, fourth]: Point[]): Baseline {
  const ys = [first.y, second.y, third.y, fourth.y];
  // The corners 30,60 130,60 30,40 130,40 give a baseline from 30,40 to 130,40 with a height of
  // 20. With the upper and lower pairs swapped, the minima and maxima give the same result.
  const isUpright = Math.abs(first.y - second.y) < 0.01 && Math.abs(third.y - fourth.y) < 0.01;
  if (!isUpright) {
    // Slanted text has no such test, so the order is taken as upper start, upper end, lower start,
    // lower end.
    return { from: third, to: fourth, up: first, height: Math.hypot(first.x - third.x, first.y - third.y) };
  }
  const [left, right] = [Math.min(first.x, third.x), Math.max(second.x, fourth.x)];
  const [bottom, top] = [Math.min(...ys), Math.max(...ys)];
  return { from: { x: left, y: bottom }, to: { x: right, y: bottom }, up: { x: left, y: top }, height: top - bottom };
}

/** Returns the end of the line, raised by a fraction of its height. */
const lifted = ({ from, to, up }: Baseline, share: number): Point => ({
  x: to.x + (up.x - from.x) * share,
  y: to.y + (up.y - from.y) * share,
});

/**
 * `share` is the height above the baseline as a fraction of the line's height. Both ends are
 * raised by the same vector, so the stroke stays parallel to slanted text. Its width is 1/14 of
 * the height, but at least 0.7, which applies to lines lower than 9.8.
 */
const lineAt = (share: number) => (line: Baseline, color: string) => ({
  path: linePath([interpolate(line.from, line.up, share), lifted(line, share)]),
  stroke: color,
  width: Math.max(0.7, line.height / 14),
});

const area = (line: Baseline, color: string): Shape => ({
  path: linePath([line.from, line.to, lifted(line, 1), line.up], true),
  fill: color,
  width: 0,
});

/** Per annotation. A whole page of small text has fewer. */
const maxWaves = 100_000;

function squiggle({ from, to, up, height }: Baseline, color: string, lineCount: number): Shape {
  const amplitude = height / 11;
  const length = Math.hypot(to.x - from.x, to.y - from.y);
  const steps = Math.max(2, Math.round(Math.min(length / (amplitude * 1.6), maxWaves / lineCount)));
  // The amplitude as a fraction of the height, because the points are raised along the vector from
  // `from` to `up`. The lower limit prevents a division by zero.
  const rise = amplitude / Math.max(0.01, height);
  const points = Array.from({ length: steps + 1 }, (_, index) => {
    const low = interpolate(from, to, index / steps);
    // Even points lie 0.4 amplitudes above the baseline and odd ones 1.4, so the zigzag never
    // touches the baseline.
    const lift = index % 2 ? rise * 1.4 : rise * 0.4;
    return { x: low.x + (up.x - from.x) * lift, y: low.y + (up.y - from.y) * lift };
  });
  return { path: linePath(points), stroke: color, width: Math.max(0.7, height / 14) * 0.8 };
}

/**
 * Compares the first two corners, which form one long edge of the line.
 */
const isSlanted = ([left, right]: Point[]) => Math.abs(left.y - right.y) > 0.01;

function markup(
  label: DocumentAnnotationType,
  subtype: Subtype,
  draw: (line: Baseline, color: string, lineCount: number) => Shape,
): AnnotationKind {
  const shapes = (element: XfdfElement) => {
    const { color } = styleOf(element);
    // The third argument of the callback is the whole array. Its length tells `squiggle` how many
    // lines share the limit of waves.
    return quadsOf(element).map((quad, _, { length }) => draw(baselineOf(quad), color, length));
  };
  return {
    label,
    subtype,
    styleControls: ['color', 'opacity'],
    isFixed: true,
    shapes,
    // A point hits if it lies in the upright box around any quad. There is no distance in between:
    // everything else is infinitely far away.
    distance: (element, point) =>
      quadsOf(element).some((quad) => contains(boxAround(quad), point)) ? 0 : Number.POSITIVE_INFINITY,
    toPdf(element, page) {
      const quads = quadsOf(element);
      const isHighlight = subtype === Subtype.HIGHLIGHT;
      // PDFium can only draw these along horizontal lines.
      if (!isHighlight && quads.some(isSlanted)) return strokesToPdf(element, shapes(element), page);
      const { color, opacity } = styleOf(element);
      return {
        type: subtype,
        strokeColor: color,
        opacity,
        segmentRects: quads.map((quad) => boxToEngine(page, boxAround(quad))),
        blendMode: isHighlight ? PdfBlendMode.Multiply : undefined,
      };
    },
    fromPdf(element, annotation: PdfHighlightAnnoObject, page) {
      // Each rectangle becomes four corners in page space, so that `quadsOf` finds one quad per
      // line of text again.
      const corners = annotation.segmentRects.flatMap((rect) => cornersOf(boxFromEngine(page, rect)));
      return penFromPdf(withAttributes(element, { coords: writePoints(corners, ',') }), annotation);
    },
  };
}

export const textMarkup = {
  highlight: markup(Label.HIGHLIGHT, Subtype.HIGHLIGHT, area),
  underline: markup(Label.UNDERLINE, Subtype.UNDERLINE, lineAt(0.07)),
  squiggly: markup(Label.SQUIGGLY, Subtype.SQUIGGLY, squiggle),
  strikeout: markup(Label.STRIKEOUT, Subtype.STRIKEOUT, lineAt(0.42)),
};
