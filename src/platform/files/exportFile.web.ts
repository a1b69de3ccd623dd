import type { ExportFile } from './exportFile.types';
import { fileStore } from './fileStore';

/** By then the browser has saved the file. */
const REVOKE_DELAY_MS = 60_000;

async function download(uri: string, name: string) {
  // Copied into memory, because the caller may delete the file right away.
  const file = new Blob([(await fileStore.readBytes(uri)) as BlobPart], { type: 'application/pdf' });
  const link = document.createElement('a');
  link.href = URL.createObjectURL(file);
  link.download = name;
  link.click();
  setTimeout(() => URL.revokeObjectURL(link.href), REVOKE_DELAY_MS);
  return true;
}

/** Browsers can only download a file, so sharing downloads it too. */
export const { saveToDownloads, shareFile }: ExportFile = {
  saveToDownloads: download,
  shareFile: async (uri, name, _title, onShared) => {
    await download(uri, name);
    onShared();
  },
};
