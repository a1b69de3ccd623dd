import { Directory, File } from 'expo-file-system';
import { shareAsync } from 'expo-sharing';
import { Share, type ShareAction } from 'react-native';
import { androidVersionSdk, isIOS } from '../platformInfo';
import { discardFile } from './discardFile';
import type { ExportFile } from './exportFile.types';
import { fileStore } from './fileStore';

/** Since Android 11, apps can write to the downloads folder directly, and the folder picker doesn't offer it. */
const hasOpenDownloads = Number(androidVersionSdk) >= 30;
const downloads = 'file:///sdcard/Download';

/** Resolves to undefined if the user closes the picker. */
async function pickFolder() {
  try {
    return await Directory.pickDirectoryAsync();
  } catch (error) {
    if (/cancell?ed/i.test(String(error))) return undefined;
    throw error;
  }
}

/** File names are limited to 255 bytes, including a suffix such as " (2)". */
const MAX_STEM_LENGTH = 240;

function splitName(name: string) {
  const [stem, ending = ''] = name.split(/(\.[^.]+)$/);
  const letters = [...stem];
  while (new TextEncoder().encode(letters.join('')).length > MAX_STEM_LENGTH) letters.pop();
  return [letters.join(''), ending];
}

/**
 * Copies the file under the name that other apps will see. The previous copy is deleted now, because the system doesn't
 * report when an app has finished reading it.
 */
async function copyUnderName(uri: string, name: string) {
  const folder = `${fileStore.cacheDirectory}handed-out/`;
  await discardFile(folder);
  const named = `${folder}${encodeURIComponent(name)}`;
  await fileStore.copy(uri, named);
  return named;
}

/** Lets the system copy the file in one call: Android may close a stream that the app writes in chunks. */
async function copyInto(folder: Directory, uri: string, name: string) {
  const [stem, ending] = splitName(name);
  const file = new File(await copyUnderName(uri, stem + ending));
  try {
    for (let count = 1; ; count += 1) {
      try {
        return await file.copy(folder);
      } catch (error) {
        if (!/already exists/i.test(String(error))) throw error;
      }
      file.rename(`${stem} (${count})${ending}`);
    }
  } finally {
    await discardFile(file.uri);
  }
}

export const { saveToDownloads, shareFile }: ExportFile = {
  async saveToDownloads(uri, name) {
    const copyTo = async (folder: Directory) => {
      await copyInto(folder, uri, name);
      return true;
    };
    if (hasOpenDownloads && (await copyTo(new Directory(downloads)).catch(() => false))) return true;
    const folder = await pickFolder();
    return !!folder && copyTo(folder);
  },

  async shareFile(uri, name, title, onShared) {
    const named = await copyUnderName(uri, splitName(name).join(''));
    await discardFile(uri);
    if (isIOS) {
      const tell = ({ action }: ShareAction) => action === Share.sharedAction && onShared();
      // Don't wait for the iOS share sheet: it doesn't report every way of closing it. It also shows its own errors.
      Share.share({ url: named, title }).then(tell, () => {});
      return;
    }
    await shareAsync(named, { dialogTitle: title, mimeType: 'application/pdf' });
    onShared();
  },
};
