import { fileStore } from '@/platform/fileStore';
import { randomId } from '@/platform/randomId';
import { temporaryFolder } from '@/platform/temporaryFolder';
import type { CloudSource } from './cloudImport';
import { DropboxService } from './dropboxService';

async function fetchFromGoogle(address: string) {
  const filePath = `${temporaryFolder}${randomId()}.jpeg`;
  return { ...(await fileStore.fetchFile(address, filePath)), filePath };
}

/** The provider's own small picture of a file, where it has one. */
export async function fetchThumbnail({ service, picture, name, remoteId }: CloudSource) {
  if (!picture) return undefined;
  const answer =
    service === 'google'
      ? await fetchFromGoogle(picture)
      : await DropboxService.getThumbnail({ path: picture, name, remoteId });
  return answer.status === 200 ? answer : undefined;
}
