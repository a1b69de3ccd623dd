/*
 * Scales and re-encodes a picture with the native image library, and returns the new file with its
 * size.
 */
import { manipulateAsync, SaveFormat } from 'expo-image-manipulator';
import { Image } from 'react-native';
import { fileStore } from './fileStore';
import { failToRead, fittingScale, type ResizeImage } from './imageResizer.types';

export const resizeImage: ResizeImage = async ({ uri, format, quality, ...box }) => {
  const original = await Image.getSize(uri).catch(failToRead);
  const scale = fittingScale(original, box);
  // Only the width is given, and the library derives the height from the aspect ratio. A picture
  // that already fits is still re-encoded, so format and quality apply to it too.
  const saved = await manipulateAsync(
    uri,
    scale < 1 ? [{ resize: { width: Math.round(original.width * scale) } }] : [],
    { format: format === 'png' ? SaveFormat.PNG : SaveFormat.JPEG, compress: quality / 100 },
  ).catch(failToRead);
  return { uri: saved.uri, size: await fileStore.size(saved.uri) };
};
