/*
 * Describes rectangles and ellipses: how they are drawn, hit and written to PDF files. Drawing
 * starts from the frame, shrinks it so that the border stays inside, and turns the result into a
 * plain or a cloudy path. Hit tests measure the distance to a closed ring of points on the frame
 * itself. Colours, widths and dashes come from the pen helpers, and the cloud properties are added
 * to them for files.
 */
import { PdfAnnotationSubtype as Subtype } from '@embedpdf/models';
import { DocumentAnnotationTypeEnum as Label } from '@/xfdf/xfdfVocabulary';
import { type Box, inflate, type Point } from '../../view/pageSpace';
import { fillOf, styleOf } from '../annotationStyle';
import { boxOf } from '../geometry';
import type { XfdfElement } from '../XfdfElement';
import type { AnnotationKind, Shape } from './AnnotationKind';
import { cloudiness, cloudinessToPdf, cloudPath, cloudReach } from './clouds';
import { distanceToLine, ellipsePath, linePath } from './linePaths';
import { filledPenFromPdf, penOf, penToPdf } from './pen';

const edgeOf = ([left, bottom, right, top]: Box): Point[] => [
  { x: left, y: bottom },
  { x: right, y: bottom },
  { x: right, y: top },
  { x: left, y: top },
];

/**
 * The last point doesn't repeat the first, so callers have to close the ring. With a count of 4,
 * the box [0, 0, 10, 20] gives (10, 10), (5, 20), (0, 10) and (5, 0).
 */
const pointsOfEllipse = ([left, bottom, right, top]: Box, count = 32): Point[] =>
  Array.from({ length: count }, (_, index) => {
    const angle = (index / count) * Math.PI * 2;
    return {
      x: (left + right) / 2 + ((right - left) / 2) * Math.cos(angle),
      y: (bottom + top) / 2 + ((top - bottom) / 2) * Math.sin(angle),
    };
  });

/** The border lies inside the frame, including the bulges of a cloud. */
const lineBoxOf = (element: XfdfElement) =>
  inflate(boxOf(element), -(cloudReach(element) || styleOf(element).width / 2));

const drawn = (element: XfdfElement, path: string): Shape[] => [{ ...penOf(element), fill: fillOf(element), path }];

function cloudToPdf(element: XfdfElement) {
  const reach = cloudReach(element);
  // Without a cloud the reach is 0, and the PDF properties contain neither of the two cloud keys.
  if (!reach) return {};
  const rectangleDifferences = { left: reach, top: reach, right: reach, bottom: reach };
  return { cloudyBorderIntensity: cloudinessToPdf(element, edgeOf(boxOf(element))), rectangleDifferences };
}

const common = {
  styleControls: ['color', 'width', 'opacity'],
  handles: 'all',
  fromPdf: filledPenFromPdf,
} as const;

const ellipse: AnnotationKind = {
  ...common,
  label: Label.ELLIPSE,
  subtype: Subtype.CIRCLE,
  shapes(element) {
    const box = lineBoxOf(element);
    const intensity = cloudiness(element);
    // A cloud gets at least one bulge per edge, so 12 points are used here. The 32 points of the
    // hit test would force at least 32 bulges, even on a tiny ellipse.
    return drawn(element, intensity ? cloudPath(pointsOfEllipse(box, 12), intensity) : ellipsePath(box));
  },
  distance: (element, point) => distanceToLine(point, pointsOfEllipse(boxOf(element)), true),
  toPdf: (element) => ({ type: Subtype.CIRCLE, ...penToPdf(element), ...cloudToPdf(element) }),
};

/** Annotations with a border along their frame. */
export const boxes = {
  square: {
    ...common,
    label: Label.RECTANGLE,
    subtype: Subtype.SQUARE,
    shapes(element) {
      const corners = edgeOf(lineBoxOf(element));
      const intensity = cloudiness(element);
      return drawn(element, intensity ? cloudPath(corners, intensity) : linePath(corners, true));
    },
    distance: (element, point) => distanceToLine(point, edgeOf(boxOf(element)), true),
    toPdf: (element) => ({ type: Subtype.SQUARE, ...penToPdf(element), ...cloudToPdf(element) }),
  },
  circle: ellipse,
  // The app's own name for an ellipse, beside the standard `circle`. PDF files only have circles.
  zurava: { ...ellipse, subtype: undefined },
} satisfies Record<string, AnnotationKind>;
