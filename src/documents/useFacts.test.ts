/*
 * Checks that a refused request leads to one error toast while the hook is mounted, and to none
 * after it has unmounted.
 */
import { act, renderHook } from '@testing-library/react-native';
import { ToastService } from '@/services/dialogs/toastService';
import { Refusal } from '@/services/requests/refusal';
import { useFacts } from './useFacts';

it.each([
  ['tells whoever waits', false, 1],
  ['tells nobody who has left', true, 0],
])('%s that facts are refused', async (_case, hasLeft, times) => {
  const tell = jest.spyOn(ToastService, 'error').mockReset();
  let refuse = (_reason: unknown) => {};
  // Hands the promise's `reject` to the test, which can then unmount before the refusal arrives.
  const ask = () => new Promise<undefined>((_resolve, reject) => (refuse = reject));
  const { unmount } = renderHook(() => useFacts(ask, 'a'));
  if (hasLeft) unmount();
  await act(async () => refuse(new Refusal()));
  expect(tell).toHaveBeenCalledTimes(times);
});
