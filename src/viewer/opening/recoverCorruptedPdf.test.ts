/*
 * Checks that a repair reports its result, writes back only repaired Google Drive files, and
 * records the file's version before the repair changes it. Each test sets the outcome of the
 * native repair through a spy, while thumbnail rendering fails throughout.
 */
import * as writing from '@/cloud/writeToDrive';
import { fileStore } from '@/platform/files/fileStore';
import { PDFRecoveryService } from '@/services/nativeModules';
import { startFeature } from '../../../jest/featureStore';
import { recoverCorruptedPdf } from './recoverCorruptedPdf';

// Fails as for a protected file without its password.
jest.mock('@/upload/thumbnailGenerator', () => ({
  thumbnailGenerator: jest.fn(async () => {
    throw new Error('No page can be shown');
  }),
}));

const repair = jest.spyOn(PDFRecoveryService, 'recoverPDFFile');
const writeBack = jest.spyOn(writing, 'writeToDrive').mockResolvedValue('failed');
const remember = jest.spyOn(writing, 'rememberOpenedVersion');
const content = jest.spyOn(fileStore, 'readBytes');
const document = { _id: 'a', name: 'a.pdf', mimeType: 'application/pdf', remoteId: 'r' };

it.each([
  ['google', true, 1],
  ['google', false, 0],
  ['dropbox', true, 0],
])('saves only repaired Google Drive files back: %s, repaired: %s, %d times', async (service, isRepaired, times) => {
  await startFeature();
  // The rows share this spy, so the dropbox row would otherwise also count the write of the first
  // row.
  writeBack.mockClear();
  if (isRepaired) repair.mockResolvedValueOnce();
  else repair.mockRejectedValueOnce(new Error('The file cannot be read'));
  expect(await recoverCorruptedPdf({ ...document, service }, 'file:///a.pdf')).toBe(isRepaired);
  expect(writeBack).toHaveBeenCalledTimes(times);
});

it('replaces the file in Google Drive only if that is damaged, too', async () => {
  await startFeature();
  content.mockResolvedValue(new Uint8Array());
  // The repair changes the content from zero bytes to one, so a version taken after it would have
  // another hash than the one expected below.
  repair.mockImplementationOnce(async () => void content.mockResolvedValue(new Uint8Array(1)));
  await recoverCorruptedPdf({ ...document, service: 'google' }, 'file:///a.pdf');
  expect(remember.mock.calls.at(-1)).toEqual(['a', 'd41d8cd98f00b204e9800998ecf8427e']);
});
