/*
 * Checks rules of several small slices by passing actions straight to their reducers, without a
 * store or sagas. Some tests fold a list of actions with `reduce`, so the order of the list is
 * part of the case. The last test works on stored settings instead of slice state.
 */
import * as permission from './documentPermission/documentPermissionSlice';
import * as upload from './documentUpload/documentUploadSlice';
import { LocalStorageService, StorageKey } from './localStorageService';
import * as notification from './notification/notificationSlice';
import { organizationReducer, setUsersSameDomain } from './organization/organizationSlice';
import * as websocket from './websocket/websocketSlice';

it('keeps one listener for each owner of an event', () => {
  const [screen, viewer, late] = [jest.fn(), jest.fn(), jest.fn()];
  // The explicit `undefined` makes `reduce` begin with the slice's own initial state. Without it,
  // the first action would be taken as the state.
  const registered = [
    websocket.addSocketsOn([{ key: 'deleteTeam', callBack: screen, owner: 'documents' }]),
    websocket.addSocketsOn([
      { key: 'deleteTeam', callBack: viewer },
      { key: 'deleteTeam', callBack: late },
    ]),
  ].reduce(websocket.websocketReducer, undefined);
  // A listener without an owner is stored under ''. `late` has the same event and owner as
  // `viewer`, so the earlier one stays.
  expect(registered?.listSocket).toEqual({ deleteTeam: { documents: screen, '': viewer } });

  // A plain event name removes only the listener without an owner, and an unregistered name is
  // ignored.
  const left = websocket.websocketReducer(registered, websocket.removeSockets(['deleteTeam', 'unknown']));
  expect(left.listSocket).toEqual({ deleteTeam: { documents: screen } });
  // Removing the last listener must also drop the event's entry, not leave an empty object.
  const none = websocket.removeSockets([{ key: 'deleteTeam', owner: 'documents' }]);
  expect(websocket.websocketReducer(left, none).listSocket).toEqual({});
});

it('adds notifications to their tab according to the fetch behavior', () => {
  const batch = (fetchBehavior: 'refetch' | 'fetchMore' | 'addToTop', ...ids: string[]) =>
    notification.updateNotification({
      notifications: ids.map((_id) => ({ _id, notificationType: 'DocumentNotification', actionType: 0 })),
      cursor: ids[0],
      fetchBehavior,
      tab: 'INVITES',
      hasNextPage: true,
    });
  // The list grows from b to b, c and then x, a, b, c, before x is removed.
  const state = [
    batch('refetch', 'b'),
    batch('fetchMore', 'c'),
    batch('addToTop', 'x', 'a'),
    notification.markReadAllNotification(),
    notification.removeNotificationById({ tab: 'INVITES', notificationId: 'x' }),
  ].reduce(notification.notificationReducer, notification.initialState);
  // `is_read` stays undefined because marking all as read doesn't touch the invites.
  expect(state.invitesNotifications.map(({ _id, is_read }) => [_id, is_read])).toEqual([
    ['a', undefined],
    ['b', undefined],
    ['c', undefined],
  ]);
  // The cursor comes from the last batch and stays 'x' even though that notification is gone.
  expect(state).toMatchObject({ invitesCursor: 'x', invitesHasNextPage: true, generalNotifications: [] });
});

it('keeps only the later of a shared file and a template link for after the sign-in', () => {
  const file = { fromShareExtension: true, urlLocal: 'file://a', nameDocument: 'a.pdf' } as const;
  const run = (...actions: Parameters<typeof upload.documentUploadReducer>[1][]) =>
    actions.reduce(upload.documentUploadReducer, upload.initialState);
  const waiting = upload.setShareExtensionFileWaitingLogin(file);
  expect(run(waiting, upload.setTemplateDeepLink('link'))).toMatchObject({
    shareExtensionFileWaitingLogin: undefined,
    templateDeepLink: 'link',
  });
  // Clearing the link must not discard a waiting file.
  expect(run(waiting, upload.setTemplateDeepLink(undefined)).shareExtensionFileWaitingLogin).toEqual(file);
  // A reset drops the waiting file but keeps the event ID.
  expect(run(upload.setEventId('e'), waiting, upload.resetDocumentUpload())).toEqual({
    ...upload.initialState,
    eventId: 'e',
  });
});

it('keeps the success of an earlier access request after a new error', () => {
  const error = { message: 'No', code: 'x', statusCode: 400 };
  // Starts with an earlier success, so `success` and `error` can both be set afterwards.
  const failed = permission.documentPermissionReducer(
    { loading: true, success: true },
    permission.documentPermissionFail(error),
  );
  expect(failed).toEqual({ loading: false, success: true, error });
});

it('uses the email of users without an id as their id', () => {
  // Only the first person lacks an `_id`, which shows that an existing one isn't replaced by the
  // email.
  const people = [{ email: 'a@b.c' }, { _id: '1', email: 'd@e.f' }];
  const state = organizationReducer(undefined, setUsersSameDomain(people));
  expect(state.usersSameDomain.map(({ _id }) => _id)).toEqual(['a@b.c', '1']);
});

it('deletes the settings of the user at sign-out, but keeps those of the device', () => {
  LocalStorageService.save(StorageKey.notifyUploadOrg, true);
  LocalStorageService.save(StorageKey.languageKey, 'fr');
  LocalStorageService.saveSentryUser({ userId: 'u', userEmail: 'maya@fernhill.example' });
  // Proves that the ID was stored, as the check for undefined after the sign-out would otherwise
  // pass without any deletion.
  expect(LocalStorageService.getString(StorageKey.tavixUserId)).toBe('u');
  LocalStorageService.removeAllKeyWhenSignOut();
  expect(LocalStorageService.getBoolean(StorageKey.notifyUploadOrg)).toBeUndefined();
  expect(LocalStorageService.getString(StorageKey.tavixUserId)).toBeUndefined();
  expect(LocalStorageService.getString(StorageKey.languageKey)).toBe('fr');
});
