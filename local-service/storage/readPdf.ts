import type { PDFDict, PDFDocument } from '@cantoo/pdf-lib';
import type { StoredFile } from './Storage';
import { withUnpackingLimit } from './unpackingLimit';

export type FileAnnotation = {
  /** Empty if the file doesn't name one, or not in readable characters. */
  author: string;
  date: string;
  /** Set for comments that start a thread. */
  comment?: { text: string; pageIndex: number; rect: number[] };
};
export type FileContent = {
  pageCount: number;
  /** By the name under which the viewer knows them. Undefined if they can't be read, for example without a password. */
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

/** Control characters and the like, which the viewer leaves out or reads differently. */
const unreadable = /[\p{Cc}\p{Cn}\p{Cs}\ufffd]/u;

function readAuthor(annotation: PDFDict) {
  const author = textIn(annotation, 'T').replace(/\s+/g, ' ');
  return unreadable.test(author) ? '' : author;
}

function readComment(annotation: PDFDict, pageIndex: number): FileAnnotation['comment'] {
  const { PDFArray, PDFName } = pdfLibrary();
  const [type, parent, rect] = ['Subtype', 'IRT', 'Rect'].map((key) => annotation.lookup(PDFName.of(key)));
  if (type !== PDFName.of('Text') || parent || !(rect instanceof PDFArray) || rect.size() !== 4) return undefined;
  const { x, y, width, height } = rect.asRectangle();
  return { text: textIn(annotation, 'Contents'), pageIndex, rect: [x, y, x + width, y + height] };
}

/**
 * Names unnamed and duplicate annotations like `AnnotationNames` in the viewer does. Returns undefined if the viewer
 * reads one of the names differently.
 */
function readAnnotations(pdf: PDFDocument): FileContent['annotations'] {
  const { PDFDict, PDFRef } = pdfLibrary();
  const found = new Map<string, FileAnnotation>();
  for (const [pageIndex, page] of pdf.getPages().entries()) {
    for (const [at, entry] of (page.node.Annots()?.asArray() ?? []).entries()) {
      const annotation = pdf.context.lookup(entry);
      if (!(annotation instanceof PDFDict)) continue;
      const name = textIn(annotation, 'NM');
      if (unreadable.test(name)) return undefined;
      const reference = entry instanceof PDFRef ? entry.objectNumber : `${page.ref.objectNumber}-${at}`;
      const unique = !name ? `file-${reference}` : found.has(name) ? `${name}-${reference}` : name;
      const [author, date] = [readAuthor(annotation), textIn(annotation, 'M')];
      found.set(unique, { author, date, comment: readComment(annotation, pageIndex) });
    }
  }
  return found;
}

async function readContent({ bytes, mimeType }: StoredFile): Promise<FileContent> {
  if (mimeType !== 'application/pdf') return { pageCount: 1, annotations: new Map() };
  const { ParseSpeeds, PDFDocument } = pdfLibrary();
  const load = (options: object) =>
    PDFDocument.load(bytes, { updateMetadata: false, parseSpeed: ParseSpeeds.Fast, ...options });
  try {
    const pdf = await load({ password: '' });
    return { pageCount: pdf.getPageCount(), annotations: readAnnotations(pdf) };
  } catch {
    const pdf = await load({ ignoreEncryption: true });
    return { pageCount: pdf.getPageCount() };
  }
}

/**
 * Many files with a password can be opened far enough to count their pages. For the others, and for damaged ones, any
 * number is accepted.
 */
export const readPdf = (file: StoredFile): Promise<FileContent> =>
  withUnpackingLimit(() => readContent(file)).catch(() => ({ pageCount: Number.POSITIVE_INFINITY }));
