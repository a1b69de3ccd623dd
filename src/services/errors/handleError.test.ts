/*
 * Checks whether an error reaches the user as an alert, as a toast, through a callback or not at
 * all, and how often it is reported. Errors are built in the shapes of the GraphQL client and of
 * REST requests, so that they run through the real `extractError`. The alert and the reporter are
 * replaced by spies before each test, and the store is a fake whose `app` state a test can swap.
 */
import { AxiosError } from 'axios';
import { ConnectionFailure } from '@/platform/basics/fetchWithTimeout';
import { errorReporter } from '@/platform/telemetry/errorReporter';
import { initialState } from '@/state/app/appSlice';
import type { RootState } from '@/state/rootReducer';
import { AlertService } from '../dialogs/alertService';
import { ToastService } from '../dialogs/toastService';
import { setStoreAccess } from '../storeAccess';
import { handleError, handleErrorLimitAndOverSize } from './handleError';

/**
 * The code and status sit in `extensions` but the text beside them, which is where `extractError`
 * looks for each.
 */
const graphql = (code: string, statusCode: number, message = '') => ({
  errors: [{ message, extensions: { code, statusCode } }],
});
/**
 * Once there is a `response`, only its data counts, so the outer text is never shown. `rest({})`
 * therefore yields an empty message, code 0 and status 0.
 */
const rest = (data: object) => ({ message: 'Request failed', response: { data } });

/**
 * `getState` reads this variable on each call, so assigning a new state takes effect without
 * another `setStoreAccess`.
 */
let app = initialState;
setStoreAccess({ getState: () => ({ app, authentication: {} }) as RootState, dispatch: jest.fn() });

let shown: jest.SpyInstance;
let reported: jest.SpyInstance;

beforeEach(() => {
  shown = jest.spyOn(AlertService, 'show').mockImplementation();
  reported = jest.spyOn(errorReporter, 'captureException').mockImplementation();
});

afterEach(() => jest.restoreAllMocks());

// The text is chosen in the order custom message, table entry for the code, message of the
// service, general text. In the REST case the inner error wins over the outer message, and its
// code selects the table entry. The last case has status 0 and gets an alert only because of its
// custom message.
test.each([
  ['a known code', { error: graphql('document_not_found', 404) }, 'Document not found.'],
  ['an unknown code', { error: graphql('new_code', 400, 'Said by the service') }, 'Said by the service'],
  ['an error without a text', { error: graphql('new_code', 400) }, 'Something went wrong.'],
  [
    'an error of a REST request',
    { error: rest({ message: 'outer', error: { message: 'inner', code: 'no_permission', statusCode: 403 } }) },
    "You don't have permission to do this action.",
  ],
  [
    'an error with a text of the caller',
    { error: graphql('no_permission', 403), customMessage: 'Not removed' },
    'Not removed',
  ],
  ['an error in the app itself', { error: new Error('cancelled by the page'), customMessage: 'Not read' }, 'Not read'],
])('shows an error message for %s', (_, options, content) => {
  handleError(options);
  expect(shown).toHaveBeenCalledWith(expect.objectContaining({ title: 'Error', content }));
  expect(reported).toHaveBeenCalledTimes(1);
});

// These cases avoid the alert for different reasons. A lost connection does so despite its custom
// message, and the gateway page has neither a status nor a custom message. The cloud drive's 403
// is a code, not a `statusCode`, so the status stays 0. Every case must still be reported once.
test.each([
  ['a lost connection', { error: new ConnectionFailure(), customMessage: 'Not saved' }],
  [
    'a connection lost during an upload',
    { error: new AxiosError('Network Error', 'ERR_NETWORK'), customMessage: 'Not saved' },
  ],
  ['a gateway page', { error: rest({}) }],
  ['a numeric code of a cloud drive', { error: rest({ error: { code: 403, message: 'No' } }) }],
  ['a restricted IP address', { error: graphql('invalid_ip_address', 403) }],
  ['an error that the caller only logs', { error: graphql('no_permission', 403), displayAlert: false }],
])('shows no error message for %s', (_, options) => {
  handleError(options);
  expect(shown).not.toHaveBeenCalled();
  expect(reported).toHaveBeenCalledTimes(1);
});

// The last two columns are the connection state and the expected number of toasts.
test.each([
  ['a lost connection', { error: new ConnectionFailure() }, true, 1],
  ['a gateway page', { error: rest({}) }, true, 1],
  ['an error without a code', { error: { errors: [{ message: 'Technical' }] } }, true, 1],
  ['a lost connection while offline', { error: new ConnectionFailure() }, false, 0],
  ['background work', { error: new ConnectionFailure(), displayAlert: false }, true, 0],
  ['a list that shows its failure', { error: new ConnectionFailure(), showsLostResponse: false }, true, 0],
])('shows a toast if there is no usable response, except for quiet requests: %s', (_, options, isConnected, toasts) => {
  app = { ...initialState, isConnected };
  const toast = jest.spyOn(ToastService, 'error').mockImplementation();
  handleError(options);
  expect(toast).toHaveBeenCalledTimes(toasts);
  // `restoreAllMocks` resets spies only, so the shared state is put back here for the next case.
  app = initialState;
});

// The first error names the limit in its code, the second only in its message; both must give the
// same text and no alert.
test('passes a reached daily limit to the caller, even if only the message names it', () => {
  const onFail = jest.fn();
  handleErrorLimitAndOverSize({ error: graphql('too_many_requests', 429), onFail });
  handleErrorLimitAndOverSize({ error: new Error('too_many_requests'), onFail });
  expect(onFail.mock.calls).toEqual(
    Array(2).fill(['Your requests reached the daily limit. Please try again tomorrow.']),
  );
  expect(shown).not.toHaveBeenCalled();
});
