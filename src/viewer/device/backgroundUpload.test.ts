/*
 * Runs startUpload and resumeUploads with a mocked upload pipeline and a fake service, while
 * pending records and edits pass through the real outbox modules. A test sets up how uploadFile,
 * the document list or the file system answers, starts or resumes uploads, then checks two
 * results: the edits that the service received, in order, and the files that still wait. The
 * failure variable, the mocks and the stored records are shared, so they are reset before each
 * test.
 */
import { fileStore } from '@/platform/files/fileStore';
import { haveSameContent } from '@/platform/files/haveSameContent';
import { ToastService } from '@/services/dialogs/toastService';
import { socket } from '@/services/socket/socketClient';
import { authenticationSuccess, setOrgSelect, signOut } from '@/state/authentication/authenticationSlice';
import { LocalStorageService, StorageKey } from '@/state/localStorageService';
import { uploadFile } from '@/upload/uploadPipeline';
import type { FailureKind } from '@/upload/uploadQueue';
import { FakeService, flushPromises, startFeature, user } from '../../../jest/featureStore';
import { DeviceEdits } from '../outbox/deviceEdits';
import {
  addPendingUpload,
  type BackgroundUploadRecord,
  changePendingUpload,
  readPendingUploads,
} from '../outbox/pendingUploads';
import { resumeUploads, startUpload } from './backgroundUpload';

// The code under test both constructs UnacceptableFile and checks for it with instanceof, so the
// mock must supply a real class.
jest.mock('@/upload/uploadPipeline', () => ({ UnacceptableFile: class extends Error {}, uploadFile: jest.fn() }));
jest.mock('@/platform/files/haveSameContent', () => ({ haveSameContent: jest.fn() }));

const service = new FakeService();
const exists = jest.spyOn(fileStore, 'exists');
const tellFailure = jest.spyOn(ToastService, 'error').mockReturnValue(undefined);

/** If undefined, the upload succeeds. */
let failure: [string, FailureKind?] | undefined;

beforeEach(() => {
  failure = undefined;
  exists.mockResolvedValue(true);
  service.respondWith({ annotationChanged: { statusCode: 200 }, getDocuments: { getDocuments: { documents: [] } } });
  service.emitted.length = 0;
  // Clearing forgets the earlier calls but keeps the stubbed return value. uploadFile is fully
  // reset instead, because some tests replace its implementation.
  tellFailure.mockClear();
  jest
    .mocked(uploadFile)
    .mockReset()
    .mockImplementation(async ({ name }, { uploadSuccess, uploadFailure }) =>
      failure ? uploadFailure(...failure) : uploadSuccess({ _id: `document ${name}` }),
    );
  LocalStorageService.save(StorageKey.dataUploadBackground, '');
});

/**
 * The id equals the name, so tests can address a pending record by its file name.
 */
const recordOf = (name: string, given?: Partial<BackgroundUploadRecord>) =>
  ({ id: name, name, uri: `file:///${name}`, ownerId: user._id, ...given }) as BackgroundUploadRecord;

const editsOf = (name: string) => ({ changes: [], fields: [{ annotationId: `field ${name}`, xfdf: '<xfdf/>' }] });

/** Uploads a file. By default, its viewer closes at once. */
function start(name: string, given?: Partial<BackgroundUploadRecord>, untilClosed = Promise.resolve()) {
  const edits = new DeviceEdits();
  for (const field of editsOf(name).fields) edits.addField(field);
  return startUpload(recordOf(name, given), edits, untilClosed, {});
}

/**
 * The room is the id of the uploaded document, so each pair shows which document received which
 * edit.
 */
const told = () =>
  service.emitted.map(([, change]) => {
    const { roomId, annotationId } = change as { roomId: string; annotationId: string };
    return [roomId, annotationId];
  });
const arrived = (...names: string[]) => names.map((name) => [`document ${name}`, `field ${name}`]);
const waiting = () => readPendingUploads().map(({ record }) => record.name);

it('sends only the edits of a file that was uploaded before the app closed', async () => {
  await startFeature();
  // A record that already has its document skips sendOnce. Only the replay of its edits and its
  // removal are left.
  addPendingUpload({ record: recordOf('a', { document: { _id: 'document a' } }), edits: editsOf('a') });
  await resumeUploads();
  expect(uploadFile).not.toHaveBeenCalled();
  expect(told()).toEqual(arrived('a'));
  expect(waiting()).toEqual([]);
});

// The last column counts uploads. An existing document replaces the upload only if its id is not
// among the earlier ones and its content is the same.
it.each([
  ['only the response is missing', [], true, 0],
  ['an equal document existed before', ['document a'], true, 1],
  ['a new document only has the same name and size', [], false, 1],
])('uploads a file again unless it has already arrived: %s', async (_case, earlierIds, isSame, times) => {
  await startFeature();
  const document = { _id: 'document a', name: 'a', size: 9, signedUrl: 'https://a' };
  service.respondWith({ getDocuments: { getDocuments: { documents: [document] } } });
  jest.mocked(haveSameContent).mockResolvedValue(isSame);
  // Having earlierIds, even an empty list, marks an earlier attempt and makes sendOnce search
  // before it uploads. The size must match the listed document's 9.
  const record = recordOf('a', { size: 9, earlierIds });
  addPendingUpload({ record, edits: editsOf('a') });
  await resumeUploads();
  expect(uploadFile).toHaveBeenCalledTimes(times);
  expect(told()).toEqual(arrived('a'));
});

it('continues in the uploaded document if only the response is missing', async () => {
  await startFeature();
  const [earlier, document] = ['earlier', 'document a'].map((_id) => ({
    _id,
    name: 'a',
    size: 9,
    signedUrl: 'https://a',
  }));
  // The first list is read before the upload and makes 'earlier' a known id. The second is read
  // after the failure, where only 'document a' is new.
  const lists = [[earlier], [document, earlier]];
  service.respondWith({ getDocuments: () => ({ getDocuments: { documents: lists.shift() } }) });
  jest.mocked(haveSameContent).mockResolvedValue(true);
  // The kind 'unanswered' becomes a ConnectionFailure, which is what triggers the second search.
  failure = ['Network Error', 'unanswered'];
  await expect(start('a', { size: 9 })).resolves.toMatchObject({ _id: 'document a' });
  expect(told()).toEqual(arrived('a'));
});

it.each([
  ['without a connection', ['Network Error', 'unanswered'], 0],
  ['whose session had ended', ['Something went wrong', 'signedOut'], 0],
  ['rejected for today', ['Try again tomorrow.'], 1],
  ['rejected with a message about the network', ['Cancelled by your network team.'], 1],
] as [string, [string, FailureKind?], number][])(
  'keeps a file %s until it is uploaded with its edits',
  async (_case, reason, notices) => {
    await startFeature();
    failure = reason;
    // Adding the reason makes the ids differ between cases, such as 'aTry again tomorrow.'.
    // Notices are shown once per id for as long as the module lives, so a reused id would stay
    // silent.
    for (const name of ['a', 'b']) await start(name + reason);
    await resumeUploads();
    // Both files have failed twice by now, but each may be announced only once.
    expect(tellFailure).toHaveBeenCalledTimes(2 * notices);
    failure = undefined;
    await start('c');
    await resumeUploads();
    // The new file goes first because its start is awaited. The resumed ones follow in the order
    // of the pending list, b before a.
    expect(told()).toEqual(arrived('c', `b${reason}`, `a${reason}`));
    expect(waiting()).toEqual([]);
  },
);

it.each([
  ['is rejected for good', true, 'File type must be: .pdf.'],
  ['no longer exists', false, expect.stringContaining('Unable to save document')],
])('discards a file that %s, and shows the error', async (_case, isThere, msg) => {
  await startFeature();
  exists.mockResolvedValue(isThere);
  // The second case never gets this far: sendOnce throws before uploading if the file is missing.
  failure = ['File type must be: .pdf.', 'forGood'];
  await expect(start('a')).rejects.toThrow();
  expect(tellFailure).toHaveBeenCalledWith({ msg });
  expect(waiting()).toEqual([]);
});

it('uploads a file to the present workspace if its owner has left the earlier one', async () => {
  const store = await startFeature();
  service.respondWith({
    getOrganizationDocuments: { getDocuments: { documents: [] } },
    orgsOfUser: { orgsOfUser: [{ organization: { _id: 'present' } }] },
  });
  // The user's only organization is now 'present', so the rejection for 'left' leads to a second
  // attempt with the present destination.
  store.dispatch(setOrgSelect({ org: { organization: { _id: 'present' } } }));
  jest
    .mocked(uploadFile)
    .mockImplementation(async ({ name, orgId }, { uploadSuccess, uploadFailure }) =>
      orgId === 'present' ? uploadSuccess({ _id: `document ${name}` }) : uploadFailure('No permission'),
    );
  await start('a', { orgId: 'left' });
  expect(told()).toEqual(arrived('a'));
  expect(waiting()).toEqual([]);
});

it('keeps the files of a signed-out user without blocking those of the next user', async () => {
  const store = await startFeature();
  let arrive = () => {};
  jest.mocked(uploadFile).mockImplementationOnce(async (_file, { uploadSuccess }) => {
    arrive = () => uploadSuccess({ _id: 'document a' });
  });
  const uploads = [start('a'), start('b')];
  // Lets the first upload reach uploadFile, so that arrive is set. The second still waits for the
  // upload lock.
  await flushPromises();
  store.dispatch(signOut());
  store.dispatch(authenticationSuccess({ accessToken: 't', currentUser: { ...user, _id: 'colleague' } }));
  // The response comes after the change of user. The document is remembered in the record of a,
  // but its edits are held back; b stops before uploading.
  arrive();
  await Promise.all(uploads);
  await start('c', { ownerId: 'colleague' });
  expect(told()).toEqual(arrived('c'));
  expect(waiting()).toEqual(['b', 'a']);

  store.dispatch(authenticationSuccess({ accessToken: 't', currentUser: user }));
  await resumeUploads();
  expect(told()).toEqual(arrived('c', 'b', 'a'));
  // One upload each for a, c and b. On resuming, a needs only its edits sent.
  expect(uploadFile).toHaveBeenCalledTimes(3);
  expect(tellFailure).not.toHaveBeenCalled();
});

it('retries the upload of an open file only after it is closed, with its latest edits', async () => {
  await startFeature();
  let close = () => {};
  const untilClosed = new Promise<void>((resolve) => {
    close = resolve;
  });
  failure = ['Try again tomorrow.'];
  await start('a', {}, untilClosed);
  failure = undefined;
  // The failed upload has ended, but the file's lock is held until untilClosed resolves, so this
  // call has to wait.
  const resumed = resumeUploads();
  await flushPromises();
  expect(uploadFile).toHaveBeenCalledTimes(1);
  // The record changes while the retry is waiting. The upload reads it again once it has the lock,
  // so these edits replace 'field a'.
  changePendingUpload('a', ({ record }) => ({ record, edits: editsOf('drawn last') }));
  close();
  await resumed;
  expect(told()).toEqual([['document a', 'field drawn last']]);
});

it('finishes an upload without a live connection, and keeps the edits on the device', async () => {
  await startFeature();
  // Swallows one message, so no confirmation comes. The replay stops waiting after its timeout and
  // the file's record is removed, since the outbox now holds the edits.
  jest.spyOn(socket, 'emit').mockImplementationOnce(() => {});
  await expect(start('a')).resolves.toMatchObject({ _id: 'document a' });
  expect(waiting()).toEqual([]);
  expect(LocalStorageService.getString(StorageKey.unsentChanges)).toContain('field a');
});
