import type { PdfAnnotationObject, PdfAnnotationSubtype } from '@embedpdf/models';
import type { DocumentAnnotationType } from '@/xfdf/xfdfVocabulary';
import type { PageInfo } from '../../engine/protocol';
import type { Box, Point } from '../../view/pageSpace';
import type { XfdfElement } from '../XfdfElement';

/** A part of a drawn mark, as an SVG path in the page's own space. */
export interface Shape {
  path: string;
  stroke?: string;
  fill?: string;
  width: number;
  dashes?: number[];
}

/** Everything that sets one kind of mark apart from the others. */
export interface AnnotationKind {
  label: DocumentAnnotationType;
  /** The annotation of files that is read as this kind; none where files know no such thing. */
  subtype?: PdfAnnotationSubtype;
  /** It lies on words and stays with them. */
  isFixed?: boolean;
  /** By which its frame is pulled larger; none where it has no size of its own. */
  handles?: 'corners' | 'all';
  /** Its lines and areas; notes, texts and pictures have none. */
  shapes?(element: XfdfElement): Shape[];
  /** From the point to the middle of its lines. Without lines, the whole frame counts. */
  distance?(element: XfdfElement, point: Point): number;
  /** Where it may reach beyond its own frame. */
  pdfFrame?(element: XfdfElement): Box;
  /** What it adds to the annotation that other programs will see. */
  toPdf(element: XfdfElement, page: PageInfo): Record<string, unknown>;
  /** What it takes over from such an annotation, beside what all kinds do. */
  fromPdf?(element: XfdfElement, annotation: PdfAnnotationObject, page: PageInfo): XfdfElement;
}
