/*
 * Tests how the download of a document from Google Drive ends and what the user sees on the way.
 * The store holds a connected account, while drive calls, dialogs and navigation are mocked. The
 * tests run the whole path through account check, download, retry and sign-in, then count the
 * dialogs and the steps back. They share the mocks, so calls are cleared and the usual answers are
 * set again before each test.
 */
import { fileStore } from '@/platform/files/fileStore';
import { AlertService } from '@/services/dialogs/alertService';
import { ConfirmModalService } from '@/services/dialogs/confirmModalService';
import { cancelWaiting } from '@/services/requests/loading';
import { setGoogleAuthorize } from '@/state/authentication/authenticationSlice';
import { NavigationService, type ScreenKey } from '@/state/navigation/navigationService';
import { startFeature, waitFor } from '../../jest/featureStore';
import { fetchCloudDocument } from './fetchCloudDocument';
import { GoogleService } from './googleService';

/**
 * The email equals that of the connection, so the account check passes unless a test changes the
 * document.
 */
const document = { _id: 'a', name: 'a.pdf', remoteId: 'r', remoteEmail: 'maya@fernhill.example', service: 'google' };
const connection = { accessToken: 'new', email: 'maya@fernhill.example', hasGoogleDriveScope: true };

jest.spyOn(NavigationService, 'isOpen').mockReturnValue(true);
const back = jest.spyOn(NavigationService, 'goBack').mockImplementation();
const alert = jest.spyOn(AlertService, 'show').mockImplementation();
const confirm = jest.spyOn(ConfirmModalService, 'show');
const download = jest.spyOn(GoogleService, 'downloadFileFromGoogleDrive');
const signIn = jest.spyOn(GoogleService, 'signInGoogle');
/**
 * Without facts from the drive, the version has to come from hashing the downloaded file, whose
 * bytes are mocked below.
 */
const getFacts = jest.spyOn(GoogleService, 'getFileInfo').mockRejectedValue(new Error('The drive is busy'));
jest.spyOn(fileStore, 'readBytes').mockResolvedValue(new Uint8Array());
jest.spyOn(GoogleService, 'signOutGoogle').mockResolvedValue();
jest.spyOn(GoogleService, 'addScopeGoogleDrive').mockResolvedValue({ accessToken: 'new' });

/**
 * Queues one response for each download, in order. The size of 9 matters where the drive's facts
 * give a size to compare.
 */
const answers = (...statuses: number[]) => {
  for (const status of statuses)
    download.mockResolvedValueOnce({ status, mimeType: '', filePath: 'file:///a.pdf', size: 9 });
};

const waitingScreen = 'loading' as ScreenKey;

beforeEach(async () => {
  // This clears the calls but keeps the implementations, so a rejection set by one test would last
  // without the lines below.
  jest.clearAllMocks();
  confirm.mockResolvedValue('PressedYes');
  signIn.mockResolvedValue(connection);
  const store = await startFeature();
  store.dispatch(setGoogleAuthorize({ accessToken: 't', email: connection.email }));
});

// 401 leads to a new sign-in and 403 to a request for the missing scope. Both then download a
// second time.
it.each([
  ['an expired session', [401, 200], 'Session expired'],
  ['a missing permission', [403, 200], 'Google Drive access denied'],
])('continues the download after the user has fixed %s', async (_case, statuses, title) => {
  answers(...statuses);
  expect(await fetchCloudDocument(document, { waitingScreen })).toMatchObject({
    status: 200,
    version: 'd41d8cd98f00b204e9800998ecf8427e',
  });
  expect(confirm.mock.calls.map(([options]) => options.title)).toEqual([title]);
  expect(download).toHaveBeenCalledTimes(2);
});

// Facts of 8 bytes don't match the 9 received, so the file is downloaded again, and the second
// facts of 9 match. With 99 both attempts differ, and the second one fails instead of trying a
// third time.
it.each([
  ['again if its file has changed meanwhile', ['8', '9'], true],
  ['without success if the response is cut short', ['99', '99'], false],
])('downloads %s', async (_case, sizes, isComplete) => {
  for (const size of sizes) getFacts.mockResolvedValueOnce({ data: { md5Checksum: size, size } } as never);
  answers(200, 200);
  const file = await fetchCloudDocument(document, { waitingScreen });
  expect(file?.version).toBe(isComplete ? '9' : undefined);
  expect(alert).toHaveBeenCalledTimes(isComplete ? 0 : 1);
});

it('asks before it signs in with another account', async () => {
  // A dialog that rejects counts as declined, so neither a sign-in nor a download may follow.
  confirm.mockRejectedValue(undefined);
  const result = await fetchCloudDocument({ ...document, remoteEmail: 'other@fernhill.example' });
  expect(result).toBeUndefined();
  expect(confirm.mock.calls[0][0].title).toBe('Access needed');
  expect([download, signIn].map(({ mock }) => mock.calls.length)).toEqual([0, 0]);
  expect(back).toHaveBeenCalledTimes(1);
});

// The owner is compared before the account, so no question is asked. The offer to choose another
// file is also left out, despite `displayPickerAlert`.
it('does not search the drive of the user for a file that another user registered', async () => {
  const result = await fetchCloudDocument({ ...document, ownerId: 'somebody' }, { displayPickerAlert: true });
  expect(result).toBeUndefined();
  expect(download).not.toHaveBeenCalled();
  expect([alert, confirm].map(({ mock }) => mock.calls.length)).toEqual([1, 0]);
});

// A missing file leads to the offer to choose another one, which isn't counted as an alert. A lost
// connection shows the alert after the screen has closed, and closing that alert must not go back
// again.
it.each([
  ['a missing file', () => answers(404), 0],
  ['a lost connection', () => download.mockRejectedValueOnce(new Error('Network Error')), 1],
])('closes the loading screen after %s', async (_case, happen, alerts) => {
  happen();
  expect(await fetchCloudDocument(document, { waitingScreen, displayPickerAlert: true })).toBeUndefined();
  expect(back).toHaveBeenCalledTimes(1);
  expect(alert).toHaveBeenCalledTimes(alerts);
});

it('cancels a download without a message if the user goes back', async () => {
  // Never settles, so only the cancellation can end the wait.
  download.mockReturnValueOnce(new Promise(() => {}));
  const file = fetchCloudDocument(document, { waitingScreen });
  // The account check and the facts come first, so cancelling earlier would not reach a running
  // download.
  await waitFor(() => download.mock.calls.length === 1);
  cancelWaiting.get()?.();
  expect(await file).toBeUndefined();
  expect(download.mock.calls[0][2]?.signal?.aborted).toBe(true);
  expect([back, alert].map(({ mock }) => mock.calls.length)).toEqual([1, 0]);
  // A leftover handler could cancel something that starts later.
  expect(cancelWaiting.get()).toBeUndefined();
});

it.each([
  ['ends a download that has not started after 30 seconds', false, 1],
  ['lets a slow download finish', true, 0],
])('%s', async (_title, isArriving, failures) => {
  jest.useFakeTimers();
  download.mockImplementationOnce((_file, _token, options) => {
    // The first progress stops the timer for good, even though this download never ends.
    if (isArriving) options?.onProgress?.(1, 9);
    return new Promise(() => {});
  });
  // Not awaited, because the slow download never resolves.
  void fetchCloudDocument(document, { waitingScreen });
  await jest.advanceTimersByTimeAsync(29_000);
  expect(back).not.toHaveBeenCalled();
  // 60 seconds have now passed in total, well beyond the limit of 30.
  await jest.advanceTimersByTimeAsync(31_000);
  expect(back).toHaveBeenCalledTimes(failures);
  jest.useRealTimers();
});
