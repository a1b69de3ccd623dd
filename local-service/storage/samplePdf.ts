/*
 * Builds a sample PDF whose length and wording follow from a number computed from the file name.
 * Each page takes one section, and its text is wrapped and drawn from top to bottom, with the
 * title and an illustration on the first page only. The headings and their pages are collected on
 * the way and become the outline once all pages exist. Only then is the document saved.
 */
import {
  PDFDocument,
  type PDFFont,
  PDFHexString,
  PDFName,
  PDFNumber,
  type PDFPage,
  type PDFRef,
  rgb,
  StandardFonts,
} from '@cantoo/pdf-lib';
import { illustrationFor } from './illustrations';
import { numberFrom } from './png';
import type { StoredFile } from './Storage';

/**
 * In page order. A document uses the first three to five entries, so the later ones appear only in
 * longer documents.
 */
const sections: [string, string[]][] = [
  [
    'Summary',
    [
      'This document brings together what was agreed so far and what is still open. It replaces all earlier versions.',
      'Please read the marked passages first and leave your remarks as comments, so that everybody can follow them.',
      'Dates are binding unless both sides agree otherwise in writing.',
    ],
  ],
  [
    'Background',
    [
      'The first conversations took place in spring. Since then the scope has grown twice, each time with a new estimate.',
      'Two suppliers were asked for an offer. One of them can start at once, the other from September on.',
      'Neighbours and the local council were informed early, and their wishes are listed in the last section.',
    ],
  ],
  [
    'Schedule',
    [
      'Preparation takes three weeks. Work begins on a Monday, and noisy work ends at four in the afternoon.',
      'A delay of more than five working days is reported the day it becomes known.',
      'The final inspection is planned together with everyone who signed this document.',
    ],
  ],
  [
    'Costs',
    [
      'All amounts are given without tax. Materials are paid on delivery, everything else at the end of each month.',
      'Changes that cost more than five hundred need an approval before work on them begins.',
      'Receipts are kept for ten years and can be looked at by both sides.',
    ],
  ],
  [
    'Next steps',
    [
      'Check the plan, mark what is unclear, and return the signed copy by the end of the week.',
      'Questions can be asked in the comments; an answer follows within two days.',
      'After the signature everybody receives a copy for their own files.',
    ],
  ],
];

const ink = rgb(0.12, 0.15, 0.22);
const margin = 64;

/**
 * Fills each line with as many words as fit. A word that is wider than the line isn't split, and
 * an empty text gives one empty line.
 */
function wrap(text: string, font: PDFFont, size: number, width: number): string[] {
  const lines = [''];
  for (const word of text.split(' ')) {
    // Trimming removes the space that would otherwise precede the first word while the line is
    // still empty.
    const longer = `${lines.at(-1)} ${word}`.trim();
    if (font.widthOfTextAtSize(longer, size) > width) lines.push(word);
    else lines[lines.length - 1] = longer;
  }
  return lines;
}

/** pdf-lib can't write outlines, so create the PDF objects by hand. */
function addOutline(pdf: PDFDocument, entries: { title: string; page: PDFPage }[]) {
  const { context } = pdf;
  const outline = context.nextRef();
  // All references are reserved before any item is built, because an item points to its next
  // neighbour, which doesn't exist yet.
  const items: PDFRef[] = entries.map(() => context.nextRef());
  entries.forEach(({ title, page }, index) => {
    // The destination is the top edge of the page. The null values keep the viewer's horizontal
    // position and zoom.
    const item = context.obj({
      Parent: outline,
      Dest: [page.ref, PDFName.of('XYZ'), null, PDFNumber.of(page.getHeight()), null],
      ...(index > 0 && { Prev: items[index - 1] }),
      ...(index < items.length - 1 && { Next: items[index + 1] }),
    });
    // Set separately, because `context.obj` would turn a plain string into a PDF name instead of a
    // text.
    item.set(PDFName.of('Title'), PDFHexString.fromText(title));
    context.assign(items[index], item);
  });
  // A positive count means that the outline is shown expanded.
  context.assign(
    outline,
    context.obj({ Type: 'Outlines', First: items[0], Last: items[items.length - 1], Count: items.length }),
  );
  pdf.catalog.set(PDFName.of('Outlines'), outline);
}

/** Removes accents that the standard PDF fonts don't support. */
const printable = (text: string) =>
  text
    .replaceAll('đ', 'd')
    .replaceAll('Đ', 'D')
    .replace(/[\u0100-\u024f\u1e00-\u1eff]/g, (letter) => letter.normalize('NFD')[0]);

/** Creates a PDF with selectable text, an image and an outline, always the same for the same name. */
export async function samplePdf(name: string, author: string): Promise<StoredFile> {
  // The metadata keeps the accents. Only the drawn text goes through `printable`, as the embedded
  // standard fonts are limited to a small character set.
  const title = name.replace(/\.pdf$/i, '');
  const pdf = await PDFDocument.create();
  pdf.setTitle(title);
  pdf.setAuthor(author);
  const body = await pdf.embedFont(StandardFonts.Helvetica);
  const bold = await pdf.embedFont(StandardFonts.HelveticaBold);
  const number = numberFrom(name);
  // Gives three to five pages: the number 7 leaves a remainder of 1, so the document has 4 pages.
  const pageCount = 3 + (number % 3);
  const outline: { title: string; page: PDFPage }[] = [];
  for (const [index, [heading, sentences]] of sections.slice(0, pageCount).entries()) {
    const page = pdf.addPage([595, 842]);
    // The position down to which the page is filled. `write` and the illustration both lower it,
    // so their order is the order on the page.
    let y = 842 - margin;
    const write = (text: string, font: PDFFont, size: number, gap: number) => {
      for (const line of wrap(text, font, size, 595 - 2 * margin)) {
        // Moves down before drawing, because y is the baseline of the text. A line of size 12
        // takes 17.4 points.
        y -= size * 1.45;
        page.drawText(line, { x: margin, y, size, font, color: ink });
      }
      y -= gap;
    };
    if (index === 0) {
      write(printable(title), bold, 26, 4);
      write(printable(author), body, 12, 18);
      // The y of the box is its lower edge, so the illustration hangs below the text. Subtracting
      // 244 afterwards leaves a gap of 24 points under it.
      await illustrationFor(name)(pdf, page, { x: margin, y: y - 220, width: 595 - 2 * margin, height: 220 }, name);
      y -= 244;
    }
    write(heading, bold, 18, 8);
    // The first page has room for only two paragraphs below the title and the illustration.
    for (let paragraph = 0; paragraph < (index === 0 ? 2 : 6); paragraph += 1) {
      // Rotates the sentences, so that neighbouring paragraphs start differently. With the number
      // 7 and three sentences, the paragraphs begin with the second, the third and then the first
      // one.
      const first = (number + paragraph) % sentences.length;
      write([...sentences.slice(first), ...sentences.slice(0, first)].join(' '), body, 12, 12);
    }
    page.drawText(`${index + 1}`, { x: 595 / 2, y: 36, size: 10, font: body, color: ink });
    outline.push({ title: heading, page });
  }
  addOutline(pdf, outline);
  return { bytes: await pdf.save(), mimeType: 'application/pdf' };
}
