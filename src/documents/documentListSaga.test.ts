/*
 * Checks that lists of documents stay correct when requests overlap, fail or are overtaken by
 * other events. The tests hold responses back and release them in a chosen order, then compare the
 * ids in the store and the loading flags. Requests are built from the current state, as in the
 * app, so a change of workspace affects the next one.
 */
import { changeStatusConnected } from '@/state/app/appSlice';
import { setOrgSelect } from '@/state/authentication/authenticationSlice';
import { DocType, FetchType } from '@/state/document/documentEnums';
import {
  addDocsListAfterUpload,
  type DocumentListRequest,
  fetchDocument,
  removeDocumentsFromList,
  updateDocsList,
} from '@/state/document/documentSlice';
import { FakeService, flushPromises, graphqlError, startFeature } from '../../jest/featureStore';
import { buildDocumentListRequest } from './documentListRequest';
import { documentListSagas } from './documentListSaga';

const service = new FakeService();
const page = (...ids: string[]) => ({ getDocuments: { documents: ids.map((_id) => ({ _id, name: _id })) } });

/** Creates a response that is held back until `release` is called. */
const later = (answer: object) => {
  // The promise runs its function at once, so the resolving `release` has replaced this empty one
  // before `later` returns.
  let release = () => {};
  const held = new Promise((resolve) => {
    release = () => resolve(answer);
  });
  return { answer: () => held, release: () => release() };
};

const start = async () => {
  const store = await startFeature(documentListSagas);
  // `docType` names the tab. A search key sends the results to the separate search list instead,
  // even if the tab stays the same.
  const ask = (docType: DocType, searchKey = '', fetchBehavior: FetchType = FetchType.Fetch) => {
    const request = buildDocumentListRequest(store.getState());
    const input = { ...request, query: { ...request.query, searchKey } };
    store.dispatch(fetchDocument({ docType, fetchBehavior, input }));
  };
  const shown = (docType: DocType) => store.getState().document[docType].documents.map(({ _id }) => _id);
  return { store, ask, shown };
};

it('keeps loading the first page of a tab while the user searches', async () => {
  const { store, ask, shown } = await start();
  const tab = later(page('a'));
  service.respondWith({
    // The search is recognised by its key and answered at once, while the request for the tab
    // stays open until it is released.
    getDocuments: ({ input }) => (JSON.stringify(input).includes('plan') ? page('b') : tab.answer()),
  });
  ask(DocType.MyDocs);
  ask(DocType.MyDocs, 'plan');
  await flushPromises();
  expect(shown(DocType.SearchDocs)).toEqual(['b']);
  // The two requests have separate flags, so the finished search must not end the loading of the
  // tab.
  expect(store.getState().document).toMatchObject({ loadingList: true, loadingSearch: false });
  tab.release();
  await flushPromises();
  expect(shown(DocType.MyDocs)).toEqual(['a']);
  expect(store.getState().document.loadingList).toBe(false);
});

it('shows only the latest response for a list, and loads until all lists have arrived', async () => {
  const { store, ask, shown } = await start();
  const [older, newer, other] = [later(page('old')), later(page('new')), later(page('shared'))];
  // Three answers serve four dispatches. For the shared list to receive the third one, just two of
  // the three requests for the user's own documents may reach the service.
  const answers = [older, newer, other];
  service.respondWith({ getDocuments: () => answers.shift()?.answer() });
  ask(DocType.MyDocs, '', FetchType.ReFetch);
  ask(DocType.MyDocs);
  ask(DocType.MyDocs);
  ask(DocType.SharedDocs);
  newer.release();
  await flushPromises();
  // The latest response has arrived, but the shared list is still on its way.
  expect(store.getState().document.loadingList).toBe(true);
  // Released after the newer response, so it would replace `new` with `old` if it were still
  // accepted.
  older.release();
  other.release();
  await flushPromises();
  expect([shown(DocType.MyDocs), shown(DocType.SharedDocs)]).toEqual([['new'], ['shared']]);
  expect(store.getState().document.loadingList).toBe(false);
});

it('keeps live updates that arrive before the response for a list', async () => {
  const { store, ask, shown } = await start();
  const old = later(page('a', 'b'));
  service.respondWith({ getDocuments: old.answer });
  ask(DocType.MyDocs);
  // The pending response still contains `a`, as it would if the server had answered before the
  // deletion.
  store.dispatch(removeDocumentsFromList({ documentIds: ['a'], docType: DocType.MyDocs }));
  store.dispatch(updateDocsList({ type: 'add', params: { _id: 'c' }, docType: DocType.MyDocs }));
  store.dispatch(addDocsListAfterUpload({ docs: [{ _id: 'd', name: 'd' }], docType: DocType.MyDocs }));
  old.release();
  await flushPromises();
  // The two additions stay in front, the latest first, and `a` doesn't come back with the
  // response.
  expect(shown(DocType.MyDocs)).toEqual(['d', 'c', 'b']);
});

it('discards the documents of a workspace that the user has left', async () => {
  const { store, ask, shown } = await start();
  const personal = later(page('mine'));
  service.respondWith({ getDocuments: personal.answer, getOrganizationDocuments: page('ours') });
  ask(DocType.MyDocs);
  // Switches to an organization while the personal list is still being loaded.
  store.dispatch(setOrgSelect({ org: { organization: { _id: 'o', name: 'Harbor' } } }));
  personal.release();
  await flushPromises();
  expect(shown(DocType.MyDocs)).toEqual([]);
  // The discarded response must not mark the list as loaded either, as nothing has been loaded for
  // the new workspace.
  expect(store.getState().document.myDocs.hasFirstLoaded).toBe(false);
  ask(DocType.MyDocs);
  await flushPromises();
  expect(shown(DocType.MyDocs)).toEqual(['ours']);
  expect(service.variablesOf('getOrganizationDocuments')).toEqual([
    { input: expect.objectContaining({ orgId: 'o', tab: 'MY_DOCUMENT' }) },
  ]);
});

it('stops loading after a failure or without a connection', async () => {
  const { store, ask } = await start();
  service.respondWith({ getDocuments: graphqlError('bad_request') });
  ask(DocType.MyDocs, '', FetchType.ReFetch);
  // A refresh has a flag of its own, apart from the `loadingList` of a first load.
  expect(store.getState().document.loadingRefreshList).toBe(true);
  await flushPromises();
  expect(store.getState().document).toMatchObject({ loadingRefreshList: false, myDocs: { hasFirstLoaded: false } });

  const count = service.calls.length;
  store.dispatch(changeStatusConnected({ connected: false }));
  ask(DocType.MyDocs);
  await flushPromises();
  // Without a connection no request is sent, and yet the loading flag has to be cleared.
  expect(service.calls).toHaveLength(count);
  expect(store.getState().document.loadingList).toBe(false);
});

// The same two requests are started in both orders and have to give the same list.
it.each([
  [FetchType.FetchMore, FetchType.ReFetch],
  [FetchType.ReFetch, FetchType.FetchMore],
])('completes "%s" before "%s", so that no document is missing', async (...behaviors) => {
  const { store, shown } = await start();
  const stored = ['a', 'b', 'c'];
  service.respondWith({
    getDocuments: async ({ input }) => {
      const { cursor, minimumQuantity } = (input as DocumentListRequest).query;
      // Without a cursor, `indexOf` gives -1, so the page starts at 0. After `new` has been added,
      // the cursor `a` is at 1 and the page starts at 2, with `b`.
      const first = stored.indexOf(cursor ?? '') + 1;
      const ids = stored.slice(first, first + minimumQuantity);
      return { getDocuments: { ...page(...ids).getDocuments, cursor: ids.at(-1), hasNextPage: true } };
    },
  });
  const ask = (fetchBehavior: FetchType, cursor?: string) => {
    const request = buildDocumentListRequest(store.getState());
    const input = { ...request, query: { minimumQuantity: 1, searchKey: '', cursor } };
    store.dispatch(fetchDocument({ docType: DocType.MyDocs, fetchBehavior, input }));
  };
  ask(FetchType.Fetch);
  await flushPromises();
  // Shifts the server's list by one, so a cursor taken earlier no longer fits a refreshed first
  // page.
  stored.unshift('new');
  for (const behavior of behaviors) ask(behavior, behavior === FetchType.FetchMore ? 'a' : undefined);
  await flushPromises();
  // If the refresh comes first, the list is `new`, and the next page must start after `new`: the
  // cursor `a` passed above would give `b` and skip `a`. If the next page comes first, the list is
  // `a, b`, and the refresh has to ask for two documents, not the one in its input, to get `new,
  // a`.
  expect(shown(DocType.MyDocs)).toEqual(['new', 'a']);
  expect(store.getState().document).toMatchObject({ loadingListFetchMore: false, loadingRefreshList: false });
});
