import { decompressBase64 } from '../../decompress';

let packed: string | undefined;
let unpacked: Promise<void> | undefined;

export function setPdfLibrary(script: string) {
  packed = script;
}

async function unpack() {
  // Our own code, packed with the page: a worker in a sandbox can't load it otherwise.
  if (packed) new Function(new TextDecoder().decode(await decompressBase64(packed)))();
}

/**
 * The package that reads files as objects is as large as all else in the worker, and stays packed until then. `load` requires
 * what builds on it.
 */
export async function withPdfLibrary<T>(load: () => T): Promise<T> {
  unpacked ??= unpack().catch((error) => {
    // There may be more memory next time.
    unpacked = undefined;
    throw error;
  });
  await unpacked;
  return load();
}
