import type { PageContent } from './ChunkedBytes';
import { readForPage } from './readForPage';

interface PrefetchedFile {
  url: string;
  bytes: Promise<PageContent>;
}

let prefetched: PrefetchedFile | undefined;

/** Starts reading the file that a page will request next. Returns a function that cancels it. */
export function prefetchFile(url: string) {
  const reading = new AbortController();
  const begun = { url, bytes: readForPage(url, reading.signal) };
  // Avoids an unhandled rejection if the file is never requested. `takePrefetched` still returns the error.
  begun.bytes.catch(() => {});
  prefetched = begun;
  return () => {
    reading.abort();
    if (prefetched === begun) prefetched = undefined;
  };
}

/** Returns the prefetched file, or reads it now. Works only once, because the buffer is transferred to the page. */
export function takePrefetched(url: string): Promise<PageContent> {
  if (prefetched?.url !== url) return readForPage(url);
  const { bytes } = prefetched;
  prefetched = undefined;
  return bytes;
}
