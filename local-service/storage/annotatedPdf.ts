import { PDFDocument, PDFName, type PDFPage, PDFString } from '@cantoo/pdf-lib';
import type { StoredFile } from './Storage';
import { samplePdf } from './samplePdf';

type Note = Record<string, unknown> & { Rect: number[]; words: string; author: string };

/** Adds an annotation like other PDF programs do: without a name, but with a popup and a date in local time. */
function addNote(page: PDFPage, { words, author, ...fields }: Note) {
  const { context } = page.doc;
  const [left, , , top] = fields.Rect;
  const popup = context.nextRef();
  const note = context.register(
    context.obj({
      Type: 'Annot',
      F: 4,
      ...fields,
      Contents: PDFString.of(words),
      T: PDFString.of(author),
      M: PDFString.of("D:20260914103000+02'00'"),
      Popup: popup,
    } as never),
  );
  context.assign(
    popup,
    context.obj({ Type: 'Annot', Subtype: 'Popup', Parent: note, Rect: [left, top, left + 180, top + 90] }),
  );
  page.node.addAnnot(note);
  page.node.addAnnot(popup);
  return note;
}

/** Creates a PDF with annotations from another program: a comment with a reply, and a highlight with text. */
export async function annotatedPdf(name: string, author: string): Promise<StoredFile> {
  const { bytes, mimeType } = await samplePdf(name, author);
  const pdf = await PDFDocument.load(bytes);
  const [first, second] = pdf.getPages();
  const question = addNote(first, {
    Subtype: 'Text',
    Rect: [480, 700, 500, 720],
    C: [1, 0.8, 0.27],
    words: 'Does this include the harbour fees?',
    author: 'Erik Lund',
  });
  addNote(first, {
    Subtype: 'Text',
    Rect: [480, 700, 500, 720],
    IRT: question,
    RT: PDFName.of('R'),
    words: 'Only for the first two nights.',
    author: 'Nora Berg',
  });
  addNote(second, {
    Subtype: 'Highlight',
    Rect: [64, 730, 240, 752],
    QuadPoints: [64, 752, 240, 752, 64, 730, 240, 730],
    C: [0.6, 0.9, 0.6],
    words: 'Agreed by phone.',
    author: 'Erik Lund',
  });
  return { bytes: await pdf.save(), mimeType };
}
