/*
 * Decodes a picture in the browser, draws it on a canvas at the fitting scale and writes the
 * encoded result to the temporary folder.
 */
import { randomId } from '../basics/randomId';
import { fileStore } from './fileStore';
import { failToRead, fittingScale, type ResizeImage } from './imageResizer.types';
import { temporaryFolder } from './temporaryFolder';

export const resizeImage: ResizeImage = async ({ uri, format, quality, ...box }) => {
  const picture = await createImageBitmap(new Blob([await fileStore.readBytes(uri)])).catch(failToRead);
  const scale = fittingScale(picture, box);
  const canvas = document.createElement('canvas');
  // Rounding may give 0 for a very narrow side, and an empty canvas can't be encoded: 4 pixels at
  // a scale of 0.1 become 1, not 0.
  canvas.width = Math.max(1, Math.round(picture.width * scale));
  canvas.height = Math.max(1, Math.round(picture.height * scale));
  const context = canvas.getContext('2d');
  if (!context) throw new Error('The picture cannot be drawn.');
  if (format === 'jpeg') {
    // JPEG has no transparency: without this, transparent areas would turn black.
    context.fillStyle = 'white';
    // Has to happen before the picture is drawn, or it would cover it.
    context.fillRect(0, 0, canvas.width, canvas.height);
  }
  context.drawImage(picture, 0, 0, canvas.width, canvas.height);
  // Frees the decoded pixels at once; the canvas has its own.
  picture.close();

  const blob = await new Promise<Blob | null>((resolve) => {
    // Takes a quality from 0 to 1, which PNG ignores, and passes null if encoding fails.
    canvas.toBlob(resolve, `image/${format}`, quality / 100);
  });
  if (!blob) throw new Error('The picture cannot be written.');
  const target = `${temporaryFolder}${randomId()}.${format}`;
  await fileStore.write(target, blob);
  return { uri: target, size: blob.size };
};
