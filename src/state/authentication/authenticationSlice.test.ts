import { IStateNotificationStatus, NotificationTabFilterTypes } from '../notification/notificationEnums';
import * as slice from './authenticationSlice';

const run = (...actions: Parameters<typeof slice.authenticationReducer>[1][]) =>
  actions.reduce(slice.authenticationReducer, slice.initialState);

const user = { _id: 'u', email: 'maya@fernhill.example', name: 'Maya' };

it('updates a session without losing values that the response lacks', () => {
  const signedIn = slice.authenticationSuccess({ accessToken: 'a', refreshToken: 'r', xmb: 'x', currentUser: user });
  const renewal = slice.authenticationSuccess({
    accessToken: '',
    refreshToken: 'r2',
    xmb: 'other',
    dropboxToken: 'ignored',
    currentUser: { name: 'Maya L.' },
  });
  expect(run(signedIn, renewal)).toMatchObject({
    accessToken: 'a',
    refreshToken: 'r2',
    xmb: 'x',
    dropboxToken: '',
    currentUser: { ...user, name: 'Maya L.' },
  });
  expect(run(signedIn, slice.signOut(), renewal).xmb).toBe('other');
});

it('asks a new user about notifications', () => {
  const at = (createdAt: string, lastLogin: string) =>
    run(slice.authenticationSuccess({ currentUser: { ...user, createdAt, lastLogin } })).currentUser.isNotify;
  expect(at('1', '1')).toBe(true);
  expect(at('1', '2')).toBeUndefined();
});

it('sets the expiry of a new cloud drive token to one hour', () => {
  const now = jest.spyOn(Date, 'now').mockReturnValue(1000);
  const first = run(slice.setGoogleAuthorize({ accessToken: 'g', email: 'me@drive' }));
  now.mockReturnValue(5000);
  const again = slice.authenticationReducer(first, slice.setGoogleAuthorize({ accessToken: 'g' }));
  expect(again).toMatchObject({ googleTokenExpiration: 3_601_000, googleEmail: 'me@drive' });
  now.mockRestore();
});

const { General, Request } = NotificationTabFilterTypes;
const { Increase, Decrease, Reset } = IStateNotificationStatus;

it.each([
  [General, Decrease, [0, 2, 3], [false, true, true]],
  [Request, Increase, [0, 2, 4], [true, true, true]],
  [undefined, Reset, [0, 0, 0], [false, false, false]],
])('counts unread notifications: %s %s', (tab, notificationState, counts, news) => {
  const counter = (unreadCount: number) => ({ hasNewNoti: true, unreadCount });
  const notificationStatus = { general: counter(0), invites: counter(2), requests: counter(3) };
  const state = run(
    slice.authenticationSuccess({ currentUser: { ...user, notificationStatus } }),
    slice.updateNotificationStatusByTab({ tab, notificationState }),
  );
  const after = Object.values(state.currentUser.notificationStatus ?? {});
  expect(after.map(({ unreadCount }) => unreadCount)).toEqual(counts);
  expect(after.map(({ hasNewNoti }) => hasNewNoti)).toEqual(news);
});

it('ignores changes to parts that the user record lacks', () => {
  const signedIn = run(slice.authenticationSuccess({ currentUser: user }));
  for (const change of [
    slice.updateDefaultWorkspace({ orgId: 'o' }),
    slice.updateHasInformedMyDocumentUploadUser(true),
    slice.updateMobileFeedbackMetaData({ status: 'OPEN' }),
    slice.setListTeam([]),
  ]) {
    expect(slice.authenticationReducer(signedIn, change)).toBe(signedIn);
  }
});
