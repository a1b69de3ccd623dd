/*
 * Reads a document's bookmarks together with the page revision they belong to, and replaces those
 * in the store. Both travel in one object, so that `readAtPageRevision` can relate the bookmarks
 * to the pages before they are dispatched. Callers don't wait for the result, and a failure is
 * only reported.
 */
import { queryGetDocumentDetail } from '@/documents/documentsApi';
import { Crashlog } from '@/services/errors/crashlog';
import { dispatch } from '@/services/storeAccess';
import { replaceBookmarks } from '@/state/document/documentSlice';
import { listBookmarks } from '@/state/document/pageBookmarks';
import type { SharedPages } from '../session/SharedPages';
import { readAtPageRevision } from './readAtPageRevision';

async function fetchBookmarks(documentId: string) {
  const { data } = await queryGetDocumentDetail(documentId);
  return data && { bookmarks: listBookmarks(data.document.bookmarks), pageRevision: data.document.pageRevision };
}

/** Shows the server's bookmarks: first those that were received with an event, if their pages are still the same. */
export function showStoredBookmarks(pages: SharedPages, received?: Awaited<ReturnType<typeof fetchBookmarks>>) {
  const { documentId } = pages.viewer;
  let next = received;
  const read = async () => {
    const latest = next ?? (await fetchBookmarks(documentId));
    // Received bookmarks serve a single read. If they don't fit the pages, reading again has to
    // fetch.
    next = undefined;
    return latest;
  };
  readAtPageRevision(pages, read, ({ bookmarks }) => dispatch(replaceBookmarks({ documentId, bookmarks }))).catch(
    Crashlog.reportError,
  );
}
