import { randomId } from '@/platform/basics/randomId';
import { discardFile } from '@/platform/files/discardFile';
import { pickFiles } from '@/platform/files/documentPicker';
import type { PickedFile } from '@/platform/files/documentPicker.types';
import { resizeImage } from '@/platform/files/imageResizer';
import { isAndroid, isBrowser } from '@/platform/platformInfo';
import { canBeUpload, formatToMb, getArrayFilesOffice, isImage } from '@/services/texts/fileNames';
import { convertMimeTypeToLowerCase, getFilenameWithExtension } from '@/state/document/fileNameExtension';

/** Larger photos are scaled down. Android cameras produce far more pixels than a document needs. */
const LARGE_IMAGE_MB = 1.5;
/** A page of small print stays readable in this size. */
const LARGE_IMAGE_BOX = { maxWidth: 1920, maxHeight: 1080, maxUprightWidth: 1080 };

async function formatFilePickFromLocal(picked: PickedFile) {
  // A slash in the name would create folders when the document is saved.
  const name = picked.name.replace(/[\\/]/g, '_');
  const file = {
    id: randomId(),
    ...picked,
    // Names are shown without their extension. Without one, "Offer No. 5" would lose its end.
    name: canBeUpload(picked.type) ? getFilenameWithExtension(name, picked.type) : name,
  };
  if (isAndroid && !isBrowser && isImage(file.type) && formatToMb(file.size) > LARGE_IMAGE_MB) {
    const format = convertMimeTypeToLowerCase(file.type) === 'png' ? 'png' : 'jpeg';
    const scaled = await resizeImage({ uri: file.uri, ...LARGE_IMAGE_BOX, format, quality: 100 });
    // An image that is large but already small enough in pixels can grow, because it is stored with less compression.
    if (scaled.size < file.size) Object.assign(file, { uri: scaled.uri, fileCopyUri: scaled.uri, size: scaled.size });
    else await discardFile(scaled.uri);
  }
  if (isAndroid && /jpg/i.test(file.type)) file.type = 'image/jpeg';
  return file;
}

/** Resolves to the chosen files in the picker's order, or to an empty list if the user cancels. */
export async function pickFilesFromLocal() {
  const picked = await pickFiles(['application/pdf', 'image/*', ...getArrayFilesOffice()]);
  return Promise.all(picked.map(formatFilePickFromLocal));
}
