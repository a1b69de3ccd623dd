/*
 * Runs `useDocumentList` against a real store and checks which load actions it dispatches. App
 * state and the live connection are replaced by listener sets that the tests fire by hand, while a
 * middleware records each action. Since the store runs an idle saga, no request is answered: a
 * test plays the response itself by dispatching `page`. Reading the record also empties it, so
 * each expectation covers only what happened since the previous one.
 */
import { act, renderHook } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import { Provider } from 'react-redux';
import { setCurrentScreen } from '@/state/app/appSlice';
import {
  authenticationSuccess,
  setFetchTokenSuccess,
  setFinishedSetZurava,
  setOrgSelect,
} from '@/state/authentication/authenticationSlice';
import { createAppStore } from '@/state/createAppStore';
import { DocType, DocumentFilterTypes, FetchType } from '@/state/document/documentEnums';
import { fetchDocument, setDocsList } from '@/state/document/documentSlice';
import { getDocumentsInFolder, updateFolderInfo } from '@/state/folder/folderSlice';
import { setTab } from '@/state/home/homeSlice';
import { setOrganizations } from '@/state/organization/organizationSlice';
import { useDocumentList } from './useDocumentList';

/**
 * Jest hoists `jest.mock` above the other code and lets its factory use outer variables only if
 * their names begin with "mock".
 */
const mockAppListeners = new Set<(state: string) => void>();
const enter = (state: string) => {
  for (const listener of mockAppListeners) listener(state);
};
jest.mock('@/platform/appState', () => ({
  getAppState: () => 'active',
  onAppStateChange: (listener: typeof enter) => {
    mockAppListeners.add(listener);
    return () => mockAppListeners.delete(listener);
  },
}));

/**
 * Can be switched off before the first render, where the hook reads it to decide whether to wait
 * for a connection.
 */
let mockIsConnected = true;
const mockConnectionListeners = new Set<() => void>();
jest.mock('@/services/graphql/subscriptionClient', () => ({
  isLiveConnected: () => mockIsConnected,
  subscriptionClient: {
    on: (_event: 'connected', listener: () => void) => {
      mockConnectionListeners.add(listener);
      return () => mockConnectionListeners.delete(listener);
    },
  },
}));

const harbor = { role: 'member', organization: { _id: 'o', name: 'Harbor', url: 'harbor' } };
const quay = { role: 'member', organization: { _id: 'q', name: 'Quay', url: 'quay' } };

/**
 * Renders the hook with automatic loading on, in a fresh store, so that no list or selection
 * carries over between tests.
 */
function start() {
  const sent: { type: string; payload?: unknown }[] = [];
  const record = () => (next: (action: unknown) => unknown) => (action: unknown) => {
    sent.push(action as (typeof sent)[number]);
    return next(action);
  };
  const { store } = createAppStore(function* idle() {}, [record]);
  const wrapper = ({ children }: { children: ReactNode }) => <Provider store={store}>{children}</Provider>;
  const { result } = renderHook(() => useDocumentList(true), { wrapper });
  // All actions of one call run inside a single `act`, so the hook's effects see only their
  // combined result. Use separate calls when the hook must react to a state in between.
  const dispatch = (...actions: Parameters<typeof store.dispatch>[0][]) => act(() => actions.forEach(store.dispatch));
  // Keeps list and folder loads only, and returns their payloads in the order of dispatch.
  const asked = () => {
    const loads = sent.filter((action) => fetchDocument.match(action) || getDocumentsInFolder.match(action));
    sent.length = 0;
    return loads.map(({ payload }) => payload);
  };
  return { store, result, dispatch, asked };
}

const signIn = authenticationSuccess({
  accessToken: 't',
  fetchTokenSuccess: true,
  currentUser: { _id: 'me', email: 'me@b.c', name: 'Me' },
});
/**
 * Stands for a server response with a first page, after which the list no longer counts as
 * missing.
 */
const page = (docType: DocType, cursor = 'next') =>
  setDocsList({ input: [], cursor, hasNextPage: true, fetchBehavior: FetchType.Fetch, docType });
/**
 * Matches a load by its behavior, list and query. The filter may be anything, and `query`
 * overrides or extends the defaults, for example with a cursor.
 */
const load = (fetchBehavior: FetchType, list: object, query: object = {}) =>
  expect.objectContaining({
    fetchBehavior,
    input: { ...list, filter: expect.anything(), query: { minimumQuantity: 15, searchKey: '', ...query } },
  });

it('loads a list after the session check, and reloads it on return from the background', async () => {
  const { dispatch, asked } = start();
  expect(asked()).toEqual([]);
  await dispatch(setFinishedSetZurava(true), signIn);
  expect(asked()).toEqual([load('fetch', { tab: 'MY_DOCUMENT' })]);
  await dispatch(page(DocType.MyDocs));
  expect(asked()).toEqual([]);
  // Without a token the hook isn't ready, and afterwards it is again. The list has its first page
  // and no reconnect was counted, so nothing is loaded.
  await dispatch(setFetchTokenSuccess(false));
  await dispatch(setFetchTokenSuccess(true));
  expect(asked()).toEqual([]);
  // Going to the background raises the reconnect count, but the reload waits until the app is
  // active.
  act(() => enter('background'));
  act(() => enter('active'));
  expect(asked()).toEqual([load('refetch', { tab: 'MY_DOCUMENT' })]);
});

it('waits for the live updates before the first load, so that the list is loaded only once', async () => {
  // The hook reads the connection once, at its first render. Setting it back right after `start`
  // leaves the hook waiting and restores the value for the other tests.
  mockIsConnected = false;
  const { dispatch, asked } = start();
  mockIsConnected = true;
  await dispatch(setFinishedSetZurava(true), signIn);
  expect(asked()).toEqual([]);
  act(() => {
    for (const connect of mockConnectionListeners) connect();
  });
  expect(asked()).toEqual([load('fetch', { tab: 'MY_DOCUMENT' })]);
  // The connection raised the count to 1 before the first load, which stored that 1 for the list.
  // After the page the counts are still equal, so no reload follows.
  await dispatch(page(DocType.MyDocs));
  expect(asked()).toEqual([]);
});

it('reloads a list if live updates may have been missed during its first load', async () => {
  const { dispatch, asked } = start();
  await dispatch(setFinishedSetZurava(true), signIn);
  // The first load stored a count of 0 and the background raises it to 1. As the list is still
  // loading, the stored 0 is kept. Once the page arrives, 1 > 0 marks the list as stale and it is
  // reloaded.
  act(() => enter('background'));
  act(() => enter('active'));
  // Drops the loads made so far, including the one repeated on return to the foreground.
  asked();
  await dispatch(page(DocType.MyDocs));
  expect(asked()).toEqual([load('refetch', { tab: 'MY_DOCUMENT' })]);
});

it.each([
  ['of the Zurava', {}, { orgId: 'o', tab: 'MY_DOCUMENT' }, 'next'],
  ['of the open folder', { folder: true }, { folderId: 'f' }, ''],
])(
  'requests the next page, if there is one, and reloads the list %s',
  async (_name, { folder }: { folder?: boolean }, list, cursor) => {
    const { result, dispatch, asked } = start();
    // The page belongs to the personal documents list, so only that case has a next page to
    // request; the folder case expects none.
    await dispatch(setFinishedSetZurava(true), signIn, setOrgSelect({ org: harbor }), page(DocType.MyDocs));
    if (folder) await dispatch(updateFolderInfo({ _id: 'f' }), setCurrentScreen('folder_document_list'));
    asked();
    act(() => result.current.handleFetchMore());
    expect(asked()).toEqual(cursor ? [load('fetchMore', list, { cursor })] : []);
    act(() => result.current.onRefresh());
    expect(asked()).toEqual([load('refetch', list)]);
  },
);

it('selects another Zurava when the user is removed from this one', async () => {
  const { store, result, dispatch } = start();
  await dispatch(
    setTab(DocumentFilterTypes.Zurava),
    setFinishedSetZurava(true),
    signIn,
    setOrganizations([harbor, quay]),
    setOrgSelect({ org: harbor }),
  );
  // Removing "harbor" leaves [quay], whose first entry becomes the selection. Removing "quay" then
  // leaves an empty list, and so no selection.
  act(() => result.current.onRefreshOrgAfterBeRemoved('harbor'));
  expect(store.getState().authentication.organizationSelect).toEqual(quay);
  expect(store.getState().organization.organizations).toEqual([quay]);
  act(() => result.current.onRefreshOrgAfterBeRemoved('quay'));
  expect(store.getState().authentication.organizationSelect).toBeUndefined();
});
