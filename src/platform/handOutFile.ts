import { shareAsync } from 'expo-sharing';
import { fileStore } from './fileStore';
import type { HandOutFile } from './handOutFile.types';

const DOWNLOAD_FOLDER = 'file:///storage/emulated/0/Download/';

export const { saveToDownloads, shareFile }: HandOutFile = {
  saveToDownloads: (uri, name) => fileStore.copy(uri, `${DOWNLOAD_FOLDER}${name}`),

  // The sheet shows the file's own name.
  async shareFile(uri, name, title) {
    const named = `${fileStore.cacheDirectory}handed-out/${name}`;
    await fileStore.copy(uri, named);
    await shareAsync(named, { dialogTitle: title, mimeType: 'application/pdf', UTI: 'com.adobe.pdf' });
  },
};
