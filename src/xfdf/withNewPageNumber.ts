import type { XfdfCommand } from './annotationDetail';
import type { MapPageIndex } from './pageSteps';
import { PDFCore } from './pdfCore';

/**
 * Returns the command with the new page number, or undefined if the page was deleted. Commands without a page stay
 * unchanged.
 */
export function withNewPageNumber(xfdf: XfdfCommand, mapPageIndex: MapPageIndex): XfdfCommand | undefined {
  const page = PDFCore.isDeleteXfdfCommand(xfdf)
    ? Number.NaN
    : Number.parseInt(PDFCore.getAttributeFromXfdf(xfdf, 'page'), 10);
  if (Number.isNaN(page)) return xfdf;
  const newIndex = mapPageIndex(page);
  if (newIndex === undefined) return undefined;
  return newIndex === page ? xfdf : PDFCore.setAttributeForCommentNode(xfdf, 'page', String(newIndex));
}
