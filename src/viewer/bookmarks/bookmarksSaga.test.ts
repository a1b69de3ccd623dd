/*
 * Runs the bookmark saga with a store and a fake service. The tests check that a change is visible
 * in the store before the service answers, that a rejected change is undone, and that a request
 * without a response is repeated.
 */
import * as slice from '@/state/document/documentSlice';
import { FakeService, flushPromises, graphqlError, startFeature } from '../../../jest/featureStore';
import { bookmarksSagas } from './bookmarksSaga';

const service = new FakeService();

/**
 * Builds a change of the user 'me' on one page. `earlier` has an empty message whatever the store
 * holds, which the test with several changes makes use of.
 */
const change = (page: number, message: string, callBackFailure?: () => void) =>
  slice.updateBookmarks({
    documentId: 'a',
    bookmarks: [{ email: 'me', page, message }],
    earlier: [{ email: 'me', page, message: '' }],
    callBackFailure,
  });

it('restores the bookmarks if a change is rejected', async () => {
  const store = await startFeature(bookmarksSagas);
  const bookmarks = JSON.stringify([{ page: 1, bookmark: [{ email: 'you', message: 'Start' }] }]);
  const callBackFailure = jest.fn();
  service.respondWith({ updateBookmarks: graphqlError('bad_request') });
  store.dispatch(slice.setDocumentDetail({ _id: 'a', bookmarks }));
  store.dispatch(change(1, 'Mine', callBackFailure));
  // Checked before anything is awaited, so the change must be in the store while the request is
  // still open.
  expect(store.getState().document.documentDetail.bookmarks).toContain('Mine');
  await flushPromises();
  expect(store.getState().document.documentDetail.bookmarks).toBe(bookmarks);
  expect(callBackFailure).toHaveBeenCalledTimes(1);
  // The author's email is part of the action but must not be part of the request.
  expect(service.variablesOf('updateBookmarks')).toEqual([
    { input: { documentId: 'a', bookmarks: [{ page: 1, message: 'Mine' }] } },
  ]);
});

it('returns to the last bookmark that the server accepted', async () => {
  const store = await startFeature(bookmarksSagas);
  service.respondWith({
    // Accepts a request if it contains 'Kept' and rejects the others, so the answers don't depend
    // on the order of the requests.
    updateBookmarks: ({ input }) =>
      JSON.stringify(input).includes('Kept') ? { updateBookmarks: { statusCode: 200 } } : graphqlError('bad_request'),
  });
  store.dispatch(slice.setDocumentDetail({ _id: 'a', bookmarks: '' }));
  // The last change removes page 1 and is rejected. Its own `earlier` says '', yet 'Kept' has to
  // come back: what counts is the last accepted value, not what the action carried.
  for (const action of [change(1, 'Kept'), change(2, 'Refused'), change(1, '')]) store.dispatch(action);
  await flushPromises();
  expect(JSON.parse(store.getState().document.documentDetail.bookmarks ?? '')).toEqual([
    { page: 1, bookmark: [{ email: 'me', message: 'Kept' }] },
  ]);
});

it('keeps a bookmark if only the first request gets no response', async () => {
  const store = await startFeature(bookmarksSagas);
  // Each request takes the next answer: first a network failure, then success.
  const answers = [new TypeError('Failed to fetch'), { updateBookmarks: { statusCode: 200 } }];
  service.respondWith({ updateBookmarks: () => answers.shift() });
  store.dispatch(slice.setDocumentDetail({ _id: 'a', bookmarks: '' }));
  // The clock is replaced before the dispatch, so that the wait before the second request runs on
  // fake time; the store has been started on real time.
  jest.useFakeTimers();
  store.dispatch(change(1, 'Mine'));
  await jest.advanceTimersByTimeAsync(1000);
  jest.useRealTimers();
  expect(store.getState().document.documentDetail.bookmarks).toContain('Mine');
});
