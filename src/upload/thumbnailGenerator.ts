import { copyPackagedImage } from '@/platform/files/copyPackagedImage';
import { discardFile } from '@/platform/files/discardFile';
import { resizeImage } from '@/platform/files/imageResizer';
import { generateThumbnail } from '@/platform/webViews/pdfEngine';
import { convertMimeType, isImage, isOfficeFile, isPdfFile } from '@/services/texts/fileNames';
import { ImageAssets } from '@/ui/images/imageAssets';
import type { LocalFileRecord } from './uploadStackItem';

const THUMBNAIL = { maxWidth: 200, maxHeight: 200, quality: 100, format: 'jpeg' } as const;

/**
 * The app can't render office files, so a blank page replaces their first page. Resolves to undefined if the packaged
 * image isn't available as a file. The server then creates the thumbnail.
 */
async function drawPlaceholder() {
  const picture = await copyPackagedImage(ImageAssets.DOCUMENT_THUMBNAIL as number).catch(() => undefined);
  if (!picture) return undefined;
  try {
    return await resizeImage({ uri: picture, ...THUMBNAIL });
  } finally {
    await discardFile(picture);
  }
}

function draw(path: string, type: string, password: string): Promise<{ uri: string; size?: number } | undefined> {
  if (isPdfFile(type)) return generateThumbnail(path, password, type);
  if (isOfficeFile(type)) return drawPlaceholder();
  if (isImage(type)) return resizeImage({ uri: path, ...THUMBNAIL });
  throw new Error('File is not supported.');
}

/** Creates a thumbnail of an image or of a document's first page. */
export async function thumbnailGenerator(
  path: string,
  mimeType: string,
  password = '',
): Promise<LocalFileRecord | undefined> {
  const picture = await draw(path, convertMimeType(mimeType), password);
  return picture && { ...picture, name: 'thumbnail.jpg', type: 'image/jpeg' };
}
