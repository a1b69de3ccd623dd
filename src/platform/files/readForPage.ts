import { randomId } from '../basics/randomId';
import { ChunkedBytes } from './ChunkedBytes';
import { discardFile } from './discardFile';
import { fileStore } from './fileStore';
import { temporaryFolder } from './temporaryFolder';

/** Returns a local or remote file's content for a message to a web page. */
export async function readForPage(address: string, signal?: AbortSignal): Promise<ArrayBuffer> {
  if (!/^https?:/i.test(address)) return fileStore.readForPage(address);
  const copy = `${temporaryFolder}${randomId()}`;
  signal?.addEventListener('abort', () => void discardFile(copy));
  await fileStore.download(address, copy, { signal });
  const file = (await fileStore.readForPage(copy)) as unknown as ChunkedBytes;
  // The copy is read in chunks while it is sent, and deleted after the last one.
  const pieces = new ChunkedBytes(file.size, async (start, length) => {
    const piece = await file.read(start, length);
    if (start + length >= file.size) await discardFile(copy);
    return piece;
  });
  return pieces as unknown as ArrayBuffer;
}
