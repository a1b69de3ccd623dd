import { put } from 'redux-saga/effects';
import { handleError } from '@/services/handleError';
import { isDone, tellRefusal } from '@/services/requests/refusal';
import { latestInSession } from '@/state/authentication/latestInSession';
import * as slice from '@/state/document/documentSlice';
import { typedCall } from '@/state/typedEffects';
import * as api from './viewerApi';

function* updateBookmarksSaga({ payload }: ReturnType<typeof slice.updateBookmarks>) {
  const { documentId, bookmarks, callBackSuccess, callBackFailure } = payload;
  try {
    // The service takes the author from the session.
    const changes = bookmarks.map(({ page, message }) => ({ page, message }));
    const { data } = yield* typedCall(api.updateBookmarksApi, { documentId, bookmarks: changes });
    if (isDone(data?.updateBookmarks)) {
      callBackSuccess?.();
      return;
    }
    yield put(slice.restoreBookmarks({ documentId }));
    callBackFailure?.();
    tellRefusal(data?.updateBookmarks?.message);
  } catch (error) {
    yield put(slice.restoreBookmarks({ documentId }));
    callBackFailure?.();
    handleError({ error });
  }
}

export function* bookmarksSagas() {
  yield latestInSession(slice.updateBookmarks, updateBookmarksSaga);
}
