import { randomBytes } from 'node:crypto';
import { PDFDocument, StandardFonts } from '@cantoo/pdf-lib';

export interface TestFile {
  name: string;
  mimeType: string;
  buffer: Buffer;
}

/** Creates a small PDF that shows its name. `extraBytes` makes the file larger. */
export async function pdfFile(name: string, { extraBytes = 0, password = '' } = {}): Promise<TestFile> {
  const document = await PDFDocument.create();
  const font = await document.embedFont(StandardFonts.HelveticaBold);
  document.addPage([400, 560]).drawText('Hello', { x: 60, y: 300, size: 96, font });
  if (extraBytes) await document.attach(randomBytes(extraBytes), 'weight.bin');
  if (password) document.encrypt({ userPassword: password, ownerPassword: password });
  return { name, mimeType: 'application/pdf', buffer: Buffer.from(await document.save()) };
}
