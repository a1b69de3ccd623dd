/*
 * Saves bookmark changes optimistically: the store shows them first, then the service is asked,
 * and callbacks report the outcome. The action brings just the new entries; the earlier ones and
 * the page revision are read from the store.
 */
import { put } from 'redux-saga/effects';
import { handleError } from '@/services/handleError';
import { insist } from '@/services/requests/ask';
import { optimistically } from '@/services/requests/optimistically';
import { eachInSession } from '@/state/authentication/latestInSession';
import { getDocumentDetailState } from '@/state/document/documentSelectors';
import * as slice from '@/state/document/documentSlice';
import { readBookmarks } from '@/state/document/pageBookmarks';
import { typedSelect } from '@/state/typedEffects';
import * as api from './viewerApi';

function* updateBookmarksSaga({ payload }: ReturnType<typeof slice.updateBookmarks>) {
  const { documentId, bookmarks, callBackSuccess, callBackFailure } = payload;
  // Must be read before the change is shown. Afterwards the store would already contain the new
  // bookmarks, and a refusal would restore the very change that was refused.
  const detail = yield* typedSelect(getDocumentDetailState);
  const { pageRevision } = detail;
  try {
    yield* optimistically({
      item: `bookmarks on pages ${bookmarks.map(({ page }) => page)} of ${documentId}`,
      from: readBookmarks(detail.bookmarks, bookmarks),
      to: bookmarks,
      // Receives the new entries at first and the ones to restore after a refusal.
      *show(shown) {
        yield put(slice.setBookmarks({ documentId, bookmarks: shown }));
      },
      // The service takes the author from the session.
      ask: () =>
        insist(api.updateBookmarksApi, {
          documentId,
          pageRevision,
          bookmarks: bookmarks.map(({ page, message }) => ({ page, message })),
        }),
    });
    callBackSuccess?.();
  } catch (error) {
    // The caller is told before the error is handled, once the optimistic update has ended.
    callBackFailure?.();
    handleError({ error });
  }
}

export function* bookmarksSagas() {
  yield eachInSession(slice.updateBookmarks, updateBookmarksSaga);
}
