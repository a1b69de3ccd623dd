import { Share } from 'react-native';
import { flushPromises } from '../../../jest/waiting';
import { shareFile } from './exportFile';

jest.mock('../platformInfo', () => ({ isIOS: true }));
jest.mock('./fileStore', () => ({ fileStore: { cacheDirectory: 'file:///caches/', copy: async () => {} } }));
jest.mock('./discardFile', () => ({ discardFile: async () => {} }));

it.each([
  ['another app has it', async () => ({ action: Share.sharedAction }), 1],
  ['the sheet is closed', async () => ({ action: Share.dismissedAction }), 0],
  ['an app is chosen and left again, which nobody tells', () => new Promise<never>(() => {}), 0],
  ['no folder is chosen for it', () => Promise.reject({ code: 'ENSCOCOAERRORDOMAIN3072' }), 0],
])('an iPhone offers a copy, and all is well when %s', async (_what, answer, times) => {
  jest.spyOn(Share, 'share').mockImplementation(answer);
  const onShared = jest.fn();
  await shareFile('file:///a.pdf', 'a.pdf', 'Download PDF', onShared);
  await flushPromises();
  expect(onShared).toHaveBeenCalledTimes(times);
});
