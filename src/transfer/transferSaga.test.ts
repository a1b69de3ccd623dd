/*
 * Tests the copy and move sagas through a real store: an action is dispatched, a fake answer comes
 * back, and the callbacks, toasts and alerts are checked. Copies with a file are answered by the
 * mocked REST client, and requests without one by the shared `FakeService`. The last group covers
 * a lost response, where a copy must not be repeated and a move may be repeated only after a
 * check.
 */
import { fileStore } from '@/platform/files/fileStore';
import { AlertService } from '@/services/dialogs/alertService';
import { ToastService } from '@/services/dialogs/toastService';
import { api } from '@/services/rest/restClient';
import { DocumentTypes } from '@/state/document/documentEnums';
import { duplicateDocument, moveDocuments } from '@/state/document/documentSlice';
import { NavigationService } from '@/state/navigation/navigationService';
import { FakeService, flushPromises, graphqlError, startFeature } from '../../jest/featureStore';
import { transferSagas } from './transferSaga';

/**
 * Shared by the tests, so its recorded calls add up. Tests that count requests empty `calls`
 * first.
 */
const service = new FakeService();
const alert = jest.spyOn(AlertService, 'show').mockImplementation();
/**
 * Spied on without a replacement, so the real toast code still runs.
 */
const success = jest.spyOn(ToastService, 'success');
const goBack = jest.spyOn(NavigationService, 'goBack').mockImplementation();
jest.spyOn(NavigationService, 'checkMatchScreen').mockImplementation((name) => name === 'make_a_copy');

const done = { message: 'OK', statusCode: 200 };
/**
 * A refusal that arrives as ordinary data, not as a GraphQL error. The saga must treat it as a
 * failure all the same.
 */
const refused = { message: 'Not today', statusCode: 500 };

// Clears the recorded calls but keeps the mock implementations set above.
beforeEach(() => jest.clearAllMocks());

const file = { uri: 'data:application/pdf;base64,', name: 'a.pdf', type: 'application/pdf' };
/**
 * The outer `data` is the body of the HTTP response, and `errors` is the GraphQL part inside it.
 */
const withErrors = (code: string) => ({
  data: { errors: [{ message: code, extensions: { code, statusCode: 400 } }] },
});

// The columns are the outcome, the answer, whether the copy succeeded, and the text expected in
// `onFail`.
it.each([
  ['created', { data: { data: { duplicateDocument: { _id: 'c' } } } }, true, undefined],
  [
    'over the daily limit',
    withErrors('too_many_requests'),
    false,
    'Your requests reached the daily limit. Please try again tomorrow.',
  ],
  ['rejected', withErrors('forbidden_resource'), false, undefined],
])('shows the result if a copy with its file is %s', async (_outcome, answer, isDone, limit) => {
  const store = await startFeature(transferSagas);
  // Replaces the reading of the file, so the test needs no real one.
  jest.spyOn(fileStore, 'toFormPart').mockResolvedValue(new Blob());
  jest.spyOn(api, 'post').mockResolvedValue(answer);
  const [onFail, closeAction] = [jest.fn(), jest.fn()];
  store.dispatch(
    duplicateDocument({
      params: {
        documentId: 'a',
        newDocumentData: { destinationType: 'PERSONAL', documentName: 'Copy', notifyUpload: false },
      },
      file,
      onFail,
      closeAction,
      customComponentToastMessage: 'Copied',
    }),
  );
  await flushPromises();
  expect(success).toHaveBeenCalledTimes(isDone ? 1 : 0);
  expect(goBack).toHaveBeenCalledTimes(isDone ? 1 : 0);
  // Only the daily limit is reported through `onFail`, once and with its own text.
  expect(onFail.mock.calls).toEqual(limit ? [[limit]] : []);
  // An alert is expected just for the 'rejected' row: the first row succeeds, and the limit is
  // already shown through `onFail`.
  expect(alert).toHaveBeenCalledTimes(isDone || limit ? 0 : 1);
  // Runs after success and failure alike, since the saga calls it in `finally`.
  expect(closeAction).toHaveBeenCalledTimes(1);
  expect(store.getState().document.loading).toBe(false);
});

// The numbers are the expected calls of the success, failure and missing-destination callbacks.
// The last one is 0 where a row leaves it out.
it.each([
  ['successful', { moveDocuments: done }, 1, 0],
  ['rejected with a status code', { moveDocuments: refused }, 0, 1],
  ['rejected with an error', graphqlError('forbidden_resource'), 0, 1],
  ['rejected because the destination is missing', graphqlError('not_found'), 0, 1, 1],
])('reports the result if a move is %s', async (_outcome, answer, successes, failures, missing = 0) => {
  const store = await startFeature(transferSagas);
  service.respondWith({ moveDocuments: answer });
  const [callBackSuccess, callBackFailure, onDestinationMissing] = [jest.fn(), jest.fn(), jest.fn()];
  const destinationType = DocumentTypes.Organization;
  const input = { documentIds: ['a'], destinationId: 'o', destinationType, isNotify: false };
  store.dispatch(moveDocuments({ input, callBackSuccess, callBackFailure, onDestinationMissing }));
  await flushPromises();
  expect(callBackSuccess).toHaveBeenCalledTimes(successes);
  expect(callBackFailure).toHaveBeenCalledTimes(failures);
  expect(onDestinationMissing).toHaveBeenCalledTimes(missing);
  // Looks at the last call, because earlier rows have left theirs in the service. The exact match
  // also shows that no `file` is sent.
  expect(service.variablesOf('moveDocuments').at(-1)).toEqual({ input });
});

describe('without a response', () => {
  // Stands for a request whose outcome is unknown: it may have reached the server before the
  // connection broke.
  const lost = new TypeError('Failed to fetch');
  const destinationType = DocumentTypes.Organization;

  it('warns that the copy may exist, and sends no second request', async () => {
    const store = await startFeature(transferSagas);
    service.calls.length = 0;
    service.respondWith({ duplicateDocument: lost });
    const newDocumentData = { destinationId: 'o', destinationType, documentName: 'Copy', notifyUpload: false };
    const onFail = jest.fn();
    store.dispatch(duplicateDocument({ params: { documentId: 'a', newDocumentData }, onFail }));
    await flushPromises();
    expect(onFail).toHaveBeenCalledWith(expect.stringContaining('may have been made'));
    // A second request could create a second copy.
    expect(service.variablesOf('duplicateDocument')).toHaveLength(1);
  });

  // The document is asked for after the first attempt. With `clientId` 'o' it is already at the
  // destination, so one request is enough; with 'p' it is not, so the move is sent again.
  it.each([
    ['already moved', 'o', 1],
    ['not moved', 'p', 2],
  ])('repeats a move only if the document has not moved: %s', async (_outcome, clientId, times) => {
    const store = await startFeature(transferSagas);
    service.calls.length = 0;
    // Taken one by one with `shift`: the first attempt gets no response, and a second one
    // succeeds.
    const answers = [lost, { moveDocuments: done }];
    service.respondWith({
      moveDocuments: () => answers.shift(),
      document: { document: { _id: 'a', documentType: destinationType, clientId } },
    });
    const callBackSuccess = jest.fn();
    // Switched on after the store has started, so that only the move runs on fake time.
    jest.useFakeTimers();
    store.dispatch(
      moveDocuments({ input: { documentIds: ['a'], destinationId: 'o', destinationType }, callBackSuccess }),
    );
    // Lets any wait before the second attempt pass without real delay.
    await jest.advanceTimersByTimeAsync(1000);
    jest.useRealTimers();
    // The user sees one success in both cases, whether or not the move was repeated.
    expect(callBackSuccess).toHaveBeenCalledTimes(1);
    expect(service.variablesOf('moveDocuments')).toHaveLength(times);
  });
});
