import { makeFile, startEngine } from '../../../../jest/viewerEngine';
import type { OpenedFile } from '../protocol';

it.each([
  ['a b', 'a\u00a0b'],
  ['ab', 'a\u00adb'],
  ['a', 'ª'],
])('a file protected by "%s" opens for who types "%s"', async (userPassword, typed) => {
  const call = await startEngine();
  const bytes = await makeFile((file) => file.encrypt({ userPassword, ownerPassword: 'owner' }));
  expect((await call<OpenedFile>('openFile', bytes, typed)).isEncrypted).toBe(true);
  await expect(call('openFile', bytes, `${typed}!`)).rejects.toThrow('Password is incorrect');
});
