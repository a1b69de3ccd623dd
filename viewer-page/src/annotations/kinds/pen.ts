/*
 * Translates between the style attributes of an annotation, the pen that the viewer draws with and
 * the border properties of PDF files. Both outgoing directions decide about dashes in the same
 * helper, so a line that is too densely dashed becomes solid in the viewer and in the file alike.
 * The way back writes attributes, with the fill added separately for the kinds that support it.
 */
import {
  PdfAnnotationBorderStyle as BorderStyle,
  PdfAnnotationLineEnding as LineEnding,
  type PdfAnnotationObject,
} from '@embedpdf/models';
import { countDashes, lengthAround, maxDashes } from '../annotationLimits';
import { fillOf, styleOf } from '../annotationStyle';
import { boxOf, readNumbers, strokesOf, verticesOf } from '../geometry';
import { withAttributes, type XfdfElement } from '../XfdfElement';
import type { Shape } from './AnnotationKind';

/** Colour, width and dashes of lines, for the viewer and for PDF files. */

/** Returns undefined for a solid line, and for so many dashes that they would look solid. */
function dashesOf(element: XfdfElement) {
  const { style, dashes } = element.attributes;
  if (style !== 'dash') return undefined;
  const lengths = readNumbers(dashes || '3,3');
  const [left, bottom, right, top] = boxOf(element);
  const lines = [verticesOf(element), ...strokesOf(element)];
  // The perimeter of the frame counts in addition to any vertices and strokes. A frame of 100 by
  // 50 contributes 300.
  const length = lines.reduce((sum, line) => sum + lengthAround(line), 2 * (right - left + top - bottom));
  return countDashes(length, lengths) > maxDashes ? undefined : lengths;
}

/** Returns the line style of the annotation, without a path. */
export function penOf(element: XfdfElement): Shape {
  const { color, width } = styleOf(element);
  // Callers replace the empty path. A width of 0 removes the stroke, since there is no line to
  // draw.
  return { path: '', stroke: width > 0 ? color : undefined, width, dashes: dashesOf(element) };
}

/**
 * `color` is the fill here, and `strokeColor` is the line. Kinds that need another `color` have to
 * set it after spreading this result.
 */
export function penToPdf(element: XfdfElement) {
  const { color, width, opacity } = styleOf(element);
  const strokeDashArray = dashesOf(element);
  return {
    strokeColor: color,
    color: fillOf(element) ?? 'transparent',
    opacity,
    strokeWidth: width,
    strokeStyle: strokeDashArray ? BorderStyle.DASHED : BorderStyle.SOLID,
    strokeDashArray,
  };
}

interface FilePen {
  strokeColor?: string;
  color?: string;
  opacity?: number;
  strokeWidth?: number;
  strokeStyle?: BorderStyle;
  strokeDashArray?: number[];
  cloudyBorderIntensity?: number;
  lineEndings?: { start: LineEnding; end: LineEnding };
}

export function penFromPdf(element: XfdfElement, annotation: PdfAnnotationObject): XfdfElement {
  const pen = annotation as FilePen;
  const { strokeColor, color, opacity, strokeWidth, strokeDashArray, cloudyBorderIntensity, lineEndings } = pen;
  const isDashed = pen.strokeStyle === BorderStyle.DASHED;
  // A cloudy border takes precedence over dashes in `style`. The checks for undefined keep an
  // opacity or width of 0, whereas an intensity of 0 means no cloud.
  return withAttributes(element, {
    color: (strokeColor ?? color)?.toUpperCase(),
    opacity: opacity === undefined ? undefined : String(opacity),
    width: strokeWidth === undefined ? undefined : String(strokeWidth),
    style: cloudyBorderIntensity ? 'cloudy' : isDashed ? 'dash' : undefined,
    intensity: cloudyBorderIntensity ? String(cloudyBorderIntensity) : undefined,
    dashes: isDashed ? strokeDashArray?.join(',') : undefined,
    head: lineEndings && LineEnding[lineEndings.start],
    tail: lineEndings && LineEnding[lineEndings.end],
  });
}

/** For annotations that can be filled. PDFium returns the fill colour as `color`. */
export function filledPenFromPdf(element: XfdfElement, annotation: PdfAnnotationObject): XfdfElement {
  const { color } = annotation as FilePen;
  // Accepts hexadecimal colours and so leaves out `transparent`, which `penToPdf` writes for a
  // missing fill.
  const fill = color?.startsWith('#') ? color.toUpperCase() : undefined;
  return withAttributes(penFromPdf(element, annotation), { 'interior-color': fill });
}
