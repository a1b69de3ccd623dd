import { fileStore } from '@/platform/files/fileStore';
import { resizeImage } from '@/platform/files/imageResizer';
import { findImageType } from '@/platform/files/imageType';
import { getNameWithoutTypeFile } from '@/services/texts/fileNames';
import { convertMimeTypeToLowerCase, imageExtensions } from '@/state/document/fileNameExtension';
import type { UploadStackItem } from './uploadStackItem';

const extensions: Partial<Record<string, string>> = { 'image/png': 'png', 'image/jpeg': 'jpg' };

/**
 * Returns the image with the type of its content. Messengers save PNG and WebP images as ".jpg", and the server rejects
 * a file that doesn't match its type. Images of other formats are converted, because documents can only be PNG or JPEG.
 */
export async function matchImageType(file: UploadStackItem): Promise<UploadStackItem> {
  const declared = convertMimeTypeToLowerCase(file.type);
  if (!imageExtensions.includes(declared)) return file;
  const format = declared === 'png' ? 'png' : 'jpeg';
  const type = findImageType(await fileStore.readPart(file.uri, 0, 16)) ?? '';
  if (type === `image/${format}`) return file;
  const extension = extensions[type];
  if (extension) return { ...file, type, name: `${getNameWithoutTypeFile(file.name)}.${extension}` };
  const size = { maxWidth: Number.POSITIVE_INFINITY, maxHeight: Number.POSITIVE_INFINITY };
  return { ...file, ...(await resizeImage({ uri: file.uri, format, quality: 90, ...size })) };
}
