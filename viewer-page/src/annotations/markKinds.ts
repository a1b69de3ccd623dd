/*
 * Maps the element names of drawn annotations to their labels and to the sort of geometry that
 * shapes them. `labelOf` reads the label from this table, except for signatures: these are stamps
 * too, and only their custom data or subject tells them apart.
 */
import { type DocumentAnnotationType, DocumentAnnotationTypeEnum as Label } from '@/xfdf/xfdfVocabulary';
import { customData, type XfdfElement } from './XfdfElement';

interface Kind {
  label: DocumentAnnotationType;
  /** What decides its shape. */
  shape: 'quads' | 'strokes' | 'box' | 'points' | 'ends' | 'note' | 'text' | 'picture';
}

/** The annotations that this viewer draws; all others are only kept. */
export const markKinds: Record<string, Kind> = {
  text: { label: Label.COMMENT, shape: 'note' },
  ink: { label: Label.FREE_HAND, shape: 'strokes' },
  highlight: { label: Label.HIGHLIGHT, shape: 'quads' },
  underline: { label: Label.UNDERLINE, shape: 'quads' },
  squiggly: { label: Label.SQUIGGLY, shape: 'quads' },
  strikeout: { label: Label.STRIKEOUT, shape: 'quads' },
  freetext: { label: Label.FREE_TEXT, shape: 'text' },
  square: { label: Label.RECTANGLE, shape: 'box' },
  circle: { label: Label.ELLIPSE, shape: 'box' },
  // The system's own name of the same ellipse.
  zurava: { label: Label.ELLIPSE, shape: 'box' },
  line: { label: Label.LINE, shape: 'ends' },
  polyline: { label: Label.POLYLINE, shape: 'points' },
  polygon: { label: Label.POLYGON, shape: 'points' },
  stamp: { label: Label.STAMP, shape: 'picture' },
  tick: { label: Label.TICK, shape: 'box' },
  cross: { label: Label.CROSS, shape: 'box' },
  star: { label: Label.STAR, shape: 'box' },
};

/**
 * Names that aren't in the table count as no text markup.
 */
export const isTextMarkup = ({ name }: XfdfElement) => markKinds[name]?.shape === 'quads';

export function isSignature(element: XfdfElement): boolean {
  // The order matters. A signature mark wins even if the image mark is also set. An image mark
  // then rules out a signature, whatever the subject says. Only without either mark does the
  // subject decide.
  const { pdfcoreSignatureStamp, pdfcoreImageStamp } = customData(element);
  if (pdfcoreSignatureStamp === 'YES') return true;
  return pdfcoreImageStamp !== 'YES' && element.attributes.subject === Label.SIGNATURE;
}

export function labelOf(element: XfdfElement): DocumentAnnotationType {
  // This must precede the lookup, which would label each stamp as a plain one.
  if (element.name === 'stamp' && isSignature(element)) return Label.SIGNATURE;
  return markKinds[element.name]?.label ?? Label.NO_NAME;
}
