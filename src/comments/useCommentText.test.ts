/*
 * Picks a person through the handler that was rendered for "b", after the editor has already
 * reported "bo". The editor must be given the newer range, which ends at 6 instead of 5, and the
 * popup must be closed afterwards.
 */
import { act, renderHook } from '@testing-library/react-native';
import { useCommentText } from './useCommentText';

it('replaces all letters typed before the tap with the selected user', async () => {
  const { result } = await renderHook(() => useCommentText());
  const { input } = result.current;
  const call = jest.fn();
  input.editor.current = { call, on: jest.fn() };
  const type = (filter: string) => {
    const mention = { start: 3, end: 4 + filter.length, filter };
    input.onMentionChange({ mention });
    return mention;
  };
  await act(async () => void type('b'));
  const { mention: drawn } = result.current;
  await act(async () => {
    const told = type('bo');
    drawn?.onPick('bo@fernhill.example');
    expect(call).toHaveBeenCalledWith('writeMention', 'bo@fernhill.example', told);
  });
  expect(result.current.mention).toBeUndefined();
});
