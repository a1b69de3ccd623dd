import { concatBytes } from './fileObjects/bytes';
import { heap, type Pdfium, withMemory } from './pdfium';

/** The dictionary without its brackets, and the stream if it has one. */
export type PdfObject = [dictionary: string, stream?: string | Uint8Array<ArrayBuffer>];

const wrapperName = 'EPDFWRAP';
/** Object number of the first object that `setAppearance` gets. The others follow. */
export const firstObject = 5;

/** Returns a PDF file with one page that shows the first of `objects`. */
function pageAsPdf([width, height]: [number, number], objects: PdfObject[]): Uint8Array {
  const encoder = new TextEncoder();
  const parts = [encoder.encode('%PDF-1.7\n')];
  const page = `/Type/Page/Parent 2 0 R/MediaBox[0 0 ${width} ${height}]/Contents 4 0 R`;
  const all: PdfObject[] = [
    ['/Type/Catalog/Pages 2 0 R'],
    ['/Type/Pages/Kids[3 0 R]/Count 1'],
    [`${page}/Resources<</XObject<</${wrapperName} ${firstObject} 0 R>>>>`],
    ['', `/${wrapperName} Do`],
    ...objects,
  ];
  all.forEach(([dictionary, content], index) => {
    const stream = typeof content === 'string' ? encoder.encode(content) : content;
    const length = stream ? `/Length ${stream.length}` : '';
    parts.push(encoder.encode(`${index + 1} 0 obj<<${dictionary}${length}>>`));
    if (stream) parts.push(encoder.encode('stream\n'), stream, encoder.encode('\nendstream'));
    parts.push(encoder.encode('\nendobj\n'));
  });
  // PDFium rebuilds the missing cross-reference table.
  parts.push(encoder.encode(`trailer<</Root 1 0 R/Size ${all.length + 1}>>\n%%EOF`));
  return concatBytes(parts);
}

/**
 * Makes the annotation show the first of `objects`, an XObject. PDFium can only turn a whole page into an appearance
 * stream, and keeps no resource names except its own wrapper's, so the XObject uses that name. PDFium then draws the
 * page twice, one inside the other, which changes nothing.
 */
export function setAppearance(pdfium: Pdfium, annotation: number, size: [number, number], objects: PdfObject[]) {
  const { raw } = pdfium;
  const sheet = pageAsPdf(size, objects);
  withMemory(pdfium, sheet.length, (pointer) => {
    heap(pdfium).set(sheet, pointer);
    const document = raw.FPDF_LoadMemDocument(pointer, sheet.length, '');
    raw.EPDFAnnot_SetAppearanceFromPage(annotation, document, 0);
    raw.FPDF_CloseDocument(document);
  });
}
