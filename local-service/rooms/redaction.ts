import type { AnnotationItem } from '@/xfdf/annotationDetail';
import { isDeleteXfdfCommand, isFieldCommand } from '@/xfdf/commandReading';
import { pageIndexAfterAll, type RedactedArea, StoredFile } from '@/xfdf/pageSteps';
import { PDFCore } from '@/xfdf/pdfCore';
import type { StoredDocument } from '../database/records';

/** True if an annotation touches one of the areas. Both refer to the same page revision. */
function isUnder({ xfdf }: AnnotationItem, areas: RedactedArea[]): boolean {
  const corners = PDFCore.getAttributeFromXfdf(xfdf, 'rect').split(',').map(Number);
  const [left, right] = [corners[0], corners[2]].sort((a, b) => a - b);
  const [bottom, top] = [corners[1], corners[3]].sort((a, b) => a - b);
  const page = Number.parseInt(PDFCore.getAttributeFromXfdf(xfdf, 'page'), 10);
  return areas.some(
    ({ boxes, pageIndex }) =>
      pageIndex === page && boxes.some((box) => left < box[2] && box[0] < right && bottom < box[3] && box[1] < top),
  );
}

/** Returns the annotations in redacted areas, with all their replies. */
export function annotationsUnder({ annotations }: StoredDocument, areas: RedactedArea[]): string[] {
  const present = [...annotations.values()].filter(({ xfdf }) => !isDeleteXfdfCommand(xfdf));
  const found = new Set(
    present.filter((annotation) => isUnder(annotation, areas)).map(({ annotationId }) => annotationId),
  );
  for (let count = 0; count < found.size; ) {
    count = found.size;
    for (const { annotationId, xfdf } of present) {
      if (found.has(PDFCore.getAttributeFromXfdf(xfdf, 'inreplyto'))) found.add(annotationId);
    }
  }
  return [...found];
}

/**
 * True if the change could bring redacted content back: it was made before a redaction, in one of its areas, or to an
 * annotation that the redaction has deleted. The command's page number must be current.
 */
export function isRedacted({ pageChanges }: StoredDocument, change: AnnotationItem, pageRevision = pageChanges.length) {
  const { annotationId, xfdf } = change;
  if (isDeleteXfdfCommand(xfdf)) return false;
  const ids = [annotationId, PDFCore.getAttributeFromXfdf(xfdf, 'inreplyto')];
  return pageChanges.some(({ deletedAnnotIds = [], redactedAreas = [], type }, index) => {
    const wasUnknown = pageRevision <= index;
    if (type !== StoredFile.NEW_CONTENT) return false;
    // A redacted form field can be filled in again.
    if ((wasUnknown || !isFieldCommand(xfdf)) && ids.some((id) => deletedAnnotIds.includes(id))) return true;
    const later = pageChanges.slice(index + 1);
    const current = redactedAreas.map((area) => ({
      ...area,
      pageIndex: pageIndexAfterAll(later, area.pageIndex) ?? -1,
    }));
    return wasUnknown && isUnder(change, current);
  });
}
