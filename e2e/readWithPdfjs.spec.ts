/*
 * Draws three stamps with the same two lines of text into a new PDF, and checks which characters
 * readWithPdfjs still reports for each.
 */
import { PDFDocument, StandardFonts } from '@cantoo/pdf-lib';
import { expect, test } from '@playwright/test';
import { readWithPdfjs } from './readWithPdfjs';

test('readWithPdfjs leaves out what the frame or a clipping path of an annotation cuts off', async () => {
  const file = await PDFDocument.create();
  const { context } = file;
  const page = file.addPage([300, 300]);
  const font = await file.embedFont(StandardFonts.Helvetica);
  const addText = (content: string, width: number, height: number) => {
    const resources = { Font: { F: font.ref } };
    const text = `BT /F 20 Tf 0 25 Td (Yes, ) Tj 0 -20 Td (approved) Tj ET`;
    const form = { Type: 'XObject', Subtype: 'Form', BBox: [0, 0, width, height], Resources: resources };
    const appearance = context.register(context.stream(`${content} ${text}`, form));
    const rect = [50, 50, 50 + width, 50 + height];
    page.node.addAnnot(
      context.register(context.obj({ Type: 'Annot', Subtype: 'Stamp', Rect: rect, AP: { N: appearance } })),
    );
  };
  addText('', 100, 45);
  addText('', 45, 45);
  // The path keeps heights 10 to 45. The first line has its baseline at 25 and stays, the second
  // has it at 5. With font size 20, its characters are tested at heights 7 and 15, and 7 is
  // outside.
  addText('0 10 100 35 re W n', 100, 45);
  const [{ texts }] = await readWithPdfjs(await file.save());
  expect(texts).toEqual(['Yes, approved', 'Yes, appr', 'Yes,']);
});
