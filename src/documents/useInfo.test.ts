/*
 * Checks that `useInfo` reports a rejected request once while it is mounted, and stays silent if
 * the screen was left first.
 */
import { act, renderHook } from '@testing-library/react-native';
import { ToastService } from '@/services/dialogs/toastService';
import { RejectedError } from '@/services/requests/rejection';
import { useInfo } from './useInfo';

it.each([
  ['shows an error', false, 1],
  ['shows no error after unmounting', true, 0],
])('%s if the request is rejected', async (_case, hasLeft, times) => {
  const tell = jest.spyOn(ToastService, 'error').mockReset();
  let refuse = (_reason: unknown) => {};
  // The request stays pending until the test calls `refuse`, so unmounting can come before the
  // rejection.
  const ask = () => new Promise<undefined>((_resolve, reject) => (refuse = reject));
  const { unmount } = renderHook(() => useInfo(ask, 'a'));
  if (hasLeft) unmount();
  await act(async () => refuse(new RejectedError()));
  expect(tell).toHaveBeenCalledTimes(times);
});
