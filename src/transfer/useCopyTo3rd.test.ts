/*
 * Checks which error message the copy hook shows when an upload goes wrong. Each row makes the
 * upload either throw or resolve with a status, runs `copy` once and matches the last error toast.
 * The point is that "try again" must not appear when a retry could leave a second copy in the
 * drive.
 */
import { act, renderHook } from '@testing-library/react-native';
import { AxiosError, type AxiosResponse } from 'axios';
import { DropboxService } from '@/cloud/dropboxService';
import { GoogleService } from '@/cloud/googleService';
import { ConnectionFailure } from '@/platform/basics/fetchWithTimeout';
import { ToastService } from '@/services/dialogs/toastService';
import { setDropboxAuthorize } from '@/state/authentication/authenticationSlice';
import { startFeature } from '../../jest/featureStore';
import { useCopyTo3rd } from './useCopyTo3rd';

const file = { uri: 'file:///a.pdf', name: 'a.pdf', type: 'application/pdf' };
const refuse = (status: number) =>
  new AxiosError('Refused', undefined, undefined, undefined, { status, data: {} } as AxiosResponse);

// The outcome is thrown if it is an `Error` and returned otherwise, so the plain objects reach the
// hook as Dropbox replies.
it.each([
  ['Google Drive', new AxiosError('Network Error'), /may have been made/],
  ['Google Drive', refuse(502), /may have been made/],
  ['Google Drive', refuse(400), /try again/],
  ['Dropbox', new ConnectionFailure(), /may have been made/],
  ['Dropbox', { status: 503, body: '' }, /may have been made/],
  ['Dropbox', { status: 409, body: '' }, /try again/],
])('suggests another try only if no copy can exist in %s: %p, %p', async (drive, outcome, text) => {
  const store = await startFeature(function* nothing() {});
  // With a token and a Google account in place, both paths skip their sign-in and go straight to
  // the upload.
  store.dispatch(setDropboxAuthorize({ dropboxToken: 't' }));
  jest.spyOn(GoogleService, 'getCurrentAccountGoogle').mockReturnValue({} as never);
  const answer = async () => {
    if (outcome instanceof Error) throw outcome;
    return outcome as never;
  };
  jest.spyOn(GoogleService, 'insertDocumentToDrive').mockImplementation(answer);
  jest.spyOn(DropboxService, 'insertDocumentToDropbox').mockImplementation(answer);
  const toast = jest.spyOn(ToastService, 'error').mockImplementation();
  const { result } = renderHook(() => useCopyTo3rd(drive === 'Dropbox'));
  await act(() => result.current.copy(file));
  expect(toast).toHaveBeenLastCalledWith({ msg: expect.stringMatching(text) });
});
