/*
 * Runs the real GraphQL client against a fake `fetch` and checks its headers, the clean-up of
 * responses, the recognition of errors, the timeout, the notices, the session check and the
 * breadcrumbs. The store is a fake, too: tests replace `session` to act as a guest or a user, and
 * `dispatch` only records its calls. `global.fetch` is assigned directly and not restored between
 * tests, so each test sets its own before the first request.
 */
import { gql } from '@apollo/client';
import { errorReporter } from '@/platform/telemetry/errorReporter';
import { initialState as app } from '@/state/app/appSlice';
import { initialState as authentication } from '@/state/authentication/authenticationSlice';
import type { RootState } from '@/state/rootReducer';
import { AccessRestrictionService } from '../dialogs/accessRestrictionService';
import { ModalInternalErrorService } from '../dialogs/modalInternalErrorService';
import { extractError } from '../errors/extractError';
import { responseStatusOf } from '../errors/responseStatus';
import { setStoreAccess } from '../storeAccess';
import { client, clientCustomHeader } from './graphqlClient';

/**
 * Acts as the session check: the notice about an internal error is expected for this query but not
 * for `GET_ME`.
 */
const VERIFY_TOKEN = gql`
  query verifyToken($token: String) {
    verifyToken(token: $token) {
      name
    }
  }
`;
const GET_ME = gql`
  query getMe {
    getMe {
      name
    }
  }
`;

/**
 * Read anew on each `getState` call, so a test can change the session between two requests.
 */
let session = authentication;
const dispatch = jest.fn();
setStoreAccess({ getState: () => ({ app, authentication: session }) as RootState, dispatch });

/**
 * Creates a new `Response` for each call, because a body can be read only once and some tests send
 * several requests.
 */
const answer = (body: string, status = 200) => jest.fn(async () => new Response(body, { status }));

/**
 * Looks at the first request only. A header that wasn't sent becomes undefined, which `toEqual`
 * treats like a missing field.
 */
const sentHeaders = (fetch: jest.Mock) => {
  const { headers } = fetch.mock.calls[0][1];
  return Object.fromEntries(['authorization', 'refreshtoken', 'x-mb', 'x-mobile'].map((name) => [name, headers[name]]));
};

const ask = (asked = client, query = GET_ME) => asked.query({ query });

/**
 * Sends the status twice, as the HTTP status and in the error's extensions, where `extractError`
 * finds it.
 */
const refuse = (code: string, statusCode: number) =>
  answer(
    JSON.stringify({ data: null, errors: [{ message: 'Refused', extensions: { code, statusCode } }] }),
    statusCode,
  );

beforeEach(() => {
  session = { ...authentication, xmb: 'mb' };
  jest.spyOn(errorReporter, 'captureException').mockImplementation();
});

afterEach(() => jest.restoreAllMocks());

// Without a token the header is still sent, but empty, and not as a bare "Bearer ". Each token is
// handled independently of the other.
test.each([
  ['a guest', {}, { authorization: '', refreshtoken: '' }],
  ['a session', { accessToken: 'a', refreshToken: 'r' }, { authorization: 'Bearer a', refreshtoken: 'Bearer r' }],
  ['a refresh token alone', { refreshToken: 'r' }, { authorization: '', refreshtoken: 'Bearer r' }],
])('sends the headers of %s', async (_, tokens, headers) => {
  session = { ...session, ...tokens };
  global.fetch = answer('{"data":{"getMe":{"name":"Ada"}}}');
  expect((await ask()).data).toEqual({ getMe: { name: 'Ada' } });
  expect(sentHeaders(global.fetch as jest.Mock)).toEqual({ ...headers, 'x-mb': 'mb', 'x-mobile': 'mobile' });
});

// A name of 1000 characters comes back with its first 300.
test('truncates names that would block a list', async () => {
  global.fetch = answer(JSON.stringify({ data: { getMe: { name: 'A'.repeat(1000) } } }));
  expect((await ask()).data).toEqual({ getMe: { name: 'A'.repeat(300) } });
});

// With the third argument true, both token headers are absent even though the session has tokens;
// a guest of the normal client sends them empty.
test('omits the tokens in a one-time client on request', async () => {
  session = { ...session, accessToken: 'a', refreshToken: 'r' };
  global.fetch = answer('{"data":{"getMe":{"name":"Ada"}}}');
  await ask(clientCustomHeader('', '', true));
  expect(sentHeaders(global.fetch as jest.Mock)).toEqual({ 'x-mb': 'mb', 'x-mobile': 'mobile' });
});

// `extractError` reports the failure as well, so the count of one also shows that the same error
// isn't recorded twice.
test('returns the error code of the server for any HTTP status, and reports it once', async () => {
  global.fetch = refuse('document_not_found', 404);
  const failure = await ask().catch(extractError);
  expect(failure).toEqual({ message: 'Refused', code: 'document_not_found', statusCode: 404 });
  expect(errorReporter.captureException).toHaveBeenCalledWith(
    new Error('OperationName: getMe\nCode: document_not_found\nStatusCode: 404\nMessage: Refused'),
  );
  expect(errorReporter.captureException).toHaveBeenCalledTimes(1);
});

// The numbers are the HTTP status and the expected result. An `errors` list takes precedence over
// the HTTP status, so the second case gives the default 400 instead of 403. The sign-in page has
// status 200, which is below 400 and counts as no response. None of the bodies contains a
// `statusCode`, hence the 0 from `extractError`.
test.each([
  ['a rejection as an HTML page', '<html>Forbidden</html>', 403, 403],
  ['a rejection without a status of its own', '{"errors":[{"message":"Refused","extensions":{}}]}', 403, 400],
  ['a gateway error', '<html>Bad gateway</html>', 502, 502],
  ["a hotspot's sign-in page", '<html>Welcome</html>', 200, 0],
])('recognizes %s', async (_, body, status, expected) => {
  global.fetch = answer(body, status);
  const error = await ask().catch((failure) => failure);
  expect(responseStatusOf(error)).toBe(expected);
  expect(extractError(error)).toMatchObject({ statusCode: 0 });
});

// `toStrictEqual` is needed here, since `toEqual` wouldn't notice if the fields were dropped
// instead of set to undefined.
test('returns null as undefined, and keeps the field', async () => {
  global.fetch = answer('{"data":{"getMe":{"name":null,"list":[{"a":null}]}}}');
  expect((await ask()).data).toStrictEqual({ getMe: { name: undefined, list: [{ a: undefined }] } });
});

test('ends a request without a response after a minute', async () => {
  jest.useFakeTimers();
  // This request never settles by itself and rejects only when the client aborts its signal.
  global.fetch = jest.fn(
    (_, { signal }) => new Promise((_resolve, reject) => signal.addEventListener('abort', () => reject(signal.reason))),
  ) as jest.Mock;
  // The handler is attached before the clock moves, so the rejection is already handled when it
  // occurs.
  const failure = ask().catch((error) => error.message);
  await jest.advanceTimersByTimeAsync(60000);
  expect(await failure).toBe('Network request failed');
  jest.useRealTimers();
});

// The guest's rejection is reported without a notice. For the known user it is the other way
// round, so the number of reports stays at one after the second request.
test('shows the notice about a rejected IP address only to a known user', async () => {
  const notice = jest.spyOn(AccessRestrictionService, 'show').mockImplementation();
  global.fetch = refuse('invalid_ip_address', 403);
  await ask().catch(() => {});
  expect(notice).not.toHaveBeenCalled();
  expect(errorReporter.captureException).toHaveBeenCalledTimes(1);
  session = { ...session, currentUser: { email: 'ada@example.com' } };
  await ask().catch(() => {});
  expect(notice).toHaveBeenCalledTimes(1);
  expect(errorReporter.captureException).toHaveBeenCalledTimes(1);
});

test('shows the notice about an internal error only if the session check of a user fails', async () => {
  const notice = jest.spyOn(ModalInternalErrorService, 'show').mockImplementation();
  global.fetch = refuse('internal', 500);
  await ask().catch(() => {});
  expect(notice).not.toHaveBeenCalled();
  // Only the second pass has an access token, so of the two failed session checks just one may
  // show the notice.
  for (const accessToken of ['', 'a']) {
    session = { ...session, accessToken };
    await ask(client, VERIFY_TOKEN).catch(() => {});
  }
  expect(notice).toHaveBeenCalledTimes(1);
});

// The first rejection, at 100 s, triggers a check. At 129 s only 29 s have passed, so there is
// none, but a renewed refresh token at the same moment is checked at once. At 160 s, 31 s after
// that check, the same token is checked again.
test('checks a session at most every 30 seconds if requests are rejected, but a renewed one at once', async () => {
  const clock = jest.spyOn(performance, 'now');
  global.fetch = refuse('unauthorized', 401);
  const checks = [];
  for (const [time, refreshToken] of [
    [100_000, 'r'],
    [129_000, 'r'],
    [129_000, 'renewed'],
    [160_000, 'renewed'],
  ] as const) {
    clock.mockReturnValue(time);
    session = { ...session, refreshToken, fetchTokenSuccess: true };
    // Cleared in each step, so that the recorded number belongs to this request alone.
    dispatch.mockClear();
    await ask().catch(() => {});
    checks.push(dispatch.mock.calls.length);
  }
  expect(checks).toEqual([1, 0, 1, 1]);
});

// The variable's name stays in the breadcrumb, but its value is replaced by an empty string.
test('logs operations for error reports without credentials', async () => {
  const trail = jest.spyOn(errorReporter, 'addBreadcrumb').mockImplementation();
  global.fetch = answer('{"data":{"verifyToken":{"name":"Ada"}}}');
  await client.query({ query: VERIFY_TOKEN, variables: { token: 'hidden' } });
  expect(trail).toHaveBeenCalledWith(
    expect.objectContaining({ message: 'verifyToken', data: expect.objectContaining({ variables: { token: '' } }) }),
  );
});
