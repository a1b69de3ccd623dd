import * as Application from 'expo-application';
import { discardFile } from './discardFile';

/** Where Android's web views have photos taken for their pages. */
const photos = `file:///sdcard/Android/data/${Application.applicationId}/files/`;

/** For a photo that the page has read. Pages name every file that they were given: the others stay where they are. */
export async function discardPhoto(name: string) {
  if (/^image-\d+\.jpg$/.test(name)) await discardFile(photos + name);
}
