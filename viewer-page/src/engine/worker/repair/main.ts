import { PDFDocument } from '@cantoo/pdf-lib';

export type Rewrite = (bytes: ArrayBuffer) => Promise<ArrayBuffer>;

const rewriteFile: Rewrite = async (bytes) => {
  const file = await PDFDocument.load(bytes, { throwOnInvalidObject: false, updateMetadata: false });
  const written = await file.save({ updateFieldAppearances: false, addDefaultPage: false });
  return written.slice().buffer as ArrayBuffer;
};

(self as unknown as { rewriteFile: Rewrite }).rewriteFile = rewriteFile;
