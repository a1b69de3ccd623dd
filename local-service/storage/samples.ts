import type { StoredFile } from './Storage';

/*
 * Made files, behind doors that open late: the library that writes PDF files takes longer to load than the rest of the
 * service together, and nobody needs it before the first document is opened.
 */

export const samplePdf = async (name: string, author: string): Promise<StoredFile> =>
  (await import('./samplePdf')).samplePdf(name, author);

export const sampleForm = async (title: string): Promise<StoredFile> =>
  (await import('./sampleForm')).sampleForm(title);

export const samplePicture = async (name: string): Promise<StoredFile> => ({
  bytes: (await import('./illustrations')).landscape(name),
  mimeType: 'image/png',
});
