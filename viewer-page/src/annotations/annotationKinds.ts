import type { PdfAnnotationSubtype } from '@embedpdf/models';
import { type DocumentAnnotationType, DocumentAnnotationTypeEnum as Label } from '@/xfdf/xfdfVocabulary';
import { ownValue } from '../ownValue';
import type { StyleControl } from './annotationStyle';
import type { AnnotationKind } from './kinds/AnnotationKind';
import { boxes } from './kinds/boxes';
import { ink } from './kinds/ink';
import { lines } from './kinds/lines';
import { symbols } from './kinds/symbols';
import { callout, textAndStamps } from './kinds/textAndStamps';
import { textMarkup } from './kinds/textMarkup';
import { childNamed, customData, textOf, type XfdfElement } from './XfdfElement';

const kinds = {
  ...textAndStamps,
  ink,
  ...textMarkup,
  ...boxes,
  ...lines,
  ...symbols,
};

/** The XFDF element of an annotation that the viewer can render. */
export type AnnotationName = keyof typeof kinds;

/** Annotations that the viewer can render. Others are kept as they are. */
export const annotationKinds: Record<AnnotationName, AnnotationKind> = kinds;

/** Returns the name of the XFDF element and the kind. */
export const kindOfSubtype = (subtype: PdfAnnotationSubtype) =>
  Object.entries(annotationKinds).find(([, kind]) => kind.subtype === subtype);

export const kindOf = ({ name }: XfdfElement) => ownValue<AnnotationKind>(annotationKinds, name);

export function isSignature(element: XfdfElement): boolean {
  const { pdfcoreSignatureStamp, pdfcoreImageStamp } = customData(element);
  if (pdfcoreSignatureStamp === 'YES') return true;
  return pdfcoreImageStamp !== 'YES' && element.attributes.subject === Label.SIGNATURE;
}

export function labelOf(element: XfdfElement): DocumentAnnotationType {
  if (element.name === 'stamp' && isSignature(element)) return Label.SIGNATURE;
  return kindOf(element)?.label ?? Label.NO_NAME;
}

/**
 * True if the annotation can only be shown as an image. Other programs may store the text of a free text annotation, or
 * the line of a callout, only in the appearance.
 */
export const isImageOnly = (element: XfdfElement) =>
  element.name === 'stamp' ||
  (element.name === 'freetext' && (element.attributes.intent === callout || !textOf(childNamed(element, 'contents'))));

/** An annotation that is only an image has no style. */
export const styleControlsOf = (element: XfdfElement): readonly StyleControl[] =>
  (!isImageOnly(element) && kindOf(element)?.styleControls) || [];
