import { decompressBase64 } from '../../decompress';

let packed: string | undefined;
let unpacked: Promise<void> | undefined;

export function setPdfLibrary(script: string) {
  packed = script;
}

async function unpack() {
  // This is our own code, embedded in the viewer. A sandboxed worker can't load it in any other way.
  if (packed) new Function(new TextDecoder().decode(await decompressBase64(packed)))();
}

/**
 * pdf-lib is as large as the rest of the worker, so it is only decompressed when it is needed. `load` requires the
 * modules that use it.
 */
export async function withPdfLibrary<T>(load: () => T): Promise<T> {
  unpacked ??= unpack().catch((error) => {
    // Try again next time, since there may be more memory then.
    unpacked = undefined;
    throw error;
  });
  await unpacked;
  return load();
}
