import { randomId } from '@/platform/basics/randomId';
import { pickFiles } from '@/platform/files/documentPicker';
import type { PickedFile } from '@/platform/files/documentPicker.types';
import { resizeImage } from '@/platform/files/imageResizer';
import { isAndroid, isBrowser } from '@/platform/platformInfo';
import { formatToMb, getArrayFilesOffice, isImage } from '@/services/texts/fileNames';
import { convertMimeTypeToLowerCase } from '@/state/document/fileNameExtension';

/** Larger photos are scaled down. Android cameras produce far more pixels than a document needs. */
const LARGE_IMAGE_MB = 1.5;
const LARGE_IMAGE_BOX = { maxWidth: 1920, maxHeight: 1080 };

async function formatFilePickFromLocal(picked: PickedFile) {
  // A slash in the name would create folders when the document is saved.
  const file = { id: randomId(), ...picked, name: picked.name.replace(/[\\/]/g, '_') };
  if (isAndroid && !isBrowser && isImage(file.type) && formatToMb(file.size) > LARGE_IMAGE_MB) {
    const format = convertMimeTypeToLowerCase(file.type) === 'png' ? 'png' : 'jpeg';
    const scaled = await resizeImage({ uri: file.uri, ...LARGE_IMAGE_BOX, format, quality: 100 });
    Object.assign(file, { uri: scaled.uri, fileCopyUri: scaled.uri, size: scaled.size });
  }
  if (isAndroid && /jpg/i.test(file.type)) file.type = 'image/jpeg';
  return file;
}

/** Resolves to the chosen files in the picker's order, or to an empty list if the user cancels. */
export async function pickFilesFromLocal() {
  const picked = await pickFiles(['application/pdf', 'image/*', ...getArrayFilesOffice()]);
  return Promise.all(picked.map(formatFilePickFromLocal));
}
