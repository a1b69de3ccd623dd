import { randomId } from '../basics/randomId';
import { ChunkedBytes } from './ChunkedBytes';
import { discardFile } from './discardFile';
import { fileStore } from './fileStore';
import { temporaryFolder } from './temporaryFolder';

/** Returns a local or remote file's content for a message to a web page. */
export async function readForPage(url: string, signal?: AbortSignal): Promise<ArrayBuffer> {
  if (!/^https?:/i.test(url)) return fileStore.readForPage(url);
  const copy = `${temporaryFolder}${randomId()}`;
  signal?.addEventListener('abort', () => void discardFile(copy));
  await fileStore.download(url, copy, { signal });
  const file = (await fileStore.readForPage(copy)) as unknown as ChunkedBytes;
  // The copy is read in chunks while it is sent, and deleted after the last one.
  const pieces = new ChunkedBytes(file.size, async (start, length) => {
    const piece = await file.read(start, length);
    if (start + length >= file.size) await discardFile(copy);
    return piece;
  });
  return pieces as unknown as ArrayBuffer;
}
