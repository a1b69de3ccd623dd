import type { StoredDocument } from '../database/records';
import type { Services } from '../server/services';
import { readPdf } from '../storage/readPdf';

/**
 * Reads the document's file. Repeat this until `fileContent` is set: another file may have been stored in the meantime.
 * Nothing is known about files in a cloud drive.
 */
export async function readFileContent({ storage }: Services<'storage'>, document: StoredDocument) {
  const file = await storage.get(document.remoteId);
  const content = file ? await readPdf(file) : { pageCount: 1 };
  if (storage.getAtOnce(document.remoteId) === file) document.fileContent = content;
}
