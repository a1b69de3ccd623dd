import type { PDFDict, PDFDocument } from '@cantoo/pdf-lib';
import type { StoredFile } from './Storage';

export type FileAnnotation = { author: string; date: string };
export type FileContent = {
  pageCount: number;
  /** By the name under which the viewer knows them. Undefined if the file can't be read, for lack of its password. */
  annotations?: Map<string, FileAnnotation>;
};

/** Loads the PDF library on first use, like `samples.ts`. */
const pdfLibrary = (): typeof import('@cantoo/pdf-lib') => require('@cantoo/pdf-lib');

const textIn = (annotation: PDFDict, key: string) => {
  const { PDFHexString, PDFName, PDFString } = pdfLibrary();
  const value = annotation.lookup(PDFName.of(key));
  if (!(value instanceof PDFString || value instanceof PDFHexString)) return '';
  // pdf-lib doesn't know this encoding.
  const isUtf8 = Buffer.from(value.asBytes().subarray(0, 3)).toString('hex') === 'efbbbf';
  return isUtf8 ? new TextDecoder().decode(value.asBytes()) : value.decodeText();
};

/** Names unnamed and duplicate annotations like `AnnotationNames` in the viewer does. */
function readAnnotations(pdf: PDFDocument): Map<string, FileAnnotation> {
  const { PDFDict, PDFRef } = pdfLibrary();
  const found = new Map<string, FileAnnotation>();
  for (const page of pdf.getPages()) {
    for (const [at, entry] of (page.node.Annots()?.asArray() ?? []).entries()) {
      const annotation = pdf.context.lookup(entry);
      if (!(annotation instanceof PDFDict)) continue;
      const name = textIn(annotation, 'NM');
      const place = entry instanceof PDFRef ? entry.objectNumber : `${page.ref.objectNumber}-${at}`;
      const unique = !name ? `file-${place}` : found.has(name) ? `${name}-${place}` : name;
      found.set(unique, { author: textIn(annotation, 'T'), date: textIn(annotation, 'M') });
    }
  }
  return found;
}

/** Files with a password can be opened far enough to count their pages. Of damaged ones, any page number is accepted. */
export async function readPdf({ bytes, mimeType }: StoredFile): Promise<FileContent> {
  if (mimeType !== 'application/pdf') return { pageCount: 1, annotations: new Map() };
  const { ParseSpeeds, PDFDocument } = pdfLibrary();
  const load = (options: object) =>
    PDFDocument.load(bytes, { updateMetadata: false, parseSpeed: ParseSpeeds.Fast, ...options });
  try {
    const pdf = await load({ password: '' });
    return { pageCount: pdf.getPageCount(), annotations: readAnnotations(pdf) };
  } catch {
    const pdf = await load({ ignoreEncryption: true }).catch(() => undefined);
    return { pageCount: pdf?.getPageCount() ?? Number.POSITIVE_INFINITY };
  }
}
