import { PdfAnnotationSubtype as Subtype } from '@embedpdf/models';
import { DocumentAnnotationTypeEnum as Label } from '@/xfdf/xfdfVocabulary';
import { type Box, inflate, type Point } from '../../view/pageSpace';
import { boxOf } from '../geometry';
import { fillOf, styleOf } from '../markStyle';
import type { XfdfElement } from '../XfdfElement';
import { distanceToLine, ellipsePath, linePath } from './drawnLines';
import type { MarkKind } from './MarkKind';
import { filledPenFromFile, penForFile, penOf } from './pen';

const edgeOf = ([left, bottom, right, top]: Box): Point[] => [
  { x: left, y: bottom },
  { x: right, y: bottom },
  { x: right, y: top },
  { x: left, y: top },
];

const pointsOfEllipse = ([left, bottom, right, top]: Box): Point[] =>
  Array.from({ length: 32 }, (_, index) => {
    const angle = (index / 32) * Math.PI * 2;
    return {
      x: (left + right) / 2 + ((right - left) / 2) * Math.cos(angle),
      y: (bottom + top) / 2 + ((top - bottom) / 2) * Math.sin(angle),
    };
  });

/** The line lies inside of the frame. */
const lineBoxOf = (element: XfdfElement) => inflate(boxOf(element), -styleOf(element).width / 2);

const common = { handles: 'all', fromFile: filledPenFromFile } as const;

const ellipse: MarkKind = {
  ...common,
  label: Label.ELLIPSE,
  subtype: Subtype.CIRCLE,
  shapes: (element) => [{ ...penOf(element), fill: fillOf(element), path: ellipsePath(lineBoxOf(element)) }],
  distance: (element, point) => distanceToLine(point, pointsOfEllipse(boxOf(element)), true),
  forFile: (element) => ({ type: Subtype.CIRCLE, ...penForFile(element) }),
};

/** Lines around a frame. */
export const boxes: Record<string, MarkKind> = {
  square: {
    ...common,
    label: Label.RECTANGLE,
    subtype: Subtype.SQUARE,
    shapes: (element) => [
      { ...penOf(element), fill: fillOf(element), path: linePath(edgeOf(lineBoxOf(element)), true) },
    ],
    distance: (element, point) => distanceToLine(point, edgeOf(boxOf(element)), true),
    forFile: (element) => ({ type: Subtype.SQUARE, ...penForFile(element) }),
  },
  circle: ellipse,
  // The system's own name of the same ellipse, which files know as a circle.
  zurava: { ...ellipse, subtype: undefined },
};
