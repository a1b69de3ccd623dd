/*
 * Runs the notification prompt logic against a real store, with the system's permission calls
 * replaced by mocks. Each test begins with `startWith`, which connects a new store and fixes what
 * the system reports. It then drives the service and checks its result, the mocks' calls or the
 * stored permission. The times in the first test rely on the 30-second wait that applies outside
 * production.
 */
import { notificationPermission } from '@/platform/arrivals/notificationPermission';
import type { NotificationPermission } from '@/platform/arrivals/notificationPermission.types';
import { setLatestNotificationPermission, setMaybeLaterRequestPermissionNoti } from '@/state/app/appSlice';
import { createAppStore } from '@/state/createAppStore';
import { createRootSaga } from '@/state/rootSaga';
import {
  checkRequestPermissionNotification,
  requestPermissionNotiLater,
  requestPermissionNotiNow,
} from './pushPermission';
import { setStoreAccess } from './storeAccess';

/**
 * `answer` is what the system dialog would return, by default the same as `status`. `mockClear` is
 * needed because spying on a method again keeps its earlier calls, which would spoil the exact
 * counts below.
 */
function startWith(status: NotificationPermission, answer: NotificationPermission = status) {
  const { store } = createAppStore(createRootSaga([]));
  setStoreAccess(store);
  jest.spyOn(notificationPermission, 'check').mockResolvedValue(status);
  const request = jest.spyOn(notificationPermission, 'request').mockClear().mockResolvedValue(answer);
  const openSettings = jest.spyOn(notificationPermission, 'openSettings').mockClear().mockResolvedValue();
  return { store, request, openSettings };
}

afterEach(() => jest.useRealTimers());

test('shows no prompt for a while after "Maybe later"', async () => {
  startWith('denied');
  expect((await checkRequestPermissionNotification()).showRequest).toBe(true);

  // The clock is fixed before the postponement, so that the wait counts from 10:00:00.
  jest.useFakeTimers({ now: new Date('2026-05-01T10:00:00Z'), doNotFake: ['nextTick', 'queueMicrotask'] });
  requestPermissionNotiLater();
  // `diff` drops fractions: 29.9 seconds count as 29, which is still below 30.
  jest.setSystemTime(new Date('2026-05-01T10:00:29.900Z'));
  expect((await checkRequestPermissionNotification()).showRequest).toBe(false);
  jest.setSystemTime(new Date('2026-05-01T10:00:30Z'));
  expect((await checkRequestPermissionNotification()).showRequest).toBe(true);
});

test('remembers a permission granted meanwhile, and ends the prompts', async () => {
  const { store } = startWith('granted');
  store.dispatch(setMaybeLaterRequestPermissionNoti());
  expect(await checkRequestPermissionNotification()).toEqual({ showRequest: false, status: 'granted' });
  expect(store.getState().app.latestNotificationPermission).toBe('granted');
});

// The third row holds only on a platform other than iOS, where a stored `blocked` outweighs the
// reported `denied`.
test.each([
  { status: 'granted', stored: 'denied', result: 'openPrompt', asks: 0, opens: 0 },
  { status: 'blocked', stored: 'denied', result: 'openSetting', asks: 0, opens: 1 },
  { status: 'denied', stored: 'blocked', result: 'openSetting', asks: 0, opens: 1 },
  { status: 'denied', stored: 'denied', result: 'blocked', asks: 1, opens: 0 },
] as const)('returns $result for "Yes, notify me" while $status, last seen $stored', async (given) => {
  // Only the last row gets as far as the dialog, whose answer `blocked` is both returned and
  // stored.
  const { store, request, openSettings } = startWith(given.status, 'blocked');
  store.dispatch(setLatestNotificationPermission(given.stored));
  expect(await requestPermissionNotiNow()).toBe(given.result);
  expect(request).toHaveBeenCalledTimes(given.asks);
  expect(openSettings).toHaveBeenCalledTimes(given.opens);
  if (given.asks) expect(store.getState().app.latestNotificationPermission).toBe('blocked');
});
