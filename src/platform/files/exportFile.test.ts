/*
 * Runs `shareFile` as on iOS, with file operations stubbed and the share sheet replaced by a
 * scripted answer, then counts the calls of `onShared`.
 */
import { Share } from 'react-native';
import { flushPromises } from '../../../jest/waiting';
import { shareFile } from './exportFile';

jest.mock('../platformInfo', () => ({ isIOS: true }));
jest.mock('./fileStore', () => ({ fileStore: { cacheDirectory: 'file:///caches/', copy: async () => {} } }));
jest.mock('./discardFile', () => ({ discardFile: async () => {} }));

it.each([
  ['another app receives it', async () => ({ action: Share.sharedAction }), 1],
  ['the sheet is closed', async () => ({ action: Share.dismissedAction }), 0],
  ['the chosen app never responds', () => new Promise<never>(() => {}), 0],
  ['no folder is chosen', () => Promise.reject({ code: 'ENSCOCOAERRORDOMAIN3072' }), 0],
])('confirms sharing on iOS only if another app received the file: %s', async (_what, answer, times) => {
  jest.spyOn(Share, 'share').mockImplementation(answer);
  const onShared = jest.fn();
  await shareFile('file:///a.pdf', 'a.pdf', 'Download PDF', onShared);
  // `shareFile` resolves without waiting for the sheet, so a callback can still be pending here.
  await flushPromises();
  expect(onShared).toHaveBeenCalledTimes(times);
});
