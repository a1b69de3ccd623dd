/*
 * Adapts Expo's document picker to `PickFiles`: chosen files are copied to the cache, and both
 * addresses in the result point to that copy.
 */
import { getDocumentAsync } from 'expo-document-picker';
import type { PickFiles } from './documentPicker.types';

export const pickFiles: PickFiles = async (mimeTypes, { isMultiple } = { isMultiple: true }) => {
  const picked = await getDocumentAsync({ type: mimeTypes, multiple: isMultiple, copyToCacheDirectory: true });
  // `assets` is null after a cancel, which gives an empty array.
  return (picked.assets ?? []).map(({ uri, name, mimeType = '', size = 0 }) => ({
    uri,
    fileCopyUri: uri,
    name,
    type: mimeType,
    size,
  }));
};
