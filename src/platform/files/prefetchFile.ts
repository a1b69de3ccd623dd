import { readForPage } from './readForPage';

interface PrefetchedFile {
  address: string;
  bytes: Promise<ArrayBuffer>;
}

let prefetched: PrefetchedFile | undefined;

/** Starts reading the file that a page will request next. Returns a function that cancels it. */
export function prefetchFile(address: string) {
  const reading = new AbortController();
  const begun = { address, bytes: readForPage(address, reading.signal) };
  // Avoids an unhandled rejection if the file is never requested. `takePrefetched` still returns the error.
  begun.bytes.catch(() => {});
  prefetched = begun;
  return () => {
    reading.abort();
    if (prefetched === begun) prefetched = undefined;
  };
}

/** Returns the prefetched file, or reads it now. Works only once, because the buffer is transferred to the page. */
export function takePrefetched(address: string): Promise<ArrayBuffer> {
  if (prefetched?.address !== address) return readForPage(address);
  const { bytes } = prefetched;
  prefetched = undefined;
  return bytes;
}
