/*
 * Checks which warning appears when Google Drive doesn't rename a file. Only the HTTP call is
 * mocked to fail, so the error passes through the real service, which has to choose the message.
 */
import { AxiosError, type AxiosResponse } from 'axios';
import { ToastService } from '@/services/dialogs/toastService';
import { apiGoogleDrive } from '@/services/rest/restClient';
import { flushPromises } from '../../jest/waiting';
import { renameCloudFile } from './driveFileName';

/**
 * The code is nested in the response body, and the HTTP status stays unset.
 */
const refused = (code: number) =>
  new AxiosError('', '', undefined, undefined, { data: { error: { code } } } as AxiosResponse);

it.each([
  ['without permission', refused(403), 'Your permission is insufficient.'],
  ['deleted in the drive', refused(404), 'Please check it there.'],
  ['without a response', new AxiosError('Network Error'), 'Please check it there.'],
])('warns that a file in Google Drive may keep its old name if renaming fails: %s', async (_case, error, message) => {
  const warn = jest.spyOn(ToastService, 'warning').mockReturnValue(undefined as never);
  jest.spyOn(apiGoogleDrive, 'patch').mockRejectedValueOnce(error);
  renameCloudFile({ service: 'google', remoteId: 'a' }, 'Plan', 'application/pdf');
  // `renameCloudFile` returns before the request has ended, so the warning only comes after the
  // pending promises.
  await flushPromises();
  expect(warn).toHaveBeenLastCalledWith({ msg: expect.stringContaining(message) });
});
