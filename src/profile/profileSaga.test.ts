import { fileStore } from '@/platform/files/fileStore';
import { ToastService } from '@/services/dialogs/toastService';
import { api } from '@/services/rest/restClient';
import { removeAvatar, updateUser, uploadAvatarToServer } from '@/state/profile/profileSlice';
import { flushPromises, startFeature, waitFor } from '../../jest/featureStore';
import { profileSagas } from './profileSaga';

it('keeps a new name if only the first request gets no response', async () => {
  const store = await startFeature(profileSagas);
  const success = jest.spyOn(ToastService, 'success').mockImplementation();
  const patch = jest.spyOn(api, 'patch').mockRejectedValueOnce(new Error('Network Error')).mockResolvedValue({});
  jest.useFakeTimers();
  store.dispatch(updateUser({ name: 'Maya Berg', oldName: 'Maya' }));
  await jest.advanceTimersByTimeAsync(1000);
  jest.useRealTimers();
  expect(store.getState().authentication.currentUser.name).toBe('Maya Berg');
  expect(success).toHaveBeenCalledTimes(1);
  expect(patch).toHaveBeenCalledTimes(2);
});

it('uploads a new avatar only after the previous one is removed', async () => {
  const store = await startFeature(profileSagas);
  jest.spyOn(ToastService, 'success').mockImplementation();
  jest.spyOn(fileStore, 'toFormPart').mockResolvedValue(new Blob());
  let answerRemoval = (_answer: object) => {};
  const removal = new Promise<object>((resolve) => {
    answerRemoval = resolve;
  });
  const patch = jest
    .spyOn(api, 'patch')
    .mockReturnValueOnce(removal)
    .mockResolvedValue({ data: { remotePath: 'new' } });
  patch.mockClear();
  store.dispatch(removeAvatar());
  for (const filename of ['first.png', 'second.png'])
    store.dispatch(uploadAvatarToServer({ image: { filename, path: filename, mime: 'image/png' } }));
  await flushPromises();
  expect(patch).toHaveBeenCalledTimes(1);
  answerRemoval({});
  await waitFor(() => store.getState().authentication.currentUser.avatarRemoteId === 'new');
  expect(patch).toHaveBeenCalledTimes(2);
});
