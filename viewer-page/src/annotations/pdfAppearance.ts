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

/** A note's words aren't seen on the page; and of all marks, only notes can say in a file whether they are done with. */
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
 * Whether another program's annotation still suits the mark: since the file was opened, it was moved at the most, or
 * stretched as the picture that it is here. No drawing of ours would do justice to its fonts, its styled words and its arrows.
 */
export function canKeepAppearance(element: XfdfElement, mark: Annotation): boolean {
  const { inFile, isForeign, hasForeignAppearance } = mark;
  if (!inFile || !isForeign || mark.pageKey !== mark.pageKeyInFile) return false;
  if (appearanceStyle(inFile) !== appearanceStyle(element)) return false;
  const way = matrixBetween(boxOf(inFile), boxOf(element));
  const isStretched = way[0] !== 1 || way[3] !== 1;
  if (isStretched && !(hasForeignAppearance && isImageOnly(element))) return false;
  const before = appearancePoints(transformAnnotation(inFile, way));
  const after = appearancePoints(element);
  return before.length === after.length && before.every((place, at) => isNearly(place, after[at]));
}

/** The engine draws nothing outside of a mark's frame, which some programs leave empty or put elsewhere. */
export function withCorrectRect(element: XfdfElement): XfdfElement {
  const points = pointsOfLines(element);
  const frame = inflate(boxOf(element), 2);
  if (points.every((point) => contains(frame, point))) return element;
  const around = withAttributes(element, { rect: writeBox(boxAround(points)) });
  const drawn = kindOf(around)?.pdfFrame?.(around) ?? inflate(boxOf(around), styleOf(around).width / 2);
  return withAttributes(element, { rect: writeBox(drawn) });
}
