import { pickFiles } from '@/platform/documentPicker';
import type { PickedFile } from '@/platform/documentPicker.types';
import { resizeImage } from '@/platform/imageResizer';
import { isAndroid, isBrowser } from '@/platform/platformInfo';
import { randomId } from '@/platform/randomId';
import { formatToMb, getArrayFilesOffice, isImage } from '@/services/fileNames';
import { convertMimeTypeToLowerCase } from '@/state/document/fileNameExtension';

/** Android cameras write pictures far larger than any document needs. */
const LARGE_IMAGE_MB = 1.5;
const LARGE_IMAGE_BOX = { maxWidth: 1920, maxHeight: 1080 };

async function formatFilePickFromLocal(picked: PickedFile) {
  // A separator would make folders of the name wherever the document is saved later.
  const file = { id: randomId(), ...picked, name: picked.name.replace(/[\\/]/g, '_') };
  if (isAndroid && !isBrowser && isImage(file.type) && formatToMb(file.size) > LARGE_IMAGE_MB) {
    const format = convertMimeTypeToLowerCase(file.type) === 'png' ? 'png' : 'jpeg';
    const scaled = await resizeImage({ uri: file.uri, ...LARGE_IMAGE_BOX, format, quality: 100 });
    Object.assign(file, { uri: scaled.uri, fileCopyUri: scaled.uri, size: scaled.size });
  }
  if (isAndroid && /jpg/i.test(file.type)) file.type = 'image/jpeg';
  return file;
}

/** The chosen files in the picker's order, ready for the queue; none when the person changed their mind. */
export async function pickFilesFromLocal() {
  const picked = await pickFiles(['application/pdf', 'image/*', ...getArrayFilesOffice()]);
  return Promise.all(picked.map(formatFilePickFromLocal));
}
