import { delay } from '@/services/requestHelpers';
import type { AtPageRevision } from '@/xfdf/pageSteps';
import { openedDocument, type ViewerSession } from '../ViewerSession';
import { promptToReload } from './reopen';

/** Doubles with each attempt. */
const RETRY_DELAY_MS = 200;
const MAX_RETRY_DELAY_MS = 5000;
/** The room has long told by then how the pages have changed, if there is a live connection. */
const MAX_READS_OF_NEWER_PAGES = 6;

/**
 * Reads what names pages and takes it in a turn of its own, when the pages here are those that are meant; until then it
 * is read again. Ends without it when the document is left, or is to be reloaded.
 */
export async function readAtPageRevision<Value extends AtPageRevision>(
  session: ViewerSession,
  read: () => Promise<Value | undefined>,
  take: (value: Value) => unknown,
) {
  const { _id: documentId } = openedDocument();
  const isOpen = () => !!session.viewer.current && !session.pages.isOutdated && openedDocument()._id === documentId;
  let readsOfNewerPages = 0;
  for (let attempt = 0; isOpen(); attempt += 1) {
    const value = await read();
    if (!value) return;
    const isTaken = await session.runExclusive(async () => {
      const { pageRevision } = openedDocument();
      // A redaction may be on its way: what is stored still tells of what is gone here.
      if (!isOpen() || session.isStoring.get()) return false;
      if (value.pageRevision !== pageRevision) {
        if ((value.pageRevision ?? 0) > (pageRevision ?? 0)) readsOfNewerPages += 1;
        if (readsOfNewerPages === MAX_READS_OF_NEWER_PAGES) promptToReload(session);
        return false;
      }
      await take(value);
      return true;
    });
    if (isTaken) return;
    await delay(Math.min(RETRY_DELAY_MS * 2 ** attempt, MAX_RETRY_DELAY_MS));
  }
}
