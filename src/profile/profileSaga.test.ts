import { ToastService } from '@/services/dialogs/toastService';
import { api } from '@/services/restClient';
import { updateUser } from '@/state/profile/profileSlice';
import { startFeature } from '../../jest/featureStore';
import { profileSagas } from './profileSaga';

it('keeps a new name although the first answer was lost', async () => {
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
