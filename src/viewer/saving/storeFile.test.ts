/*
 * Checks which outcome `storeFile` reports for various upload results. The first table covers
 * retries and the search for a change whose response was lost, the second a disconnected socket.
 * Sessions start at page revision 4, so a stored file leads to 5.
 */
import { socket } from '@/services/socket/socketClient';
import { syncFileToS3V2 } from '@/upload/storageUpload';
import { type PageChange, StoredFile } from '@/xfdf/pageSteps';
import { FakeService } from '../../../jest/featureStore';
import { openSession } from '../../../jest/viewerSession';
import { applyPageChange } from '../collaboration/pageChanges';
import { documentToStore, storeFile } from './storeFile';

jest.mock('@/services/nativeModules', () => ({ ThumbnailGenerator: { generate: async () => ({ uri: 'a.jpg' }) } }));
jest.mock('@/platform/files/discardFile', () => ({ discardFile: async () => {} }));
// The upload data must not be empty, or storing would stop with an error. `syncFileToS3V2` is left
// for each test to control.
jest.mock('@/upload/storageUpload', () => ({
  uploadDocumentWithThumbnailToS3: async () => ({ encodedUploadData: 'signed' }),
  syncFileToS3V2: jest.fn(),
}));

const service = new FakeService();
const failure = (code: string) => ({ response: { data: { error: { code, statusCode: 400 } } } });
const lost = new Error('Network Error');

// Each answer is for one upload attempt, and undefined means success. In the third row, the error
// on the second attempt counts as lost, and the room's page changes then reveal the success.
it.each([
  ['at once', [undefined], 'done'],
  ['after no response', [lost, undefined], 'done'],
  ['although no response and then an error arrived', [lost, failure('internal_error')], 'done'],
  ['not at all', [lost, lost], 'lost'],
  ['not after a page change', [failure('pages_changed')], 'conflict'],
])('detects whether a file was saved: %s', async (_what, answers, expected) => {
  const { session } = await openSession({ pageRevision: 4 });
  // Filled during the upload, since the change id is not known earlier. The service returns this
  // array only where 'done' is expected.
  const told: PageChange[] = [];
  service.respondWith({ connection: () => ({ pageChanges: expected === 'done' ? told : [] }) });
  const waiting = [...answers];
  jest.mocked(syncFileToS3V2).mockImplementation(async ({ changeId }) => {
    told[0] = { type: StoredFile.SAME_CONTENT, changeId, pageRevision: 5 };
    const answer = waiting.shift();
    if (answer) throw answer;
    void applyPageChange(session.pages, told[0]);
    return {} as never;
  });
  const storing = { document: documentToStore(session.viewer), pageChange: StoredFile.SAME_CONTENT, maxAttempts: 2 };
  expect(await storeFile(session.pages, { path: 'a.pdf', pageRevision: 4 }, storing)).toBe(expected);
  // Proves that the retry took place: rows starting with `lost` need both attempts.
  expect(waiting).toEqual([]);
});

it.each([
  ['same pages', undefined, 'done', 5],
  ['pages changed by other users', failure('pages_changed'), 'conflict', 4],
])(
  'saves a file without a live connection only if the pages match: %s',
  async (_what, answer, expected, pageRevision) => {
    const { session } = await openSession({ pageRevision: 4 });
    jest.spyOn(socket, 'connected').mockReturnValue(false);
    // Unlike above, this mock applies no change itself, so revision 5 must come from `storeFile`
    // handling the response.
    jest
      .mocked(syncFileToS3V2)
      .mockImplementation(() => (answer ? Promise.reject(answer) : Promise.resolve({} as never)));
    const storing = { document: documentToStore(session.viewer), pageChange: StoredFile.NEW_CONTENT };
    expect(await storeFile(session.pages, { path: 'a.pdf', pageRevision: 4 }, storing)).toBe(expected);
    expect(session.viewer.document.pageRevision).toBe(pageRevision);
  },
);
