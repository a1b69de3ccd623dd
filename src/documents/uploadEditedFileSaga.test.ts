/*
 * Runs the upload saga against a real store with a faked server, and checks what happens to the
 * open document and the callbacks. Each row pairs an upload result with the service that the
 * document should have afterwards.
 */
import { AxiosError } from 'axios';
import * as slice from '@/state/document/documentSlice';
import type { DocumentData } from '@/state/records';
import { uploadToServer } from '@/upload/uploadToServer';
import { FakeService, flushPromises, startFeature } from '../../jest/featureStore';
import { uploadEditedFileSagas } from './uploadEditedFileSaga';

// Replaces the transfer itself, so each case can choose its answer.
jest.mock('@/upload/uploadToServer', () => ({ uploadToServer: jest.fn() }));

const service = new FakeService();
/**
 * Starts with the service 'google', so a failed upload must leave exactly that value.
 */
const document: DocumentData = { _id: 'a', name: 'a.pdf', mimeType: 'application/pdf', service: 'google' };
const uploaded = { status: 201, data: { data: { uploadDocumentToPersonal: { _id: 'a', name: 'a.pdf', size: 9 } } } };

/**
 * Has no `response`, as when the connection drops before the answer arrives.
 */
const noResponse = new AxiosError('Network Error');

// The columns are the outcome, the upload's answer, the expected service and the number of success
// callbacks. The same lost response appears twice, and only the service reported afterwards tells
// success from failure.
it.each([
  ['succeeded', uploaded, 's3', 1],
  ['succeeded without a response', noResponse, 's3', 1],
  ['failed without a response', noResponse, 'google', 0],
  ['rejected', { status: 200, data: { errors: [{ message: 'No', extensions: { code: 'x' } }] } }, 'google', 0],
  ['failed', { status: 500, data: {} }, 'google', 0],
])('updates the open document only if its upload has succeeded: %s', async (_outcome, answer, expected, successes) => {
  const store = await startFeature(uploadEditedFileSagas);
  // Answers the query that the saga sends after a lost response.
  service.respondWith({ document: { document: { ...document, service: expected } } });
  jest.mocked(uploadToServer).mockImplementation(async () => {
    if (answer instanceof Error) throw answer;
    return answer;
  });
  const [callbackSuccess, callbackFailure] = [jest.fn(), jest.fn()];
  // The signed URLs belong to the open document and must survive the update.
  store.dispatch(slice.setDocumentDetail({ ...document, imageSignedUrls: { stamp: 'url' } }));
  store.dispatch(slice.uploadFileToServer({ document, uri: '/tmp/a.pdf', callbackSuccess, callbackFailure }));
  await flushPromises();
  expect(uploadToServer).toHaveBeenCalledWith(
    expect.objectContaining({
      documentId: 'a',
      clientId: 'me',
      file: expect.objectContaining({ uri: 'file:///tmp/a.pdf' }),
    }),
  );
  expect(store.getState().document.documentDetail).toMatchObject({
    service: expected,
    imageSignedUrls: { stamp: 'url' },
  });
  // Exactly one callback may run: [1, 0] after a success, [0, 1] after a failure.
  expect([callbackSuccess, callbackFailure].map(({ mock }) => mock.calls.length)).toEqual([successes, 1 - successes]);
});
