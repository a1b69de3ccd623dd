/*
 * Runs the change sagas on a fresh store that holds two documents, `a` and `b`, and a fake service
 * whose answers are set by operation name. A test sets the answers, dispatches a slice action and
 * then checks the list, the messages, the socket events and the requests. Checks made before
 * `flushPromises` see the state that is shown while the server is still being asked, and checks
 * after it see the outcome. The service and the spies are shared, so what they recorded must not
 * leak from one test into the next.
 */
import { ConnectionFailure } from '@/platform/basics/fetchWithTimeout';
import { AlertService } from '@/services/dialogs/alertService';
import { ToastService } from '@/services/dialogs/toastService';
import { DocType, FetchType } from '@/state/document/documentEnums';
import * as slice from '@/state/document/documentSlice';
import { FakeService, flushPromises, graphqlError, startFeature, user } from '../../jest/featureStore';
import { documentChangeSagas } from './documentChangeSaga';

const service = new FakeService();
const alert = jest.spyOn(AlertService, 'show').mockImplementation();
const error = jest.spyOn(ToastService, 'error');

const done = { message: 'OK', statusCode: 200 };
const refused = { message: 'Not today', statusCode: 500 };
const TRY_AGAIN = 'Something went wrong. Please try again!';

const start = async () => {
  const store = await startFeature(documentChangeSagas);
  const input = ['a', 'b'].map((_id) => ({ _id, name: `${_id}.pdf`, mimeType: 'application/pdf' }));
  const page = { input, cursor: '', hasNextPage: false, fetchBehavior: FetchType.Fetch, docType: DocType.MyDocs };
  store.dispatch(slice.setDocsList(page));
  // Reads the store again on each call, so a check sees the current list and not the one from the
  // start of the test.
  const documents = () => store.getState().document.myDocs.documents;
  return { store, documents };
};

beforeEach(() => {
  jest.clearAllMocks();
  service.emitted.length = 0;
  // The saga reads the stars on the server before it toggles. An empty list means that the star is
  // not set there yet, so a new star leads to a request.
  service.respondWith({ document: { document: { _id: 'a', listUserStar: [] } } });
});

/**
 * `clientId` is the id that the saga looks for in `listUserStar`, so it must match the `me` in the
 * answers below.
 */
const star = (documentId: string, isStarred = true) => ({
  id: user._id,
  clientId: user._id,
  documentId,
  docType: DocType.MyDocs,
  isStarred,
});

describe('a star', () => {
  // The columns are the rule, the server's answer, the stars that remain, and the error message,
  // if one is expected.
  it.each([
    ['stays if the server accepts it', done, ['me'], undefined],
    ['is removed if the server rejects it', refused, [], 'Not today'],
    ['is removed if the server rejects it without a message', { ...refused, message: '' }, [], TRY_AGAIN],
    ['is removed if the response has no status code', { message: '', statusCode: null }, [], TRY_AGAIN],
  ])('%s', async (_rule, starDocument, stars, message) => {
    const { store, documents } = await start();
    service.respondWith({ starDocument: { starDocument } });
    store.dispatch(slice.updateDocumentStar(star('a')));
    // No promise has been awaited since the dispatch, so this star is shown before the server has
    // answered.
    expect(documents()[0].listUserStar).toEqual(['me']);
    await flushPromises();
    expect(documents()[0].listUserStar).toEqual(stars);
    expect(error.mock.calls).toEqual(message ? [[{ msg: message }]] : []);
    // The event goes out as soon as a response arrives and before its status is checked, so the
    // rejected cases expect it too.
    expect(service.emitted).toEqual([['updateDocument', { type: 'star', roomId: 'a' }]]);
  });

  it('is removed if it is rejected, without affecting another star', async () => {
    const { store, documents } = await start();
    service.respondWith({
      // The quotes make this match the id `a` as a whole value and not the letter in some other
      // word of the input. Only the star for `a` fails.
      starDocument: ({ input }) =>
        JSON.stringify(input).includes('"a"') ? graphqlError('forbidden_resource') : { starDocument: done },
    });
    store.dispatch(slice.updateDocumentStar(star('a')));
    store.dispatch(slice.updateDocumentStar(star('b')));
    await flushPromises();
    expect(documents().map(({ listUserStar }) => listUserStar)).toEqual([[], ['me']]);
    // An error thrown by GraphQL is reported as an alert, unlike a refusal in the response, which
    // is a toast. One alert means that `b` caused none.
    expect(alert).toHaveBeenCalledTimes(1);
  });

  // The server can only toggle stars, so a request too many would undo it.
  it.each([
    ['on another device', [['me']], 0],
    ['by a request without a response', [[], ['me']], 1],
    ['not at all', [[], []], 2],
  ])('is only sent if the server has not set it yet: set %s', async (_outcome, stars, times) => {
    const { store, documents } = await start();
    service.calls.length = 0;
    // The first toggle gets no response and the second one is accepted. Each look at the document
    // takes one entry of `stars`: with `[], ['me']`, the star is missing, the toggle fails, the
    // next look finds the star, and one request was enough. With `[], []` the second look finds
    // nothing, so a second toggle follows.
    const answers = [new TypeError('Failed to fetch'), { starDocument: done }];
    service.respondWith({
      starDocument: () => answers.shift(),
      document: () => ({ document: { _id: 'a', listUserStar: stars.shift() } }),
    });
    jest.useFakeTimers();
    store.dispatch(slice.updateDocumentStar(star('a')));
    // Skips the pause before the retry, and lets pending promises continue while the timers
    // advance.
    await jest.advanceTimersByTimeAsync(1000);
    // Comes before the checks, so that a failing check doesn't leave fake timers to the next test.
    jest.useRealTimers();
    expect(documents()[0].listUserStar).toEqual(['me']);
    expect(service.variablesOf('starDocument')).toHaveLength(times);
  });

  it('is not toggled again if it was rejected and removed meanwhile', async () => {
    const { store, documents } = await start();
    service.calls.length = 0;
    service.respondWith({ starDocument: { starDocument: refused } });
    store.dispatch(slice.updateDocumentStar(star('a')));
    // Dispatched before the first star has been answered. That star is refused, so the server has
    // none when the removal's turn comes, and a toggle would set it instead of removing it.
    store.dispatch(slice.updateDocumentStar(star('a', false)));
    await flushPromises();
    expect(documents()[0].listUserStar).toEqual([]);
    expect(service.variablesOf('starDocument')).toHaveLength(1);
  });
});

it('renames a document at once, and restores the old name if the server rejects it', async () => {
  const { store, documents } = await start();
  const callBackSuccess = jest.fn();
  const rename = (newDocumentName: string, oldName: string) =>
    slice.renameDocument({
      documentId: 'a',
      newDocumentName,
      oldName,
      mimeType: 'application/pdf',
      docType: DocType.MyDocs,
      callBackSuccess,
    });
  service.respondWith({ renameDocument: { renameDocument: done } });
  store.dispatch(rename('Plan 2.1', 'a'));
  await flushPromises();
  // The dot in `Plan 2.1` is not taken for the start of an extension: `.pdf` is still added for
  // the server, while the socket event below carries the bare name.
  expect(service.variablesOf('renameDocument')).toEqual([
    { input: { documentId: 'a', newDocumentName: 'Plan 2.1.pdf' } },
  ]);
  expect(service.emitted).toEqual([['updateDocument', { roomId: 'a', name: 'Plan 2.1', type: 'rename' }]]);
  expect(callBackSuccess).toHaveBeenCalledTimes(1);

  service.respondWith({ renameDocument: { renameDocument: refused } });
  store.dispatch(rename('Budget', 'Plan 2.1'));
  expect(documents()[0].name).toBe('Budget.pdf');
  await flushPromises();
  // `oldName` is passed without an extension, yet the restored name has one again, because
  // restoring goes through the same action as renaming.
  expect(documents()[0].name).toBe('Plan 2.1.pdf');
  // Still the one call from the accepted rename: a refused one must not report success.
  expect(callBackSuccess).toHaveBeenCalledTimes(1);
});

describe('deleting', () => {
  it.each([
    [['a'], 'deleteDocument', { documentId: 'a' }, ['b']],
    [['a', 'b'], 'deleteMultipleDocument', { documentIds: ['a', 'b'] }, []],
  ])('removes %j from the list only after the server has deleted them', async (listDocIds, operation, input, left) => {
    const { store, documents } = await start();
    const callbackSuccess = jest.fn();
    // The same action is dispatched twice, first to be refused and then to be accepted.
    const deletion = slice.deleteDocumentList({
      listDocIds,
      clientId: 'o',
      docType: DocType.MyDocs,
      orgName: 'Harbor',
      callbackSuccess,
    });
    service.respondWith({ [operation]: { [operation]: refused } });
    store.dispatch(deletion);
    expect(store.getState().app.loading).toBe(true);
    await flushPromises();
    expect(documents()).toHaveLength(2);
    // The general text is expected here although the refusal carries a message of its own.
    expect(error).toHaveBeenCalledWith({ msg: TRY_AGAIN });
    expect(callbackSuccess).not.toHaveBeenCalled();

    // Some servers send this response without a status code.
    service.respondWith({ [operation]: { [operation]: { ...done, statusCode: null } } });
    store.dispatch(deletion);
    await flushPromises();
    expect(documents().map(({ _id }) => _id)).toEqual(left);
    // A non-empty `orgName` makes the kind `org`. The last argument tells whether more than one
    // document was deleted.
    expect(callbackSuccess).toHaveBeenCalledWith('org', 'Harbor', listDocIds.length > 1);
    // Takes the latest request, as the refused one was recorded before it.
    expect(service.variablesOf(operation).at(-1)).toEqual({ input: { clientId: 'o', ...input } });
    expect(store.getState().app.loading).toBe(false);
  });

  // With a single id, the error proves that the document is gone. With two, it doesn't tell which
  // of them still exists, so both stay in the list.
  it.each([
    ['removes a single document', ['a'], 'deleteDocument', ['b']],
    ['keeps several documents', ['a', 'b'], 'deleteMultipleDocument', ['a', 'b']],
  ])('%s reported as already deleted', async (_what, listDocIds, operation, left) => {
    const { store, documents } = await start();
    service.respondWith({ [operation]: graphqlError('document_has_been_deleted') });
    store.dispatch(slice.deleteDocumentList({ listDocIds, docType: DocType.MyDocs, isNotify: false }));
    await flushPromises();
    expect(documents().map(({ _id }) => _id)).toEqual(left);
  });
});

it('warns that a form may exist if no response arrives, and sends no second request', async () => {
  const { store } = await start();
  // Stands for a request that may have reached the server although its response never came back.
  service.respondWith({ createPDFForm: new ConnectionFailure() });
  store.dispatch(slice.createDocumentByTemplateId({ remoteId: 'r', from: 'f', source: 's3' }));
  await flushPromises();
  expect(service.variablesOf('createPDFForm')).toHaveLength(1);
  expect(error).toHaveBeenCalledWith({ msg: expect.stringContaining('may have been created') });
});
