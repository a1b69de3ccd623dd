import { isWebUrl } from '../basics/isWebUrl';
import { randomId } from '../basics/randomId';
import { ChunkedBytes, type PageContent } from './ChunkedBytes';
import { discardFile } from './discardFile';
import { fileStore } from './fileStore';
import { temporaryFolder } from './temporaryFolder';

/** Returns a local or remote file's content for a message to a web page. It is read in chunks while being sent. */
export async function readForPage(url: string, signal?: AbortSignal): Promise<PageContent> {
  const isRemote = isWebUrl(url);
  const path = isRemote ? `${temporaryFolder}${randomId()}` : url;
  if (isRemote) {
    signal?.addEventListener('abort', () => void discardFile(path));
    await fileStore.download(url, path, { signal });
  }
  const size = await fileStore.size(path);
  return new ChunkedBytes(size, async (start, length) => {
    // Encoded by native code: encoding a large file in JavaScript would take minutes.
    const piece = await fileStore.readBase64(path, { start, length });
    // Nobody else needs the copy of a remote file.
    if (isRemote && start + length >= size) await discardFile(path);
    return piece;
  });
}
