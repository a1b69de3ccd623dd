import { boxAround, contains, inflate } from '../view/pageSpace';
import type { Annotation } from './AnnotationStore';
import { isImageOnly, kindOf } from './annotationKinds';
import { styleOf } from './annotationStyle';
import { boxOf, isNearly, matrixBetween, pointsOfLines, quadsOf, transformAnnotation, writeBox } from './geometry';
import { childNamed, textOf, withAttributes, type XfdfElement } from './XfdfElement';

const appearanceAttributes = [
  'color',
  'TextColor',
  'interior-color',
  'width',
  'opacity',
  'style',
  'intensity',
  'dashes',
  'head',
  'tail',
  'justification',
  'rotation',
  'icon',
];

/**
 * Contains what must stay the same for an annotation to keep its appearance. Leaves out the text unless the page shows
 * it. Leaves out the state of notes only, because PDF files have no standard entry for that of other kinds.
 */
const appearanceStyle = (element: XfdfElement) =>
  JSON.stringify([
    element.name,
    appearanceAttributes.map((name) => element.attributes[name]),
    element.name !== 'text' && element.attributes.state,
    element.name === 'freetext' &&
      ['contents', 'defaultstyle', 'defaultappearance'].map((name) => textOf(childNamed(element, name))),
  ]);

const appearancePoints = (element: XfdfElement) => [
  ...boxOf(element),
  ...[...pointsOfLines(element), ...quadsOf(element).flat()].flatMap(({ x, y }) => [x, y]),
];

/**
 * True if an annotation can keep the appearance from another program, because it was only moved, or is an image that
 * was resized. The viewer couldn't reproduce its fonts, rich text and arrows exactly.
 */
export function canKeepAppearance(element: XfdfElement, annotation: Annotation): boolean {
  const { inFile, isForeign, hasForeignAppearance } = annotation;
  if (!inFile || !isForeign || annotation.pageKey !== annotation.pageKeyInFile) return false;
  if (appearanceStyle(inFile) !== appearanceStyle(element)) return false;
  const way = matrixBetween(boxOf(inFile), boxOf(element));
  const isStretched = way[0] !== 1 || way[3] !== 1;
  if (isStretched && !(hasForeignAppearance && isImageOnly(element))) return false;
  const before = appearancePoints(transformAnnotation(inFile, way));
  const after = appearancePoints(element);
  return before.length === after.length && before.every((coordinate, at) => isNearly(coordinate, after[at]));
}

/** PDFium clips annotations to their `Rect`, but some programs write an empty or wrong one. */
export function withCorrectRect(element: XfdfElement): XfdfElement {
  const points = pointsOfLines(element);
  const frame = inflate(boxOf(element), 2);
  if (points.every((point) => contains(frame, point))) return element;
  const around = withAttributes(element, { rect: writeBox(boxAround(points)) });
  const drawn = kindOf(around)?.pdfFrame?.(around) ?? inflate(boxOf(around), styleOf(around).width / 2);
  return withAttributes(element, { rect: writeBox(drawn) });
}
