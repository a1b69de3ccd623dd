import { act, renderHook } from '@testing-library/react-native';
import { ToastService } from '@/services/dialogs/toastService';
import { RejectedError } from '@/services/requests/rejection';
import { useInfo } from './useInfo';

it.each([
  ['tells whoever waits', false, 1],
  ['tells nobody who has left', true, 0],
])('%s that facts are refused', async (_case, hasLeft, times) => {
  const tell = jest.spyOn(ToastService, 'error').mockReset();
  let refuse = (_reason: unknown) => {};
  const ask = () => new Promise<undefined>((_resolve, reject) => (refuse = reject));
  const { unmount } = renderHook(() => useInfo(ask, 'a'));
  if (hasLeft) unmount();
  await act(async () => refuse(new RejectedError()));
  expect(tell).toHaveBeenCalledTimes(times);
});
