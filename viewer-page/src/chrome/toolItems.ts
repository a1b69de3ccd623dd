/*
 * Tables that give the app's names for tools and toolbars an icon, and tools also a label. They
 * hold only data, and their keys have to match the app's names exactly.
 */
import type { IconName } from './icons';

/**
 * How a tool appears on its button.
 */
interface ToolItem {
  icon: IconName;
  /**
   * An icon alone doesn't always tell tools apart, as with the two for redaction, so labels should
   * differ.
   */
  label: string;
}

/** Tools that toolbars can contain. Other names are ignored. */
export const toolItems: Record<string, ToolItem> = {
  AnnotationEraserTool: { icon: 'eraser', label: 'Eraser' },
  AnnotationCreateTextHighlight: { icon: 'highlight', label: 'Highlight' },
  AnnotationCreateTextUnderline: { icon: 'underline', label: 'Underline' },
  AnnotationCreateTextSquiggly: { icon: 'squiggly', label: 'Squiggly' },
  AnnotationCreateTextStrikeout: { icon: 'strikeout', label: 'Strikeout' },
  AnnotationCreateFreeText: { icon: 'freetext', label: 'Text' },
  AnnotationCreateFreeTextDate: { icon: 'date', label: 'Date' },
  AnnotationCreateFreeHand: { icon: 'ink', label: 'Free hand' },
  AnnotationCreateSticky: { icon: 'sticky', label: 'Comment' },
  AnnotationCreateStamp: { icon: 'image', label: 'Image' },
  AnnotationCreateSignature: { icon: 'signature', label: 'Signature' },
  AnnotationCreateRectangle: { icon: 'square', label: 'Rectangle' },
  AnnotationCreateEllipse: { icon: 'circle', label: 'Ellipse' },
  AnnotationCreateLine: { icon: 'line', label: 'Line' },
  AnnotationCreateArrow: { icon: 'arrow', label: 'Arrow' },
  AnnotationCreatePolyline: { icon: 'polyline', label: 'Polyline' },
  AnnotationCreatePolygon: { icon: 'polygon', label: 'Polygon' },
  AnnotationCreatePolygonCloud: { icon: 'cloud', label: 'Cloud' },
  AnnotationCreateCheckMark: { icon: 'tick', label: 'Check mark' },
  AnnotationCreateCross: { icon: 'cross', label: 'Cross' },
  AnnotationCreateRedactionText: { icon: 'redact-text', label: 'Redact text' },
  AnnotationCreateRedaction: { icon: 'redact-area', label: 'Redact area' },
};

/**
 * Keys are plain strings, so the compiler checks the icons but not the toolbar names. A name that
 * isn't listed gives undefined, although the type promises an `IconName`.
 */
export const toolbarIcons: Record<string, IconName> = {
  PDFCore_View: 'view',
  PDFCore_Annotate: 'annotate',
  PDFCore_Draw: 'draw',
  PDFCore_Fill_and_Sign: 'sign',
  PDFCore_Redact: 'redact',
  PDFCore_EditPDF: 'edit',
};
