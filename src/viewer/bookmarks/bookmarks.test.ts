/*
 * Sends bookmark events to the feature in a session with a fake service, and inspects the
 * updateBookmarks action that it dispatches. Both tests bypass the title prompt. One runs the
 * action's failure callback and expects the server's bookmarks in the viewer, the other checks the
 * names that are sent.
 */
import { updateBookmarks } from '@/state/document/documentSlice';
import { FakeService, flushPromises, user } from '../../../jest/featureStore';
import { openSession } from '../../../jest/viewerSession';
import { bookmarks } from './bookmarks';

const service = new FakeService();

it.each(['onUserBookmarkAddPage', 'onUserBookmarkRemovePage'] as const)(
  'shows the stored bookmarks if %s is rejected, since pages may have moved',
  async (onUserBookmarkEventType) => {
    const { session, store } = await openSession({ bookmarks: '' });
    // Differs from the session's empty bookmarks, so a match at the end shows that they were
    // fetched again.
    const stored = JSON.stringify([{ page: 1, bookmark: [{ email: 'me', message: 'Costs' }] }]);
    service.respondWith({ document: { document: { bookmarks: stored } } });
    const dispatched = jest.spyOn(store, 'dispatch');
    bookmarks(session).eventHandlers?.onUserBookmarkEvent?.({
      onUserBookmarkEventType,
      pageNumbers: [1],
      totalPages: 3,
      byPassTitleInputPopUp: true,
    });
    const change = dispatched.mock.calls.map(([action]) => action).find(updateBookmarks.match);
    // The rejection is simulated by calling the failure callback directly.
    change?.payload.callBackFailure?.();
    await flushPromises();
    expect(session.viewer.document.bookmarks).toBe(stored);
  },
);

it('keeps the name that a bookmark was given on another device if the user enters none', async () => {
  // Only page 1 has a name under the user's email. Adding pages 1 and 2 must thus send 'Costs' and
  // the default 'Untitled'.
  const stored = [{ page: 1, bookmark: [{ email: user.email, message: 'Costs' }] }];
  const { session, store } = await openSession({ bookmarks: JSON.stringify(stored) });
  const dispatched = jest.spyOn(store, 'dispatch');
  bookmarks(session).eventHandlers?.onUserBookmarkEvent?.({
    onUserBookmarkEventType: 'onUserBookmarkAddPage',
    pageNumbers: [1, 2],
    totalPages: 3,
    byPassTitleInputPopUp: true,
  });
  const change = dispatched.mock.calls.map(([action]) => action).find(updateBookmarks.match);
  expect(change?.payload.bookmarks.map(({ message }) => message)).toEqual(['Costs', 'Untitled']);
});
