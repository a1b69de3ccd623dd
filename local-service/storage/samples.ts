import type { StoredFile } from './Storage';

/*
 * Loads the PDF library on first use, because that takes longer than starting the rest of the service. Uses `require`,
 * because Jest can't run `import()`.
 */

const samplePdfs = new Map<string, Promise<StoredFile>>();

/** Cached, because the same files are needed again after every reset. */
export function samplePdf(name: string, author: string): Promise<StoredFile> {
  const key = `${name}\n${author}`;
  const module: typeof import('./samplePdf') = require('./samplePdf');
  const file = samplePdfs.get(key) ?? module.samplePdf(name, author);
  samplePdfs.set(key, file);
  return file;
}

export async function annotatedPdf(name: string, author: string): Promise<StoredFile> {
  const module: typeof import('./annotatedPdf') = require('./annotatedPdf');
  return module.annotatedPdf(name, author);
}

export async function sampleForm(title: string): Promise<StoredFile> {
  const module: typeof import('./sampleForm') = require('./sampleForm');
  return module.sampleForm(title);
}

export async function sampleImage(name: string): Promise<StoredFile> {
  const { landscape }: typeof import('./illustrations') = require('./illustrations');
  return { bytes: landscape(name), mimeType: 'image/png' };
}
