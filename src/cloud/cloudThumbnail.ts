/*
 * Fetches the small preview of a file chosen in a cloud drive, by URL for Google and through the
 * API for Dropbox.
 */
import { randomId } from '@/platform/basics/randomId';
import { fileStore } from '@/platform/files/fileStore';
import { temporaryFolder } from '@/platform/files/temporaryFolder';
import type { CloudSource } from './cloudSource';
import { DropboxService } from './dropboxService';

/**
 * The random name keeps thumbnails that are fetched at the same time from overwriting each other.
 */
const fetchFromGoogle = (url: string) => fileStore.fetchFile(url, () => `${temporaryFolder}${randomId()}.jpeg`);

/** Downloads the provider's thumbnail. Resolves to undefined if there is none. */
export async function fetchThumbnail({ service, thumbnailSource, name, remoteId }: CloudSource) {
  if (!thumbnailSource) return undefined;
  const answer =
    service === 'google'
      ? await fetchFromGoogle(thumbnailSource)
      : await DropboxService.getThumbnail({ path: thumbnailSource, name, remoteId });
  // Other statuses count as no thumbnail, but a rejected request reaches the caller.
  return answer.status === 200 ? answer : undefined;
}
