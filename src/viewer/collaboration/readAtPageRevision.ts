import { delay } from '@/services/requestHelpers';
import type { AtPageRevision } from '@/xfdf/pageSteps';
import type { SharedPages } from '../session/SharedPages';
import { promptToReload } from './reopen';

/** First delay; doubles with each attempt. */
const RETRY_DELAY_MS = 200;
const MAX_RETRY_DELAY_MS = 5000;
/** After this many reads with newer pages, we have missed a page change. Prompt the user to reload. */
const MAX_READS_OF_NEWER_PAGES = 6;

/**
 * Reads data that refers to page numbers, and repeats it until its page revision matches the open document. Then calls
 * `take` inside `runExclusive`. Gives up if the document is closed or needs a reload.
 */
export async function readAtPageRevision<Value extends AtPageRevision>(
  pages: SharedPages,
  read: () => Promise<Value | undefined>,
  take: (value: Value) => unknown,
) {
  const { viewer } = pages;
  const isOpen = () => !!viewer.current && !pages.isOutdated;
  let readsOfNewerPages = 0;
  for (let attempt = 0; isOpen(); attempt += 1) {
    const changesSince = pages.changesFromNow();
    const value = await read();
    if (!value) return;
    const isTaken = await pages.runExclusive(async () => {
      const { pageRevision } = viewer.document;
      // During a redaction, the stored data may still contain what has been redacted here.
      if (!isOpen() || pages.isStoring.get()) return false;
      // Without revisions, data that was read before a page change looks the same as later data.
      if (pageRevision === undefined && changesSince().length > 0) return false;
      if (value.pageRevision !== pageRevision) {
        if ((value.pageRevision ?? 0) > (pageRevision ?? 0)) readsOfNewerPages += 1;
        if (readsOfNewerPages === MAX_READS_OF_NEWER_PAGES) promptToReload(pages);
        return false;
      }
      await take(value);
      return true;
    });
    if (isTaken) return;
    await delay(Math.min(RETRY_DELAY_MS * 2 ** attempt, MAX_RETRY_DELAY_MS));
  }
}
