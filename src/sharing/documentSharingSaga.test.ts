/*
 * Runs the document sharing sagas in a store against a fake service that supplies the responses
 * and records requests and socket events. A test fills the store through start, sets the responses
 * it needs, dispatches an action and lets pending promises settle before it checks the state, the
 * requests, the events or the toasts. Checks made right after a dispatch, before that wait, cover
 * what the user sees at once. The default responses differ from the initial lists, which makes a
 * reload visible. The service and the spies are shared, so they are reset before each test.
 * Several tests hold responses back to control the order in which they arrive.
 */
import { AlertService } from '@/services/dialogs/alertService';
import { ToastService } from '@/services/dialogs/toastService';
import { TrackingEvent } from '@/services/tracking/trackingEvent';
import { setCurrentScreen } from '@/state/app/appSlice';
import { setOrgSelect } from '@/state/authentication/authenticationSlice';
import * as slice from '@/state/document/documentSlice';
import { NavigationService } from '@/state/navigation/navigationService';
import { FakeService, flushPromises, graphqlError, startFeature, user } from '../../jest/featureStore';
import { documentSharingSagas } from './documentSharingSaga';

const service = new FakeService();
/**
 * Replaced by an empty function so that no dialog opens. The spy on the success toast records
 * calls but still runs the real method.
 */
const alert = jest.spyOn(AlertService, 'show').mockImplementation();
const success = jest.spyOn(ToastService, 'success');

const done = { statusCode: 200, message: '' };
/**
 * A refusal inside a normal response: the request itself succeeds and the status code says no.
 * Failures of the request are simulated with graphqlError or a thrown error instead.
 */
const refused = { statusCode: 500, message: '' };
const person = (_id: string, role = 'viewer') => ({ _id, email: `${_id}@b.c`, role });
/**
 * Has the same email as the invited person x but another ID, so a test can tell which of the two
 * lists a change has touched. The access to the document is in permission; role is something else
 * and stays 'member'.
 */
const member = { userId: 'm', email: 'x@b.c', permission: 'viewer', role: 'member' };

const start = async () => {
  const store = await startFeature(documentSharingSagas);
  store.dispatch(slice.setDocumentDetail({ _id: 'a', name: 'a.pdf', isPersonal: true }));
  store.dispatch(slice.setPeopleInvitedList([person('x'), person('y'), person('z')]));
  store.dispatch(slice.setShareesDocument([member]));
  store.dispatch(slice.setRequestAccessList([person('r'), person('s')]));
  // A function rather than a value, so that each call reads the current state.
  const ids = () => store.getState().document.peopleInvitedList.map(({ _id }) => _id);
  return { store, ids };
};

/**
 * What the server returns on a reload: x remains, now as 'editor', and nobody is waiting for
 * access. A list that goes from x, y, z to x alone has therefore been reloaded.
 */
const fresh = {
  document: { document: { _id: 'a', name: 'a.pdf' } },
  getIndividualShareesDocument: {
    internalShareList: { sharees: [person('x', 'editor')] },
    requestAccessList: { requesters: [] },
  },
  getFullShareesDocument: { internalMemberPayload: { hasNextPage: true } },
  getMembersByDocumentId: {},
};

beforeEach(() => {
  // Clears the recorded calls but keeps the implementations, so the alert stays replaced.
  jest.clearAllMocks();
  // Makes the share screen count as the open one.
  jest.spyOn(NavigationService, 'checkMatchScreen').mockImplementation((name) => name === 'share_document');
  // Emptied in place, because the service keeps using the same arrays.
  service.calls.length = 0;
  service.emitted.length = 0;
  // Tests set further responses on top of these and rely on the remaining ones staying available
  // for reloads.
  service.respondWith(fresh);
});

it('reloads the users silently, and keeps the list if that fails', async () => {
  const { store, ids } = await start();
  service.respondWith({ getIndividualShareesDocument: graphqlError('internal_error', 500) });
  store.dispatch(slice.getShareesDocument({ documentId: 'a', isQuiet: true }));
  // Checked before the promises settle, because a loading state would be visible just at this
  // point.
  expect(store.getState().document.loading).toBe(false);
  await flushPromises();
  expect(alert).not.toHaveBeenCalled();
  expect(ids()).toEqual(['x', 'y', 'z']);
});

it('distinguishes an empty list from one that failed to load', async () => {
  const { store } = await start();
  store.dispatch(slice.setDocumentDetail({ _id: 'b' }));
  const load = async (getIndividualShareesDocument: object) => {
    service.respondWith({ getIndividualShareesDocument });
    store.dispatch(slice.getShareesDocument({ documentId: 'b' }));
    await flushPromises();
    return store.getState().document.areShareesLoaded;
  };
  // The failure comes first: after a success, the flag could be true from the earlier load and the
  // check would prove less.
  expect(await load(graphqlError('internal_error', 500))).toBe(false);
  expect(await load({ internalShareList: { sharees: [] } })).toBe(true);
});

it('changes the role of a user, sends a live update, and reloads the list', async () => {
  const { store } = await start();
  service.respondWith({ updateDocumentPermission: { updateDocumentPermission: done } });
  const change = { documentId: 'a', email: 'x@b.c', role: 'EDITOR', currentRole: 'viewer', userId: 'x' };
  store.dispatch(slice.updateUserPermission(change));
  // Upper case shows that this is the user's choice, applied before any response. The reload at
  // the end brings 'editor' in lower case, so the two states can't be confused.
  expect(store.getState().document.peopleInvitedList[0].role).toBe('EDITOR');
  await flushPromises();
  // The current role and the user ID serve the client alone and must not appear in the request.
  expect(service.variablesOf('updateDocumentPermission')).toEqual([
    { input: { documentId: 'a', email: 'x@b.c', role: 'EDITOR' } },
  ]);
  expect(service.emitted).toEqual([['sharePermission', { type: 'UPDATE', documentId: 'a', role: 'EDITOR', id: 'x' }]]);
  // The response for invited people contains no members, so the known ones stay.
  expect(store.getState().document).toMatchObject({
    peopleInvitedList: [person('x', 'editor')],
    shareesDocument: [member],
  });
});

it('sends no email addresses to analytics services', async () => {
  const { store } = await start();
  const track = jest.spyOn(TrackingEvent, 'logEvent');
  service.respondWith({ updateDocumentPermission: { updateDocumentPermission: done } });
  // The second ID is an email address, which must reach the analytics event as 'pendingUser'.
  for (const userId of ['x', 'y@b.c']) {
    store.dispatch(slice.updateUserPermission({ documentId: 'a', email: 'y@b.c', role: 'EDITOR', userId }));
    await flushPromises();
  }
  expect(track.mock.calls.map(([, attributes]) => attributes?.shareTo)).toEqual(['x', 'pendingUser']);
});

it('restores a rejected role in the list in which it was changed', async () => {
  const { store } = await start();
  service.respondWith({ updateDocumentPermission: { updateDocumentPermission: refused } });
  const change = { documentId: 'a', email: 'x@b.c', role: 'EDITOR', currentRole: 'viewer', isMemberList: true };
  store.dispatch(slice.updateUserPermission(change));
  expect(store.getState().document.shareesDocument[0].permission).toBe('EDITOR');
  await flushPromises();
  expect(store.getState().document).toMatchObject({ shareesDocument: [member] });
  // The invited person with the same email keeps 'viewer'. A reload would have made it 'editor',
  // so this also shows that the old role was restored without one.
  expect(store.getState().document.peopleInvitedList[0].role).toBe('viewer');
});

it.each([
  ['updateDocumentPermission', slice.updateUserPermission({ documentId: 'a', email: 'y@b.c', role: 'EDITOR' })],
  ['removeDocumentPermission', slice.deleteUserPermission({ documentId: 'a', email: 'y@b.c' })],
])('removes a user from the list whom another user has removed before %s', async (operation, change) => {
  const { store, ids } = await start();
  service.respondWith({ [operation]: () => graphqlError('not_found') });
  store.dispatch(change);
  await flushPromises();
  // The list now matches the default response: z is gone as well, because the people were reloaded
  // instead of just y being taken out.
  expect(ids()).toEqual(['x']);
});

// The last column is the answer to the second attempt. For a removal, 'not_found' then counts as
// success, because the first attempt may have removed the user before its response was lost.
it.each([
  ['updateDocumentPermission', slice.updateUserPermission({ documentId: 'a', email: 'y@b.c', role: 'EDITOR' }), done],
  [
    'removeDocumentPermission',
    slice.deleteUserPermission({ documentId: 'a', email: 'y@b.c' }),
    graphqlError('not_found'),
  ],
])('repeats %s if no response arrives', async (operation, change, next) => {
  const { store } = await start();
  // The first attempt takes the network error, the second one the real answer. An error is passed
  // on as it is, while a normal answer needs the operation's name around it.
  const answers = [new Error('Failed to fetch'), next instanceof Error ? next : { [operation]: next }];
  service.respondWith({ [operation]: () => answers.shift() });
  jest.useFakeTimers();
  store.dispatch(change);
  // The repetition waits on a timer, which flushPromises alone would not advance. The store is
  // started before the fake timers are switched on.
  await jest.advanceTimersByTimeAsync(1000);
  jest.useRealTimers();
  // Two attempts still give one toast and one live update.
  expect(success).toHaveBeenCalledTimes(1);
  expect(service.emitted).toHaveLength(1);
});

it('reloads the people if no response arrives', async () => {
  const { store } = await start();
  // The same error answers every attempt, so the retries run out within the 2000 ms below.
  service.respondWith({ updateDocumentPermission: new TypeError('Failed to fetch') });
  jest.useFakeTimers();
  store.dispatch(
    slice.updateUserPermission({ documentId: 'a', email: 'x@b.c', role: 'EDITOR', currentRole: 'viewer' }),
  );
  await jest.advanceTimersByTimeAsync(2000);
  jest.useRealTimers();
  // Shows the server's 'editor' instead of the restored 'viewer': without a response, nobody knows
  // whether the change was made, so the list has to be read again.
  expect(store.getState().document.peopleInvitedList).toEqual([person('x', 'editor')]);
  expect(success).not.toHaveBeenCalled();
});

describe('late responses', () => {
  const change = (role: string, currentRole: string) =>
    slice.updateUserPermission({ documentId: 'a', email: 'x@b.c', role, currentRole });

  /** Delays the responses to an operation. Each call of the returned function delivers the next one. */
  const holdBack = (operation: string) => {
    // Holds the resolvers in the order of the requests, so the oldest request is answered first.
    // Answering when none is waiting does nothing.
    const answers: ((answer: object) => void)[] = [];
    service.respondWith({ [operation]: () => new Promise((resolve) => answers.push(resolve)) });
    return async (answer: object) => {
      answers.shift()?.(answer);
      // Lets the sagas process the answer and send a request that was waiting for it.
      await flushPromises();
    };
  };

  it('keep the last confirmed role after several quick changes', async () => {
    const { store } = await start();
    const answer = holdBack('updateDocumentPermission');
    const role = () => store.getState().document.peopleInvitedList[0].role;
    // Each choice names the role shown before it, as quick clicks would: viewer to SPECTATOR, then
    // to EDITOR, then to SHARER.
    for (const [next, shown] of [
      ['SPECTATOR', 'viewer'],
      ['EDITOR', 'SPECTATOR'],
      ['SHARER', 'EDITOR'],
    ]) {
      store.dispatch(change(next, shown));
    }
    await flushPromises();
    // Later choices wait for the first response, so that the server receives the last one last.
    expect(service.variablesOf('updateDocumentPermission')).toHaveLength(1);
    await answer({ updateDocumentPermission: done });
    // The reloaded list is older than the user's last choice, which stays visible.
    expect(role()).toBe('SHARER');
    await answer({ updateDocumentPermission: refused });
    await answer({ updateDocumentPermission: refused });
    // The server confirmed SPECTATOR and refused what came later. The role therefore falls back to
    // SPECTATOR, not to EDITOR, which was shown before the last choice but never confirmed.
    expect(role()).toBe('SPECTATOR');
  });

  it('do not change the users of the next document', async () => {
    const { store } = await start();
    const answer = holdBack('updateDocumentPermission');
    store.dispatch(change('EDITOR', 'viewer'));
    await flushPromises();
    store.dispatch(slice.setDocumentDetail({ _id: 'b', isPersonal: true }));
    // The same person is also in the list of document b, with another role. Restoring 'viewer' by
    // email alone would overwrite 'sharer' here.
    store.dispatch(slice.setPeopleInvitedList([person('x', 'sharer')]));
    await answer({ updateDocumentPermission: refused });
    expect(store.getState().document.peopleInvitedList).toEqual([person('x', 'sharer')]);
  });

  it('do not change the share screen of the next document', async () => {
    const { store, ids } = await start();
    const answer = holdBack('acceptRequestAccessDocument');
    store.dispatch(slice.acceptRequestPermission({ documentId: 'a', requesterIds: ['r'] }));
    await flushPromises();
    store.dispatch(slice.setDocumentDetail({ _id: 'b', isPersonal: true }));
    const before = ids();
    await answer({ acceptRequestAccessDocument: done });
    expect(ids()).toEqual(before);
    expect(store.getState().document.documentDetail._id).toBe('b');
    // The decision about document a did succeed, so its toast still appears although another
    // document is open.
    expect(success).toHaveBeenCalledTimes(1);
  });

  it('update the list after two simultaneously accepted requests', async () => {
    const { store } = await start();
    service.respondWith({ acceptRequestAccessDocument: { acceptRequestAccessDocument: done } });
    const answerLists = holdBack('getIndividualShareesDocument');
    for (const id of ['r', 's']) {
      store.dispatch(slice.acceptRequestPermission({ documentId: 'a', requesterIds: [id] }));
      // Lets each acceptance finish and ask for its list before the next one starts.
      await flushPromises();
    }
    const lists = (...waiting: string[]) => ({
      internalShareList: { sharees: [] },
      requestAccessList: { requesters: waiting.map((id) => person(id)) },
    });
    // The first list still contains s, because it was read before the second acceptance; the
    // second list is empty. The request of s must not remain on the screen.
    await answerLists(lists('s'));
    await answerLists(lists());
    expect(store.getState().document.requestAccessList).toEqual([]);
    expect(success).toHaveBeenCalledTimes(2);
  });

  it.each([
    ['is closed', setCurrentScreen('home')],
    ['shows another document', slice.getShareesDocumentOrg({ documentId: 'b' })],
  ])('are ignored if the share screen %s', async (_event, next) => {
    const { store, ids } = await start();
    const answer = holdBack('getIndividualShareesDocument');
    service.respondWith({ getFullShareesDocument: { internalShareList: { sharees: [person('z')] } } });
    store.dispatch(slice.getShareesDocument({ documentId: 'a' }));
    await flushPromises();
    store.dispatch(next);
    await flushPromises();
    // Taken after the closing or the switch, so the comparison covers just the effect of the late
    // response, which contains x alone.
    const before = ids();
    await answer(fresh.getIndividualShareesDocument);
    expect(ids()).toEqual(before);
    // An abandoned load must not leave the loading state switched on.
    expect(store.getState().document.loading).toBe(false);
  });
});

it('restores only the user whose removal is rejected', async () => {
  const { store, ids } = await start();
  let answer = (_answer: object) => {};
  service.respondWith({
    removeDocumentPermission: ({ input }) =>
      JSON.stringify(input).includes('y@')
        ? graphqlError('forbidden_resource')
        : new Promise((resolve) => {
            answer = resolve;
          }),
  });
  for (const id of ['x', 'y']) store.dispatch(slice.deleteUserPermission({ documentId: 'a', email: `${id}@b.c` }));
  expect(ids()).toEqual(['z']);
  await flushPromises();
  // y returns to its place before z, and x stays hidden because its removal is still undecided.
  // Restoring the whole earlier list would bring x back too.
  expect(ids()).toEqual(['y', 'z']);
  // Completes the open removal so that no request is left waiting when the test ends.
  answer({ removeDocumentPermission: done });
  await flushPromises();
});

// After the answer come the action, the requests that remain and the number of success toasts. An
// accepted rejection leaves s, so just r was taken out. An accepted approval leaves none, because
// the reloaded list has no requesters.
it.each([
  ['rejectRequestAccessDocument', refused, slice.rejectRequestPermission, ['r', 's'], 0],
  ['rejectRequestAccessDocument', done, slice.rejectRequestPermission, ['s'], 1],
  ['acceptRequestAccessDocument', refused, slice.acceptRequestPermission, ['r', 's'], 0],
  ['acceptRequestAccessDocument', done, slice.acceptRequestPermission, [], 1],
] as const)(
  'removes an access request only if the server accepts the decision: %s, %j',
  async (operation, answer, trigger, left, successes) => {
    const { store } = await start();
    service.respondWith({ [operation]: { [operation]: answer } });
    store.dispatch(trigger({ documentId: 'a', requesterIds: ['r'] }));
    await flushPromises();
    expect(store.getState().document.requestAccessList.map(({ _id }) => _id)).toEqual(left);
    expect(success).toHaveBeenCalledTimes(successes);
  },
);

// The third column is the role that r holds in the reloaded list, where undefined means that r
// isn't there. The server answers with success in all four cases, so the list alone reveals
// another user's decision. A rejected requester may still hold 'spectator' without a warning,
// whereas 'viewer' means that somebody accepted the request.
it.each([
  [
    'accepting a rejected request',
    slice.acceptRequestPermission,
    undefined,
    'Request has already been rejected by somebody else',
  ],
  ['accepting an open request', slice.acceptRequestPermission, 'viewer', undefined],
  [
    'rejecting an accepted request',
    slice.rejectRequestPermission,
    'viewer',
    'Request has already been accepted by somebody else',
  ],
  ['rejecting an open request', slice.rejectRequestPermission, 'spectator', undefined],
])('warns if another user has already decided otherwise: %s', async (_answer, trigger, role, contradiction) => {
  const { store } = await start();
  const warning = jest.spyOn(ToastService, 'warning');
  service.respondWith({
    acceptRequestAccessDocument: { acceptRequestAccessDocument: done },
    rejectRequestAccessDocument: { rejectRequestAccessDocument: done },
    getFullShareesDocument: { internalShareList: { sharees: role ? [person('r', role)] : [] } },
  });
  store.dispatch(trigger({ documentId: 'a', requesterIds: ['r'], role: ['Comment'] }));
  await flushPromises();
  expect(warning.mock.calls).toEqual(contradiction ? [[{ msg: contradiction }]] : []);
  // The warning takes the place of the success toast; the two never appear together here.
  expect(success).toHaveBeenCalledTimes(contradiction ? 0 : 1);
});

it.each([
  ['both accepted', done, done, 1, 2],
  ['one rejected', refused, done, 0, 2],
])(
  'updates the roles of members and invited users together: %s',
  async (_outcome, members, invited, successes, requests) => {
    const { store } = await start();
    service.respondWith({
      bulkUpdateDocumentMemberList: { bulkUpdateDocumentMemberList: members },
      bulkUpdateDocumentInvitedList: { bulkUpdateDocumentInvitedList: invited },
    });
    const input = { documentId: 'a', role: 'VIEWER' };
    store.dispatch(slice.bulkUpdateDocumentInvitedList({ input, withMembers: true }));
    await flushPromises();
    expect(success).toHaveBeenCalledTimes(successes);
    // Both requests are sent even if the one for members is refused, and a single refusal is
    // enough to suppress the toast.
    expect(service.calls.filter(({ name }) => name.startsWith('bulk'))).toHaveLength(requests);
    // Shows what the server has actually changed.
    expect(store.getState().document.peopleInvitedList).toEqual([person('x', 'editor')]);
  },
);

it('sends a live update for each user whose role changes in a bulk update', async () => {
  const { store } = await start();
  service.respondWith({ bulkUpdateDocumentInvitedList: { bulkUpdateDocumentInvitedList: done } });
  // Changing to VIEWER concerns y alone: x is a viewer already, regardless of upper or lower case,
  // and the sharers, among them the fixture's user, get no update.
  const people = [person(user._id, 'sharer'), person('x'), person('y', 'editor'), person('z', 'sharer')];
  store.dispatch(slice.setPeopleInvitedList(people));
  store.dispatch(slice.bulkUpdateDocumentInvitedList({ input: { documentId: 'a', role: 'VIEWER' } }));
  await flushPromises();
  expect(service.emitted).toEqual([['sharePermission', { type: 'UPDATE', documentId: 'a', role: 'VIEWER', id: 'y' }]]);
});

it('sends live updates in a bulk update to members who are not loaded yet', async () => {
  const { store } = await start();
  store.dispatch(setOrgSelect({ org: { role: 'organization_admin', organization: { _id: 'o' } } }));
  // The client ID equals the ID of the selected organization, in which the user is an
  // administrator.
  store.dispatch(slice.setDocumentDetail({ _id: 'a', isPersonal: false, clientId: 'o' }));
  // The next cursor also decides whether there is another page: page('m', 'm') announces one,
  // page('late') is the last.
  const page = (userId: string, next?: string) => ({
    getMembersByDocumentId: { members: [{ ...member, userId }], cursor: next, hasNextPage: !!next },
  });
  service.respondWith({
    // A request without a cursor gets m, and the following one, with cursor 'm', gets the member
    // whom the store doesn't know.
    getMembersByDocumentId: ({ input }) => ((input as { cursor: string }).cursor ? page('late') : page('m', 'm')),
    bulkUpdateDocumentMemberList: { bulkUpdateDocumentMemberList: done },
  });
  store.dispatch(slice.bulkUpdateDocumentMemberList({ input: { documentId: 'a', role: 'EDITOR' } }));
  await flushPromises();
  // The array has to match in length too, so there is exactly one update for each of the two
  // members.
  expect(service.emitted.map(([, payload]) => payload)).toMatchObject([{ id: 'm' }, { id: 'late' }]);
});

describe('the next page of requests', () => {
  const startPaged = async () => {
    const { store } = await start();
    const requesters = [person('r'), person('s')];
    service.respondWith({
      getIndividualShareesDocument: {
        requestAccessList: { requesters, cursor: 's', hasNextPage: true, total: 4 },
      },
    });
    store.dispatch(slice.getShareesDocument({ documentId: 'a' }));
    await flushPromises();
    const shown = () => {
      const { requestAccessList, followingPages } = store.getState().document;
      // The joined IDs and the number of requests not loaded yet. With a total of 4 and r and s
      // loaded, this gives 'rs' and 2.
      return [requestAccessList.map(({ _id }) => _id).join(''), followingPages.request.count];
    };
    expect(shown()).toEqual(['rs', 2]);
    return { store, shown };
  };
  // Each letter is one requester and the last letter is the cursor: 'tu' gives t and u with cursor
  // 'u'.
  const page = (ids: string, hasNextPage = false) => ({
    getRequestAccessDocsList: {
      requesters: [...ids].map((id) => person(id)),
      cursor: ids.at(-1),
      hasNextPage,
      total: 4,
    },
  });
  const next = slice.getNextSharees({ documentId: 'a', list: 'request' });

  it('follows the known ones, even if the server starts again because the last of them was answered', async () => {
    const { store, shown } = await startPaged();
    // The first answer starts again and brings r, which is known already. The saga has to go on
    // from cursor 'r' to reach t and u, and r must not appear twice.
    const answers = [page('r', true), page('tu')];
    service.respondWith({ getRequestAccessDocsList: () => answers.shift() });
    store.dispatch(next);
    await flushPromises();
    expect(shown()).toEqual(['rstu', 0]);
    expect(service.variablesOf('getRequestAccessDocsList')).toMatchObject([
      { input: { cursor: 's' } },
      { input: { cursor: 'r' } },
    ]);
  });

  it('is ignored if the list was reloaded meanwhile', async () => {
    const { store, shown } = await startPaged();
    let answer = (_answer: object) => {};
    service.respondWith({
      getRequestAccessDocsList: () =>
        new Promise((resolve) => {
          answer = resolve;
        }),
    });
    store.dispatch(next);
    await flushPromises();
    // Stands for a reload that arrives while the page is on its way: the cursor moves from 's' to
    // 'r', so the page requested with 's' no longer fits and u is dropped.
    store.dispatch(slice.setFollowingPages({ request: { cursor: 'r', count: 3 } }));
    answer(page('u'));
    await flushPromises();
    expect(shown()).toEqual(['rs', 3]);
  });
});

it('shows only the results of the latest user search', async () => {
  const { store } = await start();
  // Returns the search input as the email of the user found, so the result reveals which search it
  // belongs to.
  service.respondWith({ FindUser: ({ input }) => ({ findUser: [{ email: JSON.stringify(input) }] }) });
  for (const searchKey of ['a', 'an', 'ann']) store.dispatch(slice.findUserShare({ searchKey, documentId: 'a' }));
  await flushPromises();
  // The order of the keys matters, because the input is compared as JSON text.
  const input = { excludeUserIds: [], searchKey: 'ann', targetId: 'a', targetType: 'DOCUMENT' };
  const email = JSON.stringify(input);
  // The response has no _id, so the email is expected in its place.
  expect(store.getState().document).toMatchObject({ loadingFindShareUser: false, userFound: [{ _id: email, email }] });
});
