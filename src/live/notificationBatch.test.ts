/*
 * Queues and withdraws notifications against a feature store, then checks in which tab they are
 * filed and what the counters show. The batch runs on a real timer, so a test has to wait for it
 * before it looks at the lists.
 */
import { NOTIFICATION_DEBOUNCE_MS } from '@/notifications/notificationsSaga';
import { signOut, updateNotificationStatus } from '@/state/authentication/authenticationSlice';
import { startFeature } from '../../jest/featureStore';
import { queueNotification, removeNotification } from './notificationBatch';

/**
 * Zero in each tab, so the counters show exactly what a test has added.
 */
const none = { hasNewNoti: false, unreadCount: 0 };

async function start() {
  const store = await startFeature();
  store.dispatch(updateNotificationStatus({ general: none, invites: none, requests: none }));
  // The user is always me, so a targetId of me makes the user the target.
  const come = (_id: string, actionType: number, targetId = '') =>
    queueNotification({ _id, notificationType: 'DocumentNotification', actionType, target: { targetId } }, 'me');
  const filed = () => {
    const { generalNotifications, invitesNotifications, requestsNotifications } = store.getState().notification;
    return [generalNotifications, invitesNotifications, requestsNotifications].map((list) =>
      list.map(({ _id }) => _id),
    );
  };
  const counted = () =>
    Object.values(store.getState().authentication.currentUser.notificationStatus ?? {}).map(
      ({ unreadCount }) => unreadCount,
    );
  // Each new notification restarts the timer, so the wait counts from the last one. The extra 20
  // ms let the flush finish.
  const wait = () => new Promise((resolve) => setTimeout(resolve, NOTIFICATION_DEBOUNCE_MS + 20));
  return { store, come, filed, counted, wait };
}

it('sorts many notifications into their tabs, and counts each only once', async () => {
  const { come, filed, counted, wait } = await start();
  come('share', 2);
  come('share', 2);
  come('request', 4);
  come('invitation', 201, 'me');
  // The same type as the invitation above, but for someone else, so it belongs in the general tab.
  come('of another', 201, 'else');
  come('taken back', 2);
  // It leaves the queue before the flush, so it's neither filed nor counted.
  removeNotification('taken back');
  await wait();
  expect(filed()).toEqual([['share', 'of another'], ['invitation'], ['request']]);
  expect(counted()).toEqual([2, 1, 1]);
  // Its id was handled in the first batch, so the counter stays at 2.
  come('share', 2);
  await wait();
  expect(filed()[0]).toEqual(['share', 'of another']);
  expect(counted()).toEqual([2, 1, 1]);
  // It was unread, so its counter drops from 1 to 0.
  removeNotification('request');
  expect(filed()[2]).toEqual([]);
  expect(counted()).toEqual([2, 1, 0]);
});

it('discards waiting notifications when the user signs out', async () => {
  const { store, come, filed, wait } = await start();
  come('share', 2);
  // The flush still runs, but finds another user id in the state and stops.
  store.dispatch(signOut());
  await wait();
  expect(filed()).toEqual([[], [], []]);
});
