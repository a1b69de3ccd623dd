import { delay } from '@/services/requestHelpers';
import type { AtPageRevision } from '@/xfdf/pageSteps';
import { openedDocument, type ViewerSession } from '../ViewerSession';

const RETRY_DELAY_MS = 200;

/**
 * Reads what names pages and takes it in a turn of its own, when the pages here are those that are meant; until then it
 * is read again. Ends without it when the document is left, or is to be loaded anew.
 */
export async function readAtPageRevision<Value extends AtPageRevision>(
  session: ViewerSession,
  read: () => Promise<Value | undefined>,
  take: (value: Value) => unknown,
) {
  const { _id: documentId } = openedDocument();
  const isOpen = () => !!session.viewer.current && !session.isOutdated && openedDocument()._id === documentId;
  while (isOpen()) {
    const value = await read();
    if (!value) return;
    const isTaken = await session.runExclusive(async () => {
      // A redaction may be on its way: what is stored still tells of what is gone here.
      const isSame = value.pageRevision === openedDocument().pageRevision && !session.isStoring.get();
      if (!isOpen() || !isSame) return false;
      await take(value);
      return true;
    });
    if (isTaken) return;
    await delay(RETRY_DELAY_MS);
  }
}
