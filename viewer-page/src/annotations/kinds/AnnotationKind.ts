import type { PdfAnnotationObject, PdfAnnotationSubtype } from '@embedpdf/models';
import type { DocumentAnnotationType } from '@/xfdf/xfdfVocabulary';
import type { PageInfo } from '../../engine/protocol';
import type { Box, Point } from '../../view/pageSpace';
import type { StyleControl } from '../annotationStyle';
import type { XfdfElement } from '../XfdfElement';

/** A part of an annotation, as an SVG path in page coordinates. */
export interface Shape {
  path: string;
  stroke?: string;
  fill?: string;
  width: number;
  dashes?: number[];
}

/** Everything that differs between the kinds of annotations. */
export interface AnnotationKind {
  label: DocumentAnnotationType;
  /** The PDF subtype that is read as this kind. Undefined if there is none. */
  subtype?: PdfAnnotationSubtype;
  /** What the style panel offers, for the tool as well as for a selected annotation. */
  styleControls: readonly StyleControl[];
  /** Can't be moved, because it belongs to the text below it. */
  isFixed?: boolean;
  /** Undefined if the user can't resize the annotation. */
  handles?: 'corners' | 'all';
  /** Undefined for notes, free text and stamps, which aren't drawn as paths. */
  shapes?(element: XfdfElement): Shape[];
  /** Distance from the point to the centre of the nearest line. If undefined, the whole frame counts as a hit. */
  distance?(element: XfdfElement, point: Point): number;
  /** The `Rect` for PDF files, if the annotation can extend beyond its own frame. */
  pdfFrame?(element: XfdfElement): Box;
  /** Returns the properties of the PDF annotation that are specific to this kind. */
  toPdf(element: XfdfElement, page: PageInfo): Record<string, unknown>;
  /** Reads the properties of the PDF annotation that are specific to this kind. */
  fromPdf?(element: XfdfElement, annotation: PdfAnnotationObject, page: PageInfo): XfdfElement;
}
