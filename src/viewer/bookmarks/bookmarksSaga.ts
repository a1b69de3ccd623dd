/*
 * Saves bookmark changes: the store shows them at once, the server gets them with retries, and the
 * caller hears the outcome through callbacks. The state to return to comes with the action as
 * `earlier`.
 */
import { put } from 'redux-saga/effects';
import { handleError } from '@/services/errors/handleError';
import { optimisticUpdate } from '@/services/requests/optimisticUpdate';
import { runMutationWithRetry } from '@/services/requests/runMutation';
import { takeEveryInSession } from '@/state/authentication/sessionEffects';
import * as slice from '@/state/document/documentSlice';
import * as api from '../session/viewerApi';

function* updateBookmarksSaga({ payload }: ReturnType<typeof slice.updateBookmarks>) {
  const { documentId, bookmarks, earlier, pageRevision, callBackSuccess, callBackFailure } = payload;
  try {
    yield* optimisticUpdate({
      item: `bookmarks on pages ${bookmarks.map(({ page }) => page)} of ${documentId}`,
      from: earlier,
      to: bookmarks,
      // Writes whichever list it is given, so the same step serves for showing the change and for
      // taking it back.
      *show(shown) {
        yield put(slice.setBookmarks({ documentId, bookmarks: shown }));
      },
      // The server takes the author from the session.
      mutate: () =>
        runMutationWithRetry(api.updateBookmarksApi, {
          documentId,
          pageRevision,
          bookmarks: bookmarks.map(({ page, message }) => ({ page, message })),
        }),
    });
    callBackSuccess?.();
  } catch (error) {
    // Runs after optimisticUpdate has ended with the error, so the callback can work from the
    // restored bookmarks.
    callBackFailure?.();
    handleError({ error });
  }
}

export function* bookmarksSagas() {
  yield takeEveryInSession(slice.updateBookmarks, updateBookmarksSaga);
}
