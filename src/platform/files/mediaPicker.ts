/*
 * Opens the system's media library and reduces the chosen asset to the fields that callers share
 * across platforms.
 */
import { launchImageLibraryAsync } from 'expo-image-picker';
import type { PickMedia } from './mediaPicker.types';

export const pickMedia: PickMedia = async ({ withVideos }) => {
  const { assets } = await launchImageLibraryAsync({ mediaTypes: withVideos ? ['images', 'videos'] : ['images'] });
  // Cancelling leaves assets null, so the result is undefined.
  const picked = assets?.[0];
  return (
    picked && {
      uri: picked.uri,
      name: picked.fileName ?? undefined,
      size: picked.fileSize,
      mimeType: picked.mimeType,
    }
  );
};
