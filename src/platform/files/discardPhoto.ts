import * as Application from 'expo-application';
import { discardFile } from './discardFile';

/** Folder in which Android's web view stores photos taken for a file input. */
const photos = `file:///sdcard/Android/data/${Application.applicationId}/files/`;

/** Deletes a photo that the page has read. Pages report all files that they were given, so other names are ignored. */
export async function discardPhoto(name: string) {
  if (/^image-\d+\.jpg$/.test(name)) await discardFile(photos + name);
}
