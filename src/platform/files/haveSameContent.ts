/*
 * Tells whether a local file and the one behind a URL hold the same bytes. The latter is
 * downloaded to a temporary copy, and both are compared in chunks only if their sizes match.
 */
import { randomId } from '../basics/randomId';
import { fileStore } from './fileStore';
import { temporaryFolder } from './temporaryFolder';

const CHUNK_SIZE = 1_000_000;

export async function haveSameContent(uri: string, url: string) {
  const copy = `${temporaryFolder}${randomId()}`;
  try {
    await fileStore.download(url, copy);
    const size = await fileStore.size(uri);
    if ((await fileStore.size(copy)) !== size) return false;
    // Both files share these bounds because their sizes are equal: 2,500,000 bytes are read in two
    // full chunks and one of 500,000.
    for (let start = 0; start < size; start += CHUNK_SIZE) {
      const end = Math.min(start + CHUNK_SIZE, size);
      const [own, other] = await Promise.all([uri, copy].map((file) => fileStore.readPart(file, start, end)));
      if (own.some((byte, index) => byte !== other[index])) return false;
    }
    return true;
  } finally {
    // Also runs after a failed download. An error here mustn't replace the result or the earlier
    // error.
    await fileStore.remove(copy).catch(() => {});
  }
}
