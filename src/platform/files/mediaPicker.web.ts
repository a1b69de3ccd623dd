/*
 * Picks an image or video through the document picker, limited by MIME patterns.
 */
import { pickFiles } from './documentPicker';
import type { PickMedia } from './mediaPicker.types';

export const pickMedia: PickMedia = async ({ withVideos }) => {
  // An empty list leaves this undefined, which is then returned as it is.
  const [picked] = await pickFiles(withVideos ? ['image/*', 'video/*'] : ['image/*'], { isMultiple: false });
  return picked && { uri: picked.uri, name: picked.name, size: picked.size, mimeType: picked.type };
};
