import { readForPage } from './readForPage';

interface PrefetchedFile {
  address: string;
  bytes: Promise<ArrayBuffer>;
}

let prefetched: PrefetchedFile | undefined;

/** Begins to read the file that a page will ask for next. Whoever learns that none will ends it with the answer. */
export function prefetchFile(address: string) {
  const reading = new AbortController();
  const begun = { address, bytes: readForPage(address, reading.signal) };
  // Nobody has to ask for it. The page that does hears of the failure.
  begun.bytes.catch(() => {});
  prefetched = begun;
  return () => {
    reading.abort();
    if (prefetched === begun) prefetched = undefined;
  };
}

/** Only once: the bytes go to the page. */
export function takePrefetched(address: string): Promise<ArrayBuffer> {
  if (prefetched?.address !== address) return readForPage(address);
  const { bytes } = prefetched;
  prefetched = undefined;
  return bytes;
}
