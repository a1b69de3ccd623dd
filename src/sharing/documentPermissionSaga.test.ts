/*
 * Checks the document permission sagas through the store: a test dispatches an action, lets
 * promises settle and then looks at state, service calls, emitted events, dialogs or navigation.
 * `FakeService` plays the server and gets its answers before the action under test is dispatched.
 * The common starting point, made by `start`, is a personal document owned by the user, whose link
 * lets anyone view it. Mocks and emitted events are shared by the tests and cleared before each
 * one.
 */
import { AlertService } from '@/services/dialogs/alertService';
import { ConfirmModalService } from '@/services/dialogs/confirmModalService';
import { ToastService } from '@/services/dialogs/toastService';
import { setDocumentDetail } from '@/state/document/documentSlice';
import * as slice from '@/state/documentPermission/documentPermissionSlice';
import { NavigationService } from '@/state/navigation/navigationService';
import { FakeService, flushPromises, graphqlError, startFeature } from '../../jest/featureStore';
import { documentPermissionSagas } from './documentPermissionSaga';

jest.mock('@/platform/arrivals/notificationPermission', () => ({
  notificationPermission: { check: async () => 'granted' },
}));

const service = new FakeService();
/**
 * Replaced by an empty function, while the toast spies below still run the real code.
 */
const alert = jest.spyOn(AlertService, 'show').mockImplementation();
const success = jest.spyOn(ToastService, 'success');
const error = jest.spyOn(ToastService, 'error');
const navigation = {
  checkMatchScreen: jest.spyOn(NavigationService, 'checkMatchScreen'),
  getRouteStack: jest.spyOn(NavigationService, 'getRouteStack'),
  replace: jest.spyOn(NavigationService, 'replace').mockImplementation(),
  goBack: jest.spyOn(NavigationService, 'goBack').mockImplementation(),
};

const done = { statusCode: 200, message: '' };
/**
 * The link setting that tests start from, both in the store and on the fake server.
 */
const open = { linkType: 'ANYONE', permission: 'VIEWER' } as const;

const start = async () => {
  const store = await startFeature(documentPermissionSagas);
  store.dispatch(
    setDocumentDetail({ _id: 'a', name: 'a.pdf', isPersonal: true, roleOfDocument: 'owner', shareSetting: open }),
  );
  return store;
};

beforeEach(() => {
  // `clearAllMocks` forgets calls but keeps implementations, so return values that a test changes
  // are set anew below.
  jest.clearAllMocks();
  service.emitted.length = 0;
  service.respondWith({ document: { document: { _id: 'a', shareSetting: open } } });
  navigation.checkMatchScreen.mockReturnValue(false);
  navigation.getRouteStack.mockReturnValue(undefined);
});

describe('the link setting', () => {
  const closed = { linkType: 'INVITED', permission: 'VIEWER' } as const;
  const editable = { linkType: 'ANYONE', permission: 'EDITOR' } as const;

  // Each row holds a name, the wanted setting, the server's answer, the setting expected in the
  // end and the events expected to be emitted. The two rows that stay open expect no event, as
  // nothing changed for other users.
  it.each([
    [
      'changes to invited users only',
      closed,
      { updateShareSetting: closed },
      closed,
      [{ documentId: 'a', invited: true }],
    ],
    [
      'changes to a role with more permissions',
      editable,
      { updateShareSetting: editable },
      editable,
      [{ documentId: 'a', role: 'EDITOR' }],
    ],
    ['stays open if the server rejects the change', closed, graphqlError('forbidden_resource'), open, []],
    ['stays open if the server returns the old value', closed, { updateShareSetting: open }, open, []],
  ])('%s', async (_rule, wanted, answer, expected, events) => {
    const store = await start();
    service.respondWith({ updateShareSetting: answer });
    store.dispatch(slice.updateSharingSetting({ documentId: 'a', ...wanted }));
    // Checked before any promise settles: the wanted value shows at once, even in the rows where
    // it is taken back later.
    expect(store.getState().document.documentDetail.shareSetting).toEqual(wanted);
    expect(store.getState().documentPermission.loading).toBe(true);
    await flushPromises();
    expect(store.getState().document.documentDetail.shareSetting).toEqual(expected);
    expect(store.getState().documentPermission.loading).toBe(false);
    expect(service.emitted).toEqual(events.map((event) => ['changeShareSetting', event]));
  });

  it('keeps what another device has changed meanwhile', async () => {
    const store = await start();
    // The store still says ANYONE, but the server has meanwhile switched to INVITED.
    service.respondWith({
      document: { document: { _id: 'a', shareSetting: closed } },
      updateShareSetting: ({ input }) => ({ updateShareSetting: input }),
    });
    // Only the permission is passed, so the link type has to come from the server's current value:
    // INVITED with SPECTATOR, not ANYONE with SPECTATOR.
    store.dispatch(slice.updateSharingSetting({ documentId: 'a', permission: 'SPECTATOR' }));
    await flushPromises();
    const expected = { linkType: 'INVITED', permission: 'SPECTATOR' };
    expect(service.variablesOf('updateShareSetting').at(-1)).toEqual({ input: { documentId: 'a', ...expected } });
    expect(store.getState().document.documentDetail.shareSetting).toMatchObject(expected);
  });

  it('returns to the value of the server after two rejected changes', async () => {
    const store = await start();
    service.respondWith({ updateShareSetting: graphqlError('forbidden_resource') });
    store.dispatch(slice.updateSharingSetting({ documentId: 'a', ...closed }));
    store.dispatch(slice.updateSharingSetting({ documentId: 'a', ...editable }));
    await flushPromises();
    // The second change began while the first was still shown. Going back to what was shown then
    // would leave `closed`, a value the server never took.
    expect(store.getState().document.documentDetail.shareSetting).toEqual(open);
    expect(store.getState().documentPermission.loading).toBe(false);
  });

  it('is reloaded if no response arrives', async () => {
    const store = await start();
    // The request fails without an answer, yet the server did take the change; only reading the
    // document again can tell.
    service.respondWith({
      updateShareSetting: new TypeError('Failed to fetch'),
      document: { document: { _id: 'a', shareSetting: closed } },
    });
    // Fake from here on, after `start` has finished with real timers, so the waiting before the
    // reload costs no real time.
    jest.useFakeTimers();
    store.dispatch(slice.updateSharingSetting({ documentId: 'a', ...closed }));
    await jest.advanceTimersByTimeAsync(2000);
    jest.useRealTimers();
    expect(store.getState().document.documentDetail.shareSetting).toEqual(closed);
    expect(success).not.toHaveBeenCalled();
  });

  it('shows the changes of other users after reloading', async () => {
    const store = await start();
    service.respondWith({ document: { document: { _id: 'a', shareSetting: editable } } });
    store.dispatch(slice.readSharingSetting({ documentId: 'a' }));
    await flushPromises();
    expect(store.getState().document.documentDetail.shareSetting).toEqual(editable);
  });

  it('does not change for a document that was opened meanwhile', async () => {
    const store = await start();
    service.respondWith({ updateShareSetting: { updateShareSetting: closed } });
    store.dispatch(slice.updateSharingSetting({ documentId: 'a', ...closed }));
    store.dispatch(setDocumentDetail({ _id: 'b', shareSetting: open }));
    await flushPromises();
    // An exact comparison: the late answer for the first document must leave no trace in the
    // second, neither a new setting nor another field.
    expect(store.getState().document.documentDetail).toEqual({ _id: 'b', shareSetting: open });
  });
});

describe('requesting access', () => {
  const ask = slice.requestAccessDocument({ documentId: 'a', documentRole: 'SPECTATOR' });

  // The columns after the answer are the success flag in the store, then the numbers of success
  // toasts, error toasts and alerts. A request that was already sent gets a success toast,
  // although the flag stays false.
  it.each([
    ['sent', { requestAccessDocument: done }, true, 1, 0, 0],
    ['already sent', graphqlError('request_access_already_sent'), false, 1, 0, 0],
    ['rejected', { requestAccessDocument: { statusCode: 500, message: 'No' } }, false, 0, 1, 0],
    ['unnecessary', graphqlError('already_have_permission'), false, 0, 0, 1],
  ])('shows the result of a request that is %s', async (_outcome, answer, isSuccess, successes, errors, alerts) => {
    const store = await start();
    service.respondWith({ requestAccessDocument: answer });
    const isSettled = new Promise((onFinished) => {
      store.dispatch(slice.requestAccessDocument({ ...ask.payload, onFinished }));
    });
    // `onFinished` gets false only in the row with an error toast; already sent and unnecessary
    // requests count as finished well.
    expect(await isSettled).toBe(errors === 0);
    await flushPromises();
    expect(store.getState().documentPermission).toMatchObject({ loading: false, success: isSuccess });
    expect([success, error, alert].map(({ mock }) => mock.calls.length)).toEqual([successes, errors, alerts]);
  });

  it.each([
    ['replaces the page of the document', 'a', 1, 0],
    ['keeps the page of another document', 'b', 0, 1],
  ])('%s', async (_rule, documentId, pages, toasts) => {
    const store = await start();
    const routes = [{ key: 'page', name: 'request_access_document', params: { documentId } }];
    navigation.getRouteStack.mockReturnValue({ routes } as ReturnType<typeof NavigationService.getRouteStack>);
    service.respondWith({ requestAccessDocument: { requestAccessDocument: done } });
    store.dispatch(ask);
    await flushPromises();
    // With `pages` 0 the expected list is empty, so no replacement may happen; a toast tells the
    // result instead.
    expect(navigation.replace.mock.calls).toEqual(Array(pages).fill(['page', 'request_sent_document', { documentId }]));
    expect(success).toHaveBeenCalledTimes(toasts);
  });

  it('shows the result of each of two requests', async () => {
    const store = await start();
    const answers = [graphqlError('no_permission', 403), { requestAccessDocument: done }];
    // The function runs for each call, so the first request gets the refusal and the second the
    // confirmation.
    service.respondWith({ requestAccessDocument: () => answers.shift() });
    for (const documentId of ['a', 'b']) {
      store.dispatch(slice.requestAccessDocument({ documentId, documentRole: 'SPECTATOR' }));
    }
    await flushPromises();
    // One alert and one toast show that the second request doesn't cut off the first.
    expect(alert).toHaveBeenCalledTimes(1);
    expect(success).toHaveBeenCalledTimes(1);
  });
});

it('invites users, and marks the tab that lists them', async () => {
  // Makes the invitation screen count as open, which is the one that `goBack` has to leave
  // afterwards.
  navigation.checkMatchScreen.mockImplementation((name) => name === 'add_share_user');
  const store = await start();
  const emails = ['x@b.c', 'y@b.c'];
  service.respondWith({
    shareDocument: { shareDocument: done },
    document: { document: { _id: 'a', name: 'a.pdf' } },
    getIndividualShareesDocument: { internalShareList: { sharees: [{ _id: 'x', email: 'x@b.c', role: 'viewer' }] } },
  });
  // Only x is known by id; y is an address alone. So one event is expected below, but two
  // recipients in the toast.
  const users = [{ _id: 'x', email: 'x@b.c' }];
  store.dispatch(slice.addUserToDocument({ documentId: 'a', emails, message: 'Look', role: 'VIEWER', users }));
  expect(store.getState().app.loading).toBe(true);
  await flushPromises();
  // The invited user may already have the document open by its link.
  expect(service.emitted).toEqual([['sharePermission', { type: 'UPDATE', documentId: 'a', role: 'VIEWER', id: 'x' }]]);
  expect(service.variablesOf('shareDocument')).toEqual([
    { input: { documentId: 'a', emails, message: 'Look', role: 'VIEWER' } },
  ]);
  expect(success).toHaveBeenCalledWith({ msg: 'Shared with 2 recipients' });
  expect(navigation.goBack).toHaveBeenCalledTimes(1);
  const { app, notification, rating } = store.getState();
  // The invited person comes back among the individual sharees, so the mark belongs to the invited
  // list and not to the members.
  expect(notification).toMatchObject({ isNotifyInvitedList: true, isNotifyMemberList: false });
  expect(rating.shouldShowRatingPrompt).toBe(true);
  expect(app.loading).toBe(false);
});

it.each([
  ['already invited', 'viewer', 1],
  ['not invited', 'spectator', 2],
])('repeats an invitation without a response only if the server lacks it: %s', async (_outcome, role, times) => {
  const store = await start();
  service.calls.length = 0;
  const answers = [new TypeError('Failed to fetch'), { shareDocument: done }];
  service.respondWith({
    shareDocument: () => answers.shift(),
    getIndividualShareesDocument: { internalShareList: { sharees: [{ _id: 'x', email: 'x@b.c', role }] } },
  });
  jest.useFakeTimers();
  // Written with a capital X while the server lists the address in lower case, so the comparison
  // must ignore case. With viewer listed, the invitation counts as done after one call; with
  // spectator the role differs from VIEWER and a second call follows.
  store.dispatch(slice.addUserToDocument({ documentId: 'a', emails: ['X@b.c'], role: 'VIEWER' }));
  await jest.advanceTimersByTimeAsync(1000);
  jest.useRealTimers();
  expect(service.variablesOf('shareDocument')).toHaveLength(times);
  expect(success).toHaveBeenCalledWith({ msg: 'Shared with 1 recipient' });
});

it('shows an error if the user is no longer allowed to invite others', async () => {
  const confirm = jest.spyOn(ConfirmModalService, 'show').mockReturnValue(Promise.resolve('PressedYes'));
  const store = await start();
  service.respondWith({ shareDocument: graphqlError('no_permission') });
  store.dispatch(slice.addUserToDocument({ documentId: 'a', emails: ['x@b.c'], role: 'VIEWER' }));
  await flushPromises();
  expect(confirm).toHaveBeenCalledWith(expect.objectContaining({ title: 'Permission denied' }));
  // A refused invitation must not bring up the rating prompt, unlike the successful one above.
  expect(store.getState().rating.shouldShowRatingPrompt).toBe(false);
});
