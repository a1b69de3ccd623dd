/*
 * Builds PDF files in memory, in the form that Playwright accepts for uploads.
 */
import { randomBytes } from 'node:crypto';
import { PDFDocument, StandardFonts } from '@cantoo/pdf-lib';

export interface TestFile {
  name: string;
  mimeType: string;
  buffer: Buffer;
}

/** Creates a small PDF. `extraBytes` makes the file larger, `pageCount` slower to write. */
export async function pdfFile(name: string, { extraBytes = 0, pageCount = 1, password = '' } = {}): Promise<TestFile> {
  const document = await PDFDocument.create();
  const font = await document.embedFont(StandardFonts.HelveticaBold);
  for (let page = 0; page < pageCount; page += 1) {
    document.addPage([400, 560]).drawText('Hello', { x: 60, y: 300, size: 96, font });
  }
  // Random bytes hardly compress, so the file really grows by about this size. With 0, nothing is
  // attached.
  if (extraBytes) await document.attach(randomBytes(extraBytes), 'weight.bin');
  // Has to come before `save`, which writes the encrypted bytes. An empty password leaves the file
  // open.
  if (password) document.encrypt({ userPassword: password, ownerPassword: password });
  return { name, mimeType: 'application/pdf', buffer: Buffer.from(await document.save()) };
}
