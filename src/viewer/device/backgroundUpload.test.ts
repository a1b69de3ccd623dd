import { LocalStorageService, StorageKey } from '@/state/localStorageService';
import { uploadFile } from '@/upload/uploadPipeline';
import { FakeService, startFeature, user } from '../../../jest/featureStore';
import { type BackgroundUploadRecord, resumeUpload, startUpload } from './backgroundUpload';
import { DeviceEdits, storeEdits } from './deviceEdits';

jest.mock('@/upload/uploadPipeline', () => ({ uploadFile: jest.fn() }));

const service = new FakeService();

beforeEach(() => service.answer({ annotationChanged: { statusCode: 200 } }));

it('tells the edits of a file that went up before the app was closed, and sends it no second time', async () => {
  await startFeature(function* nothing() {});
  const record = { uri: 'file:///a.pdf', ownerId: user._id, document: { _id: 'a' } };
  LocalStorageService.save(StorageKey.dataUploadBackground, JSON.stringify(record));
  storeEdits({ changes: [], fields: [{ annotationId: 'f', xfdf: '<xfdf/>' }] });
  await resumeUpload();
  expect(uploadFile).not.toHaveBeenCalled();
  expect(service.emitted).toEqual([
    ['annotationChanged', expect.objectContaining({ roomId: 'a', annotationId: 'f' }), expect.anything()],
  ]);
  expect(LocalStorageService.getString(StorageKey.dataUploadBackground)).toBe('');
});

it.each([
  ['no second time when only the answer was lost', '1000500', 0],
  ['although an older document looks like it', '500', 1],
])('sends a file %s', async (_case, createdAt, times) => {
  await startFeature();
  service.answer({ getDocuments: { getDocuments: { documents: [{ _id: 'a', name: 'a.pdf', size: 9, createdAt }] } } });
  jest.mocked(uploadFile).mockImplementation(async (_file, { uploadSuccess }) => uploadSuccess({ _id: 'b' }));
  const record = { name: 'a.pdf', size: 9, uri: 'file:///a.pdf', ownerId: user._id, startedAt: 1_000_000 };
  LocalStorageService.save(StorageKey.dataUploadBackground, JSON.stringify(record));
  await resumeUpload();
  expect(uploadFile).toHaveBeenCalledTimes(times);
});

it('a file that waits for a connection arrives with its edits, though another one was opened meanwhile', async () => {
  await startFeature();
  service.answer({ getDocuments: { getDocuments: { documents: [] } } });
  let isOnline = false;
  jest
    .mocked(uploadFile)
    .mockImplementation(async ({ name }, { uploadSuccess, uploadFailure }) =>
      isOnline ? uploadSuccess({ _id: `document ${name}` }) : uploadFailure('Network Error'),
    );
  const start = (name: string) => {
    const edits = new DeviceEdits();
    edits.addField({ annotationId: `field ${name}`, xfdf: '<xfdf/>' });
    const record = { id: name, name, uri: `file:///${name}.pdf`, ownerId: user._id, startedAt: 0 };
    return startUpload(record as BackgroundUploadRecord, edits, () => {});
  };
  service.emitted.length = 0;
  for (const name of ['a', 'b']) await start(name);
  isOnline = true;
  await start('c');
  await resumeUpload();
  const told = service.emitted.map(([, change]) => change as { roomId: string; annotationId: string });
  expect(told.map(({ roomId, annotationId }) => [roomId, annotationId])).toEqual(
    ['c', 'b', 'a'].map((name) => [`document ${name}`, `field ${name}`]),
  );
  expect(LocalStorageService.getString(StorageKey.dataUploadBackground)).toBe('');
});
