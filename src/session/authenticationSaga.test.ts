/*
 * Runs the authentication sagas in a store, with the server, the sign-in provider, navigation and
 * notices replaced by fakes. A test sets the answers by operation name, dispatches an action, and
 * waits until the state or a spy shows the outcome. REST renewals are faked separately from the
 * GraphQL service. Storage is emptied before each test and the spies are restored afterwards, so
 * that no session or answer carries over.
 */
import type { CloudSource } from '@/cloud/cloudSource';
import { enqueueCloudFile } from '@/cloud/enqueueCloudFile';
import { GoogleService } from '@/cloud/googleService';
import { pushTopic } from '@/platform/arrivals/pushTopic';
import { fileStore } from '@/platform/files/fileStore';
import type { FetchedFile } from '@/platform/files/fileStore.types';
import { EndSessionError } from '@/platform/signIn/authBrowser.types';
import { keyValueStore } from '@/platform/storage/keyValueStore';
import { AlertService } from '@/services/dialogs/alertService';
import { ModalSessionExpireService } from '@/services/dialogs/modalSessionExpireService';
import { api } from '@/services/rest/restClient';
import { socket } from '@/services/socket/socketClient';
import { changeStatusConnected } from '@/state/app/appSlice';
import * as authentication from '@/state/authentication/authenticationSlice';
import { beforeSignOut } from '@/state/authentication/beforeSignOut';
import { readSavedSession, saveNow } from '@/state/authentication/savedSession';
import { LocalStorageService, StorageKey } from '@/state/localStorageService';
import { NavigationService } from '@/state/navigation/navigationService';
import { readUploadDestination } from '@/upload/uploadDestination';
import { FakeService, flushPromises, graphqlError, startFeature, user, waitFor } from '../../jest/featureStore';
import { showAccountDeactivated } from './accountAlerts';
import { authenticationSagas } from './authenticationSaga';
import { TavixAuthService } from './tavixAuthService';

/**
 * Waits in real time, for cases without a condition to wait for: something that must not happen,
 * or a cleanup that has to take a while.
 */
const pause = (time: number) => new Promise((resolve) => setTimeout(resolve, time));

/**
 * The number in a token shows where it came from: 1 is the starting session, 2 a renewal and 3 a
 * session check.
 */
const session = { accessToken: 'a1', refreshToken: 'r1', idToken: 'id', xmb: 'mb' };
/**
 * Answers any REST post, whatever its address, and returns the spy so that a test can count the
 * requests.
 */
const renewal = (data: object) => jest.spyOn(api, 'post').mockResolvedValue({ data });
const renewed = { accessToken: 'a2', refreshToken: 'r2', userData: user };

let service: FakeService;
let notice: jest.SpyInstance;

/**
 * Puts the tokens straight into the store, so no sign-in request is made or counted.
 */
const startSignedIn = async () => {
  const store = await startFeature(authenticationSagas);
  store.dispatch(authentication.authenticationSuccess(session));
  return store;
};

// The notice about an expired session resolves at once and the socket doesn't connect, so the
// sagas run on without a screen or a server.
beforeEach(() => {
  keyValueStore.getAllKeys().forEach(keyValueStore.delete);
  service = new FakeService();
  notice = jest.spyOn(ModalSessionExpireService, 'show').mockResolvedValue();
  jest.spyOn(pushTopic, 'unsubscribe').mockResolvedValue();
  jest.spyOn(socket, 'startConnectionWithQuery').mockImplementation();
  jest.spyOn(TavixAuthService, 'signOut').mockResolvedValue();
  jest.spyOn(NavigationService, 'reset').mockImplementation();
});

afterEach(() => jest.restoreAllMocks());

const signInAnswer = { token: 'a', idToken: 'i', refreshToken: 'r', user };

// An empty address names nobody and lets the user in, and the upper-case row shows that case is
// ignored. Another address is refused unless the invitation is optional.
it.each([
  ['', false, 'a'],
  [user.email.toUpperCase(), false, 'a'],
  ['somebody@else.example', false, ''],
  ['somebody@else.example', true, 'a'],
])('signs in only the user named in the invitation: "%s" (optional: %s)', async (email, isOptional, accessToken) => {
  const store = await startFeature(authenticationSagas);
  store.dispatch(authentication.signOut());
  service.respondWith({ signinWithTavix: { signinWithTavix: signInAnswer } });
  store.dispatch(
    authentication.signInWithTavix({ code: 'c', invitationEmail: email, isInvitationOptional: isOptional }),
  );
  // Accepted and refused sign-ins both end the loading state, whereas a token appears only in the
  // accepted ones.
  await waitFor(() => !store.getState().app.loading);
  expect(store.getState().authentication.accessToken).toBe(accessToken);
});

it('signs in even if the storage of the device is full', async () => {
  // Each write fails, so the session can live only in memory, and that has to be enough.
  jest.spyOn(keyValueStore, 'set').mockImplementation(() => {
    throw new Error('Failed to set value for key');
  });
  // redux-persist logs an error for each value that it can't save.
  jest.spyOn(console, 'error').mockImplementation();
  const store = await startFeature(authenticationSagas);
  service.respondWith({ signinWithTavix: { signinWithTavix: signInAnswer } });
  store.dispatch(authentication.signInWithTavix({ code: 'c' }));
  await waitFor(() => store.getState().authentication.accessToken === 'a');
});

// An expired token leads to one renewal and keeps the session, while a 422 ends it without trying.
// An unknown user is given a renewal too, unless the stored user is already marked as deleted:
// then the session ends with an alert. A refused IP address changes nothing.
it.each([
  ['token_expired', 401, undefined, { requests: 1, signedOut: false, alerts: 0 }],
  ['unprocessable_error', 422, undefined, { requests: 0, signedOut: true, alerts: 0 }],
  ['user_not_found', 404, undefined, { requests: 1, signedOut: false, alerts: 0 }],
  ['user_not_found', 404, '2026-01-01', { requests: 0, signedOut: true, alerts: 1 }],
  ['invalid_ip_address', 403, undefined, { requests: 0, signedOut: false, alerts: 0 }],
])('handles a session check rejected with %s (%s), account deleted: %s', async (code, status, deletedAt, expected) => {
  const alert = jest.spyOn(AlertService, 'show').mockImplementation();
  const requests = renewal(renewed);
  const store = await startSignedIn();
  store.dispatch(authentication.authenticationSuccess({ currentUser: { ...user, deletedAt } }));
  service.respondWith({ verifyToken: graphqlError(code, status) });
  store.dispatch(authentication.verifyToken());
  // The keys have to stand in the same order as in the table, because the two objects are compared
  // as JSON strings.
  const outcome = () => ({
    requests: requests.mock.calls.length,
    signedOut: !store.getState().authentication.accessToken,
    alerts: alert.mock.calls.length,
  });
  await waitFor(() => JSON.stringify(outcome()) === JSON.stringify(expected));
});

it('keeps the notice about a deactivated account open when the session ends', async () => {
  const alert = jest.spyOn(AlertService, 'show').mockImplementation();
  const store = await startSignedIn();
  service.respondWith({ verifyToken: graphqlError('user_not_found', 404) });
  // Comes before the check, so that the notice is already up when the server no longer finds the
  // user. The alert about a deleted account then has to stay away, which leaves one alert in
  // total.
  showAccountDeactivated();
  store.dispatch(authentication.verifyToken());
  await waitFor(() => !store.getState().authentication.accessToken);
  await flushPromises();
  expect(alert).toHaveBeenCalledTimes(1);
  // Pressing the button resets the flag kept in the accountAlerts module. It would otherwise
  // outlive this test and suppress the deleted-account alert in later ones.
  alert.mock.calls[0][0].onPressNo?.();
});

it('repeats a failed session check, but not while offline', async () => {
  const store = await startSignedIn();
  store.dispatch(changeStatusConnected({ connected: false }));
  store.dispatch(authentication.verifyToken());
  await flushPromises();
  expect(service.calls).toHaveLength(0);

  // Going online sends the check that was held back, and it fails. The answer is replaced only
  // after that first call, so success can come only from a repetition.
  service.respondWith({ verifyToken: new Error('Network request failed') });
  store.dispatch(changeStatusConnected({ connected: true }));
  await waitFor(() => service.calls.length > 0);
  service.respondWith({ verifyToken: { verifyToken: { token: 'a3', user } } });
  await waitFor(() => store.getState().authentication.fetchTokenSuccess);
  // The check brings a new access token but must leave the rest of the session, such as xmb, as it
  // was.
  expect(store.getState().authentication).toMatchObject({ accessToken: 'a3', xmb: 'mb' });
});

it('renews a session once for simultaneous requests', async () => {
  const requests = renewal(renewed);
  const store = await startSignedIn();
  store.dispatch(authentication.getRefreshToken());
  store.dispatch(authentication.getRefreshToken());
  await waitFor(() => store.getState().authentication.refreshToken === 'r2');
  // Leaves time for a second request to show up; counting right after the first renewal could miss
  // it.
  await pause(150);
  expect(requests).toHaveBeenCalledTimes(1);
});

it('uses a session renewed in another tab instead of signing out', async () => {
  // Two stores over the same storage stand for two tabs, both starting with r1.
  const [second, first] = [await startSignedIn(), await startSignedIn()];
  // Puts r1 into storage before the first tab renews, so that the newer session replaces it there.
  second.dispatch(saveNow());
  service.respondWith({ verifyToken: { verifyToken: { token: 'a3', user } } });
  renewal(renewed);
  first.dispatch(authentication.getRefreshToken());
  await waitFor(() => first.getState().authentication.refreshToken === 'r2');
  // From here on the server rejects renewals. The second tab still has r1 in memory, so it can get
  // r2 only from what the first tab saved.
  jest.spyOn(api, 'post').mockRejectedValue(graphqlError('token_expired', 401));
  second.dispatch(authentication.getRefreshToken());
  await waitFor(() => second.getState().authentication.fetchTokenSuccess);
  expect(second.getState().authentication.refreshToken).toBe('r2');
  expect(notice).not.toHaveBeenCalled();
});

// An unknown user gets an alert, since signing in again wouldn't help; the other two rows offer a
// new sign-in. The code also has to remain in the state after the session is gone.
it.each([
  ['token_expired', { offersToSignInAgain: 1, alerts: 0 }],
  ['user_not_found', { offersToSignInAgain: 0, alerts: 1 }],
  // The response contains no session.
  ['', { offersToSignInAgain: 1, alerts: 0 }],
])('ends the session if its renewal is rejected with "%s", and shows the reason', async (code, expected) => {
  const alert = jest.spyOn(AlertService, 'show').mockImplementation();
  if (code) jest.spyOn(api, 'post').mockRejectedValue(graphqlError(code, 401));
  else renewal({});
  // Makes the cleanup before a sign-out take 50 ms, so that the outcome is also checked when it
  // isn't instant. It is registered outside the store, hence the removal at the end of the test.
  const removeCleanup = beforeSignOut(() => pause(50));
  const store = await startSignedIn();
  store.dispatch(authentication.getRefreshToken());
  await waitFor(() => notice.mock.calls.length + alert.mock.calls.length > 0);
  expect({ offersToSignInAgain: notice.mock.calls.length, alerts: alert.mock.calls.length }).toEqual(expected);
  expect(store.getState().authentication).toMatchObject({ accessToken: '', error: { code } });
  // The saved copy has to be emptied too, or the next start would bring back the rejected session.
  expect((await readSavedSession()).refreshToken).toBe('');
  removeCleanup();
});

it('signs out of all services, and deletes the data of the user', async () => {
  const store = await startSignedIn();
  LocalStorageService.save(StorageKey.tavixUserName, 'Maya');
  store.dispatch(authentication.signOutAllServices({ logOutOrySession: true }));
  await waitFor(() => !store.getState().authentication.accessToken);
  expect(TavixAuthService.signOut).toHaveBeenCalledWith('id');
  expect(pushTopic.unsubscribe).toHaveBeenCalledWith('me');
  expect(LocalStorageService.getString(StorageKey.tavixUserName)).toBeUndefined();
  expect(store.getState().app.loading).toBe(false);
});

// The provider's refusal must leave the local tokens alone, so that the user is still signed in
// and can try again. The loading state has to end in this case as well.
it('keeps the session if signing out at the provider fails', async () => {
  const alert = jest.spyOn(AlertService, 'show').mockImplementation();
  jest.spyOn(TavixAuthService, 'signOut').mockRejectedValue(new EndSessionError('no answer'));
  const store = await startSignedIn();
  store.dispatch(authentication.signOutAllServices({ logOutOrySession: true }));
  await waitFor(() => alert.mock.calls.length === 1);
  expect(store.getState().authentication.accessToken).toBe('a1');
  expect(store.getState().app.loading).toBe(false);
});

it('signs in with a session from a cloud drive page, and opens the chosen document', async () => {
  const navigate = jest.spyOn(NavigationService, 'navigate').mockImplementation();
  const store = await startFeature(authenticationSagas);
  store.dispatch(authentication.signOut());
  // The check returns a token of its own, which shows that the handed-over one is kept and only
  // the user is taken from the answer.
  service.respondWith({ verifyToken: { verifyToken: { token: 'not taken', user } } });
  store.dispatch(
    authentication.autoSignInWithCredentialsFromOpenGoogle({
      email: user.email,
      token: 'handed',
      refreshToken: 'r',
      googleAccessToken: 'g',
      userId: user._id,
      documentId: 'd',
    }),
  );
  await waitFor(() => navigate.mock.calls.length === 1);
  expect(navigate).toHaveBeenCalledWith('document_loading', { documentId: 'd', fromGoogle: true });
  // The handed-over credentials contain no ID token, so it has to be empty rather than left from
  // an earlier session.
  expect(store.getState().authentication).toMatchObject({ accessToken: 'handed', currentUser: user, idToken: '' });
  expect(store.getState().app.loading).toBe(false);
});

it("replaces another user's session completely when somebody signs in", async () => {
  const store = await startSignedIn();
  // Gives the old session a different user and a Google address, so that anything left over after
  // the sign-in would show.
  store.dispatch(authentication.authenticationSuccess({ currentUser: { ...user, _id: 'other' }, googleEmail: 'g' }));
  service.respondWith({ signinWithTavix: { signinWithTavix: signInAnswer } });
  store.dispatch(authentication.signInWithTavix({ code: 'c' }));
  await waitFor(() => store.getState().authentication.accessToken === 'a');
  expect(store.getState().authentication).toMatchObject({ currentUser: { _id: user._id }, googleEmail: '' });
  expect(store.getState().authentication.xmb).not.toBe(session.xmb);
});

it('deletes signatures from last to first, and keeps the rest if one fails', async () => {
  const store = await startSignedIn();
  let left = ['s0', 's1', 's2', 's3'];
  service.respondWith({
    // Removes by position, so a wrong order of calls would leave the wrong signatures behind.
    DeleteSignatureById: ({ index }: { index?: unknown }) => {
      if (index === 0) return graphqlError('not_found', 404);
      left = left.filter((_, position) => position !== index);
      return { deleteSignatureByIndex: { signatures: left } };
    },
  });
  const callBackFailure = jest.fn();
  // The indices are unsorted on purpose. Deleting 2 leaves s0, s1 and s3, deleting 1 leaves s0 and
  // s3, and 0 is refused. Had 1 gone before 2, index 2 would have meant s3.
  store.dispatch(authentication.deleteDefaultSignatures({ signatures: [0, 2, 1], callBackFailure }));
  await flushPromises();
  expect(store.getState().authentication.currentUser.signatures).toEqual(['s0', 's3']);
  expect(callBackFailure).toHaveBeenCalled();
});

it('deletes cached cloud files at sign-out, except those still arriving for an upload', async () => {
  const store = await startSignedIn();
  const file = { remoteId: 'a', name: 'Plan.pdf', mimeType: 'application/pdf', service: 'google' } as CloudSource;
  // Takes over the promise's resolver below, so that the test decides when the download ends.
  let arrive = (_file: FetchedFile) => {};
  jest.spyOn(GoogleService, 'downloadFileFromGoogleDrive').mockReturnValue(
    new Promise((resolve) => {
      arrive = resolve;
    }),
  );
  // The first name is that of the file being downloaded; nothing is waiting for the second.
  const uris = ['a-Plan.pdf', 'b-Plan.pdf'].map((name) => `${fileStore.cacheDirectory}google-drive/${name}`);
  // Lies in the cache as well, but outside the cloud folder, so neither sign-out may delete it.
  const viewer = `${fileStore.cacheDirectory}ExponentAsset-1.html`;
  jest
    .spyOn(fileStore, 'list')
    .mockResolvedValue([viewer, ...uris].map((uri) => ({ uri, name: '', size: 1, modifiedAt: 0 })));
  const remove = jest.spyOn(fileStore, 'remove').mockResolvedValue();
  const coming = enqueueCloudFile(file, { ...readUploadDestination(), isNotify: false });
  store.dispatch(authentication.signOut());
  await flushPromises();
  // While the first file is still on its way, only the other one may be deleted.
  expect(remove.mock.calls).toEqual([[uris[1]]]);

  arrive({ status: 200, mimeType: file.mimeType, filePath: uris[0], size: 1 });
  await coming;
  store.dispatch(authentication.signOut());
  await flushPromises();
  // Once the upload has its file, both are deleted. The second one appears again because the faked
  // listing still contains it.
  expect(remove.mock.calls.slice(1)).toEqual([[uris[0]], [uris[1]]]);
});
