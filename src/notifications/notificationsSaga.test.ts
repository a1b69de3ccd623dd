/*
 * Runs the notification sagas in a store against a fake service and checks the lists, counters and
 * callbacks that result. Several tests are about timing: an answer is held back with later, the
 * store changes meanwhile, and the answer is then released. Notifications have one-letter ids, so
 * the content and order of a list can be compared as a short string such as 'nab'.
 */
import { documentSharingSagas } from '@/sharing/documentSharingSaga';
import {
  authenticationSuccess,
  updateNotificationStatus,
  updateNotificationStatusByTab,
} from '@/state/authentication/authenticationSlice';
import { acceptRequestPermission } from '@/state/document/documentSlice';
import * as slice from '@/state/notification/notificationSlice';
import { FakeService, flushPromises, graphqlError, startFeature, user, waitFor } from '../../jest/featureStore';
import { notificationSagas } from './notificationsSaga';

const service = new FakeService();

/**
 * A record has no is_read field, so a freshly loaded notification counts as unread in these tests.
 */
const record = (_id: string) => ({ _id, notificationType: 'DocumentNotification', actionType: 2 });
/**
 * The ids are split into letters and the last one becomes the cursor: page('ab') holds the
 * notifications a and b and continues from 'b'.
 */
const page = (ids: string, hasNextPage = false) => ({
  notifications: { notifications: [...ids].map(record), cursor: ids.at(-1), hasNextPage },
});
/**
 * Only the general tab gets a number. The flag follows from it, so counters(0) has no new
 * notifications in any tab.
 */
const counters = (general: number) => {
  const tab = (unreadCount: number) => ({ hasNewNoti: unreadCount > 0, unreadCount });
  return { general: tab(general), invites: tab(0), requests: tab(0) };
};

/**
 * Puts the given unread count into the store before the test begins. The helpers read the store
 * anew on each call, so they show the state at that moment.
 */
async function start(general = 0) {
  const store = await startFeature(notificationSagas);
  store.dispatch(updateNotificationStatus(counters(general)));
  const ids = (list: 'general' | 'invites' | 'requests' = 'general') =>
    store
      .getState()
      .notification[`${list}Notifications`].map(({ _id }) => _id)
      .join('');
  const unread = () => store.getState().authentication.currentUser.notificationStatus?.general?.unreadCount;
  return { store, ids, unread };
}

/** A response that arrives when `release` is called. */
function later<Answer>(answer: Answer) {
  // A Promise runs its executor synchronously, so the real resolver has already replaced this
  // empty function when later returns.
  let release = () => {};
  const held = new Promise<Answer>((resolve) => {
    release = () => resolve(answer);
  });
  return { held, release: () => release() };
}

const firstPage = (tab: 'GENERAL' | 'INVITES' = 'GENERAL', hideLoading?: boolean) =>
  slice.getNotification({ cursor: '', fetchBehavior: 'refetch', tab, hideLoading });
/**
 * Adds notifications at the top of the general list without a request, as if they had just been
 * pushed to the app.
 */
const live = (...ids: string[]) =>
  slice.updateNotification({ notifications: ids.map(record), fetchBehavior: 'addToTop', tab: 'GENERAL' });

it('loads two tabs at the same time', async () => {
  const { store, ids } = await start();
  const general = later(page('ab'));
  service.respondWith({
    getNotifications: ({ input }) => ((input as { tab: string }).tab === 'GENERAL' ? general.held : page('x')),
  });
  store.dispatch(firstPage());
  store.dispatch(firstPage('INVITES'));
  await flushPromises();
  // The invites page has been answered by now, but the general one is still held. The end of one
  // load must not clear the flag for the other.
  expect(store.getState().notification.loading).toBe(true);
  general.release();
  await flushPromises();
  expect([ids(), ids('invites'), store.getState().notification.loading]).toEqual(['ab', 'x', false]);
});

it('keeps one copy of a notification that arrives live while its page loads', async () => {
  const { store, ids } = await start();
  // The first answer was made before n existed, the second one contains it. Storing the first
  // would lose n, and merging carelessly would list it twice.
  const pages = [later(page('ab')), later(page('nab'))];
  const [older, newer] = pages;
  service.respondWith({ getNotifications: () => pages.shift()?.held });
  store.dispatch(firstPage());
  // The list changes while the first request is running, so the saga discards that answer and asks
  // again, which takes the second page from the array.
  store.dispatch(live('n'));
  older.release();
  newer.release();
  await flushPromises();
  expect(ids()).toBe('nab');
});

it('continues page by page after a failure, a removal and a silent reload', async () => {
  const { store, ids } = await start();
  // Reads the cursor at the time of the call, so each step continues from wherever the store
  // currently ends.
  const next = () => {
    const { generalCursor: cursor } = store.getState().notification;
    store.dispatch(slice.getNotification({ cursor, fetchBehavior: 'fetchMore', tab: 'GENERAL' }));
  };
  service.respondWith({ getNotifications: page('abc', true) });
  store.dispatch(firstPage());
  await flushPromises();
  service.respondWith({ getNotifications: graphqlError('internal_error') });
  // This request fails and must leave the cursor at 'c'. The next call then repeats the same
  // cursor and has to be let through, since the earlier request is over.
  next();
  await flushPromises();
  // Removing b from the middle must not disturb the cursor, so the following page still adds d and
  // e after c.
  store.dispatch(slice.removeNotificationById({ tab: 'GENERAL', notificationId: 'b' }));
  service.respondWith({ getNotifications: page('de') });
  next();
  await flushPromises();
  expect(ids()).toBe('acde');
  // The refreshed page ends with c. In the shown list a, c, d, e, the entries after c are d and e,
  // so they are kept behind the new page.
  service.respondWith({ getNotifications: page('nac', true) });
  store.dispatch(firstPage('GENERAL', true));
  await flushPromises();
  expect(ids()).toBe('nacde');
  // The answer said 'c' and that more pages follow, but the list still ends with e. Its cursor and
  // its end marker therefore have to survive the silent reload.
  expect(store.getState().notification).toMatchObject({ generalCursor: 'e', generalHasNextPage: false });
});

it('marks both notifications as read if the user taps them quickly', async () => {
  const { store, unread } = await start(2);
  store.dispatch(live('a', 'b'));
  service.respondWith({ readNotifications: { readNotifications: { statusCode: 200, message: '' } } });
  // Both sagas start with the same counters. The first to finish lowers them, so the second finds
  // them changed and reloads them instead, which gives this answer.
  service.respondWith({ seenNewNotificationsTab: { seenNewNotificationsTab: { notificationStatus: counters(0) } } });
  for (const id of ['a', 'b']) {
    store.dispatch(slice.markAsReadNotification({ notificationIds: [id], tabValue: 'GENERAL' }));
  }
  await waitFor(() => unread() === 0);
  expect(store.getState().notification.generalNotifications.map(({ is_read }) => is_read)).toEqual([true, true]);
});

it('ignores an outdated unread count', async () => {
  const { store, unread } = await start(1);
  const old = later({ seenNewNotificationsTab: { notificationStatus: counters(1) } });
  // The first answer still says 1. Because the count is raised while that request is running, it
  // is dropped, and the repeated request brings 4.
  const answers = [old.held, { seenNewNotificationsTab: { notificationStatus: counters(4) } }];
  service.respondWith({ seenNewNotificationsTab: () => answers.shift() });
  store.dispatch(slice.readNotificationList({ tab: 'GENERAL' }));
  store.dispatch(updateNotificationStatusByTab({ tab: 'GENERAL', notificationState: 'Increase', count: 2 }));
  old.release();
  await waitFor(() => unread() === 4);
});

it('reloads the unread counts once the session is verified', async () => {
  const { store, unread } = await start(1);
  service.respondWith({ getMe: { getMe: { user: { notificationStatus: counters(4) } } } });
  // Dispatched before the session is verified, so the saga has to wait. The verification then
  // stores a count of 3, which the reload replaces with 4.
  store.dispatch(slice.renewCounters());
  const verified = { ...user, notificationStatus: counters(3) };
  store.dispatch(authenticationSuccess({ currentUser: verified, fetchTokenSuccess: true }));
  await waitFor(() => unread() === 4);
  // A request sent before the verification would have been repeated because the counters changed.
  // A single call shows that the saga waited.
  expect(service.variablesOf('getMe')).toHaveLength(1);
});

it('restores unread notifications if "mark all as read" is rejected', async () => {
  const { store, unread } = await start(1);
  store.dispatch(live('a'));
  service.respondWith({
    readAllNotifications: { readAllNotifications: { statusCode: 400, message: '' } },
    getNotifications: page('a'),
    seenNewNotificationsTab: { seenNewNotificationsTab: { notificationStatus: counters(1) } },
  });
  store.dispatch(slice.markReadAllNotification());
  // Checked without waiting for the server: the list and the counter change at once, and the
  // rejection has to undo both.
  expect([store.getState().notification.generalNotifications[0].is_read, unread()]).toEqual([true, 0]);
  await waitFor(() => unread() === 1);
  // The refetched record carries no is_read, so undefined shows that the entry came from the
  // server again.
  expect(store.getState().notification.generalNotifications[0].is_read).toBeUndefined();
});

it('keeps an invitation in the list until accepting it has succeeded', async () => {
  const { store, ids, unread } = await start();
  // Reloading the counters after a failure waits for a verified session, so without this line the
  // count would never become 4.
  store.dispatch(authenticationSuccess({ fetchTokenSuccess: true }));
  store.dispatch(slice.updateNotification({ notifications: [record('i')], fetchBehavior: 'refetch', tab: 'INVITES' }));
  service.respondWith({
    acceptOrganizationInvitation: graphqlError('not_found'),
    getMe: { getMe: { user: { notificationStatus: counters(4) } } },
  });
  const done = jest.fn();
  const accept = slice.acceptInviteOrg({ orgId: 'o', notificationId: 'i', callbackSuccess: done });
  store.dispatch(accept);
  await flushPromises();
  // A failed request must neither remove the invitation nor call the callback, so that the user
  // can try again.
  expect([ids('invites'), done.mock.calls.length]).toEqual(['i', 0]);
  await waitFor(() => unread() === 4);
  service.respondWith({
    acceptOrganizationInvitation: { acceptInvitationOrganization: { organization: { _id: 'o' } } },
  });
  store.dispatch(accept);
  await flushPromises();
  expect([ids('invites'), done.mock.calls.length]).toEqual(['', 1]);
});

it('restores an access request if accepting it is rejected', async () => {
  // The action for accepting a request is handled by the sharing sagas, while the refetch that
  // brings the entry back needs the notification sagas.
  const store = await startFeature(notificationSagas, documentSharingSagas);
  store.dispatch(slice.updateNotification({ notifications: [record('r')], fetchBehavior: 'refetch', tab: 'REQUESTS' }));
  service.respondWith({ acceptRequestAccessDocument: graphqlError('no_permission', 403), getNotifications: page('r') });
  const waiting = () => store.getState().notification.requestsNotifications.length;
  store.dispatch(acceptRequestPermission({ documentId: 'd', requesterIds: ['p'], notificationId: 'r' }));
  // The request disappears before the server has answered. It returns only because the list is
  // fetched again after the rejection.
  expect(waiting()).toBe(0);
  await flushPromises();
  expect(waiting()).toBe(1);
});

it.each([
  ['finds', { getNotificationById: record('a') }, ['there']],
  ['lacks', graphqlError('not_found', 404), [404]],
])('reports whether the server %s a notification', async (_what, answer, expected) => {
  const { store } = await start();
  service.respondWith({ getNotificationById: answer });
  // Both callbacks write to the same array, so the comparison also fails if both are called or one
  // is called twice.
  const told: unknown[] = [];
  const callbackFailure = (statusCode: number) => told.push(statusCode);
  const callbackSuccess = () => told.push('there');
  store.dispatch(slice.getNotificationById({ notificationId: 'a', callbackSuccess, callbackFailure }));
  await flushPromises();
  expect(told).toEqual(expected);
});
