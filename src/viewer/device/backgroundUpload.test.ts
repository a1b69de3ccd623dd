import { LocalStorageService, StorageKey } from '@/state/localStorageService';
import { uploadFile } from '@/upload/uploadPipeline';
import { FakeService, startFeature, user } from '../../../jest/featureStore';
import { resumeUpload } from './backgroundUpload';
import { storeEdits } from './deviceEdits';

jest.mock('@/upload/uploadPipeline', () => ({ uploadFile: jest.fn() }));

const service = new FakeService();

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
