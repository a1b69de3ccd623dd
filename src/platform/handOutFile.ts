import { Directory, File, FileMode } from 'expo-file-system';
import { shareAsync } from 'expo-sharing';
import { Share } from 'react-native';
import { dropFile } from './dropFile';
import { fileStore } from './fileStore';
import type { HandOutFile } from './handOutFile.types';
import { isIOS } from './platformFacts';

const PIECE_SIZE = 4 * 1024 * 1024;

/** Nothing when the user closes the picker. */
async function pickFolder() {
  try {
    return await Directory.pickDirectoryAsync();
  } catch (error) {
    if (/cancell?ed/i.test(String(error))) return undefined;
    throw error;
  }
}

/** A file that another app keeps can't be replaced, only written to. */
function fill(target: File, source: File) {
  const reader = source.open(FileMode.ReadOnly);
  const writer = target.open(FileMode.WriteOnly);
  try {
    for (let left = source.size; left > 0; left -= PIECE_SIZE) writer.writeBytes(reader.readBytes(PIECE_SIZE));
  } finally {
    reader.close();
    writer.close();
  }
}

export const { saveToDownloads, shareFile }: HandOutFile = {
  // Android lets no app write into the public folders by itself.
  async saveToDownloads(uri, name) {
    const folder = await pickFolder();
    if (!folder) return false;
    // The folder finds another name when this one is taken.
    fill(folder.createFile(name, 'application/pdf'), new File(uri));
    return true;
  },

  async shareFile(uri, name, title) {
    // The sheet shows the file's own name.
    const folder = `${fileStore.cacheDirectory}handed-out/`;
    // The last one has been read by now, which nobody tells.
    await dropFile(folder);
    const named = `${folder}${name}`;
    await fileStore.copy(uri, named);
    if (isIOS) return (await Share.share({ url: named, title })).action === Share.sharedAction;
    await shareAsync(named, { dialogTitle: title, mimeType: 'application/pdf' });
    return true;
  },
};
