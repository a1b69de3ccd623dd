/*
 * Checks with a fake service that a refused bookmark shows up in the store at first, then
 * disappears again, with one call of the failure callback.
 */
import * as slice from '@/state/document/documentSlice';
import { FakeService, refusal, settle, startFeature } from '../../jest/featureStore';
import { bookmarksSagas } from './bookmarksSaga';

const service = new FakeService();

it('takes refused bookmarks back', async () => {
  const store = await startFeature(bookmarksSagas);
  const bookmarks = JSON.stringify([{ page: 1, bookmark: [{ email: 'you', message: 'Start' }] }]);
  const callBackFailure = jest.fn();
  const change = { email: 'me', page: 1, message: 'Mine' };
  service.answer({ updateBookmarks: refusal('bad_request') });
  store.dispatch(slice.setDocumentDetail({ _id: 'a', bookmarks }));
  // The action says nothing about the earlier bookmarks; the saga has to find them in the store.
  store.dispatch(slice.updateBookmarks({ documentId: 'a', bookmarks: [change], callBackFailure }));
  expect(store.getState().document.documentDetail.bookmarks).toContain('Mine');
  await settle();
  // Compares the whole string, so the other user's bookmark on the same page must survive
  // unchanged.
  expect(store.getState().document.documentDetail.bookmarks).toBe(bookmarks);
  expect(callBackFailure).toHaveBeenCalledTimes(1);
  expect(service.asked('updateBookmarks')).toEqual([
    { input: { documentId: 'a', bookmarks: [{ page: 1, message: 'Mine' }] } },
  ]);
});
