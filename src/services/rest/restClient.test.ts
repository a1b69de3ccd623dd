/*
 * Checks the API clients without a network: a fake adapter takes the place of axios's transport,
 * so the real interceptors run and the tests read what they made of the request. The session comes
 * from a fake store that `signIn` installs, and a cloud renewal is registered as a mock. Both are
 * module-wide and last until they are set again, so each test sets what it needs first.
 */
import type { InternalAxiosRequestConfig } from 'axios';
import { ConnectionFailure } from '@/platform/basics/fetchWithTimeout';
import { initialState as authentication } from '@/state/authentication/authenticationSlice';
import type { RootState } from '@/state/rootReducer';
import { setStoreAccess } from '../storeAccess';
import { setCloudRenewal } from './cloudTokens';
import { api, apiGoogleDrive } from './restClient';

/**
 * Lays the given fields over the slice's initial state. The interceptors read the state on each
 * request, so another call changes what the next request sends.
 */
const signIn = (session: object) =>
  setStoreAccess({
    getState: () => ({ authentication: { ...authentication, ...session } }) as RootState,
    dispatch: jest.fn(),
  });

/**
 * Returns the config it was given, as a real adapter does. The upload watch finds its entry by
 * that object.
 */
const adapter = jest.fn(async (config: InternalAxiosRequestConfig) => ({
  config,
  data: {},
  status: 200,
  statusText: '',
  headers: {},
}));

const sent = () => adapter.mock.lastCall?.[0].headers.toJSON();

test('sends the current session with every request', async () => {
  signIn({});
  await api.get('/any', { adapter });
  expect(sent()).toMatchObject({
    Authorization: 'Bearer',
    refreshToken: 'Bearer',
    cookie: 'accessToken=;refreshToken=',
    'x-mb': '',
    'x-mobile': 'mobile',
  });
  signIn({ accessToken: 'a', refreshToken: 'r', xmb: 'mb' });
  // Another base URL doesn't change the headers: the interceptor sets them for every request of
  // this client.
  await api.get('/any', { adapter, baseURL: 'http://elsewhere' });
  expect(sent()).toMatchObject({ Authorization: 'Bearer a', refreshToken: 'Bearer r', 'x-mb': 'mb' });
});

test.each([
  ['<!doctype html><p>Sign in to the hotspot</p>', false],
  ['https://storage.example/a.png', true],
])('accepts a text as a response, but not a web page: %s', async (data, isAccepted) => {
  signIn({});
  const answer = api.get('/any', { adapter: async (config) => ({ ...(await adapter(config)), data }) });
  // Only a `ConnectionFailure` counts as a refusal. Any other error gives true, so the first row
  // also checks the kind of error.
  expect(
    await answer.then(
      () => true,
      (error) => !(error instanceof ConnectionFailure),
    ),
  ).toBe(isAccepted);
});

test('renews a cloud token only if it has expired, and keeps the old one if that fails', async () => {
  // The first renewal succeeds and each later one fails, so the order of the requests below
  // matters.
  const renewal = jest.fn().mockResolvedValueOnce('new').mockRejectedValue(new Error('signed out'));
  setCloudRenewal('google', renewal);
  signIn({ googleAccessToken: 'old', googleTokenExpiration: Date.now() + 60000 });
  await apiGoogleDrive.get('/files', { adapter });
  expect(sent()).toMatchObject({ Authorization: 'Bearer old' });
  expect(renewal).not.toHaveBeenCalled();

  // An expiration of 1 is long past. The mock renewal stores nothing, so the session stays expired
  // and the second request below tries to renew again, fails and falls back to `old`.
  signIn({ googleAccessToken: 'old', googleTokenExpiration: 1 });
  await apiGoogleDrive.get('/files', { adapter });
  expect(sent()).toMatchObject({ Authorization: 'Bearer new' });
  await apiGoogleDrive.get('/files', { adapter });
  expect(sent()).toMatchObject({ Authorization: 'Bearer old' });
});

test('renews a cloud token once for simultaneous requests', async () => {
  const renewal = jest.fn().mockResolvedValue('new');
  setCloudRenewal('google', renewal);
  signIn({ googleAccessToken: 'old', googleTokenExpiration: 1 });
  // Both requests ask for a renewal before the first one has settled, so they share its promise.
  // That entry is deleted afterwards, which is why the third request brings the count to 2.
  await Promise.all([apiGoogleDrive.get('/files/1', { adapter }), apiGoogleDrive.get('/files/2', { adapter })]);
  expect(renewal).toHaveBeenCalledTimes(1);
  await apiGoogleDrive.get('/files/3', { adapter });
  expect(renewal).toHaveBeenCalledTimes(2);
});

test('ends an upload only if it makes no progress for a minute', async () => {
  jest.useFakeTimers();
  signIn({});
  // Never answers, and rejects only when the signal aborts. The rejection must carry `config`,
  // because the upload watch looks itself up by it before it turns the error into `ECONNABORTED`.
  const standsStill = jest.fn(
    (config: InternalAxiosRequestConfig) =>
      new Promise<never>((_, reject) => config.signal?.addEventListener?.('abort', () => reject({ config }))),
  );
  const upload = api.post('/document/upload', new FormData(), { adapter: standsStill }).catch((error) => error.code);
  await jest.advanceTimersByTimeAsync(50000);
  // Calls the handler that the upload watch put on the request. Progress at 50 seconds restarts
  // the minute: at 100 seconds only 50 have passed since, and at 110 the upload is aborted.
  standsStill.mock.calls[0][0].onUploadProgress?.({ loaded: 1, total: 2 } as never);
  await jest.advanceTimersByTimeAsync(50000);
  expect(standsStill.mock.calls[0][0].signal?.aborted).toBe(false);
  await jest.advanceTimersByTimeAsync(10000);
  expect(await upload).toBe('ECONNABORTED');
  jest.useRealTimers();
});
