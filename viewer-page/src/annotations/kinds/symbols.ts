/*
 * Draws ticks, crosses and stars that fill their frame. Their corners are fractions of the frame,
 * which are scaled and then placed by a matrix that takes the rotation into account. Files are
 * written from the same shapes that the viewer draws, so both match. No distance is defined, so
 * the whole frame counts as a hit.
 */
import { PdfAnnotationSubtype as Subtype } from '@embedpdf/models';
import { type DocumentAnnotationType, DocumentAnnotationTypeEnum as Label } from '@/xfdf/xfdfVocabulary';
import { toEngine } from '../../engine/engineSpace';
import { apply, type Point } from '../../view/pageSpace';
import { styleOf } from '../annotationStyle';
import { boxOf } from '../geometry';
import { rotationOf, uprightMatrix, uprightSize } from '../upright';
import type { XfdfElement } from '../XfdfElement';
import type { AnnotationKind, Shape } from './AnnotationKind';
import { linePath, pointsOf, strokesToPdf } from './linePaths';
import { penToPdf } from './pen';

/** Fractions of the frame's width and height. */
type RelativePoint = [number, number];

function inFrame(element: XfdfElement, points: RelativePoint[]): Point[] {
  const [box, rotation] = [boxOf(element), rotationOf(element)];
  const { width, height } = uprightSize(box, rotation);
  // Fractions count upwards from the bottom, so y is flipped before the matrix applies. In an
  // upright size of 100 by 50, [0.9, 0.86] becomes (90, 7).
  return points.map(([x, y]) => apply(uprightMatrix(box, rotation), { x: width * x, y: height * (1 - y) }));
}

/** Each stroke is a thick line through the given positions. */
function symbol(label: DocumentAnnotationType, ...strokes: RelativePoint[][]): AnnotationKind {
  const shapes = (element: XfdfElement): Shape[] => {
    const box = boxOf(element);
    // A ninth of the shorter side, but at least 1: a frame of 90 by 45 gives 5.
    const width = Math.max(1, Math.min(box[2] - box[0], box[3] - box[1]) / 9);
    // Each stroke starts with its own `M`, which lets `pointsOf` separate them again for the file.
    const path = strokes.map((points) => linePath(inFrame(element, points))).join('');
    return [{ path, stroke: styleOf(element).color, width }];
  };
  return {
    label,
    styleControls: ['color', 'opacity'],
    handles: 'all',
    shapes,
    toPdf: (element, page) => strokesToPdf(element, shapes(element), page),
  };
}

/**
 * Starts at the top and alternates between outer and inner corners in steps of 36 degrees. The
 * first is (0.5, 1), the second about (0.38, 0.67).
 */
const starCorners = Array.from({ length: 10 }, (_, index): RelativePoint => {
  const angle = Math.PI / 2 + (index * Math.PI) / 5;
  const radius = index % 2 ? 0.21 : 0.5;
  return [0.5 + Math.cos(angle) * radius, 0.5 + Math.sin(angle) * radius];
});

const starShapes = (element: XfdfElement): Shape[] => [
  { path: linePath(inFrame(element, starCorners), true), fill: styleOf(element).color, width: 0 },
];

/** PDF has no subtypes for these symbols, so files contain them as ink annotations or polygons. */
export const symbols = {
  tick: symbol(Label.TICK, [
    [0.1, 0.48],
    [0.38, 0.16],
    [0.9, 0.86],
  ]),
  cross: symbol(
    Label.CROSS,
    [
      [0.12, 0.12],
      [0.88, 0.88],
    ],
    [
      [0.12, 0.88],
      [0.88, 0.12],
    ],
  ),
  star: {
    label: Label.STAR,
    styleControls: ['color', 'opacity'],
    handles: 'all',
    shapes: starShapes,
    // The star is filled with its main colour, so `color` must come after the pen, which would set
    // the interior colour or `transparent`.
    toPdf: (element, page) => ({
      type: Subtype.POLYGON,
      ...penToPdf(element),
      color: styleOf(element).color,
      vertices: pointsOf(starShapes(element))[0].map(toEngine(page)),
    }),
  },
} satisfies Record<string, AnnotationKind>;
