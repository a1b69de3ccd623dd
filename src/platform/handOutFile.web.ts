import { fileStore } from './fileStore';
import type { HandOutFile } from './handOutFile.types';

async function download(uri: string, name: string) {
  const link = document.createElement('a');
  link.href = await fileStore.imageAddress(uri);
  link.download = name;
  link.click();
  return true;
}

/** A browser has one way out for a file: it downloads it. */
export const { saveToDownloads, shareFile }: HandOutFile = { saveToDownloads: download, shareFile: download };
