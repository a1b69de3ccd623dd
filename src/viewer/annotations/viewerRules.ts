/*
 * Holds small rules that translate annotation data for users and for the viewer: the type names
 * shown, the hidden flag of resolved comments, the text of form field values and the mode for
 * redaction. The functions don't depend on each other and keep no state. Only the distinction
 * between stamps and signatures is left to the platform.
 */
import { viewerPlatform } from '@/viewer-bridge/viewerPlatform';
import type { AnnotationCustomData, AnnotationItem, XfdfCommand } from '@/xfdf/annotationDetail';
import { PDFCore } from '@/xfdf/pdfCore';
import { hasViewerPermission } from '@/xfdf/viewerPermissions';
import { AnnotationNodeName, type DocumentAnnotationType, DocumentAnnotationTypeEnum } from '@/xfdf/xfdfVocabulary';

/**
 * Stamp has no entry, since its element name doesn't tell a stamp from a signature. Zurava and
 * Circle share a label, so a label can't be turned back into one element name.
 */
const labels: Partial<Record<string, DocumentAnnotationType>> = {
  [AnnotationNodeName.FreeHand]: DocumentAnnotationTypeEnum.FREE_HAND,
  [AnnotationNodeName.Freetext]: DocumentAnnotationTypeEnum.FREE_TEXT,
  [AnnotationNodeName.Highlight]: DocumentAnnotationTypeEnum.HIGHLIGHT,
  [AnnotationNodeName.Underline]: DocumentAnnotationTypeEnum.UNDERLINE,
  [AnnotationNodeName.Squiggly]: DocumentAnnotationTypeEnum.SQUIGGLY,
  [AnnotationNodeName.Strikeout]: DocumentAnnotationTypeEnum.STRIKEOUT,
  [AnnotationNodeName.Square]: DocumentAnnotationTypeEnum.RECTANGLE,
  [AnnotationNodeName.Zurava]: DocumentAnnotationTypeEnum.ELLIPSE,
  [AnnotationNodeName.Circle]: DocumentAnnotationTypeEnum.ELLIPSE,
  [AnnotationNodeName.Line]: DocumentAnnotationTypeEnum.LINE,
  [AnnotationNodeName.Polyline]: DocumentAnnotationTypeEnum.POLYLINE,
  [AnnotationNodeName.Polygon]: DocumentAnnotationTypeEnum.POLYGON,
  [AnnotationNodeName.Comment]: DocumentAnnotationTypeEnum.COMMENT,
  [AnnotationNodeName.Tick]: DocumentAnnotationTypeEnum.TICK,
  [AnnotationNodeName.Cross]: DocumentAnnotationTypeEnum.CROSS,
  [AnnotationNodeName.Star]: DocumentAnnotationTypeEnum.STAR,
};

/** Returns the type that is shown to users. `lastTool` distinguishes stamps from signatures if their data doesn't. */
export function convertSubjectValue(elementName: string, customData: AnnotationCustomData, lastTool: string) {
  // Elements other than stamps are settled by name alone, and unknown names become NO_NAME. The
  // custom data and the last tool matter only below.
  if (elementName !== AnnotationNodeName.Stamp) return labels[elementName] ?? DocumentAnnotationTypeEnum.NO_NAME;
  return viewerPlatform.isSignature(customData, lastTool)
    ? DocumentAnnotationTypeEnum.SIGNATURE
    : DocumentAnnotationTypeEnum.STAMP;
}

/** Hides resolved comments in the document and shows open ones. Other annotations stay unchanged. */
export function getXfdfForResolvedComment({ xfdf }: Pick<AnnotationItem, 'xfdf'>): XfdfCommand {
  if (!PDFCore.isCommentAnnotation(xfdf)) return xfdf;
  // Any other state counts as open, also a missing one. Its flag is removed rather than left
  // alone, so that a reopened comment becomes visible again.
  const isResolved = PDFCore.getAttributeFromXfdf(xfdf, 'state') === 'Completed';
  return isResolved ? PDFCore.addFlagHidden(xfdf) : PDFCore.removeFlagsHidden(xfdf);
}

/**
 * Turns a form field's value into text: true becomes 'Yes', false 'Off' and undefined an empty
 * string, while text stays as it is. Booleans need their own branch, because `??` would let false
 * through.
 */
export function convertFieldValue(value: string | boolean | undefined) {
  if (typeof value === 'boolean') return value ? 'Yes' : 'Off';
  return value ?? '';
}

/** The mode that the viewer reports when the user taps a redaction tool. Empty if the user can redact. */
export const getPermissionRedaction = ({ roleOfDocument }: { roleOfDocument?: string }) => ({
  modalType: hasViewerPermission(roleOfDocument, 'redact') ? '' : 'personal_others',
});
