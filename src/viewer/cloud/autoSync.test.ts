/*
 * Plays one auto-sync from request to saved file, with fake time, a fake viewer and a mocked
 * upload. The socket's reconnect listener and the session's message callback are captured, so the
 * test can trigger both by hand.
 */
import * as writing from '@/cloud/writeToDrive';
import { ObservableValue } from '@/platform/basics/observableValue';
import { socket } from '@/services/socket/socketClient';
import { FakeService, startFeature } from '../../../jest/featureStore';
import type { RenderDialog } from '../session/OpenDialog';
import type { SharedAnnotations } from '../session/SharedAnnotations';
import type { ViewerSession } from '../session/ViewerSession';
import { AutoSync } from './autoSync';

const document = {
  _id: 'a',
  remoteId: 'r',
  service: 'google',
  mimeType: 'application/pdf',
  enableGoogleSync: true,
  newAnnotations: [{ annotationId: 'a', xfdf: '' }],
};
const permission = { type: 'checkSyncPermission', allowSync: true, dataSync: { annotations: [{}] } };

it('repeats a sync request after no response or a failed upload until the file is saved', async () => {
  const service = new FakeService();
  await startFeature();
  jest.useFakeTimers();
  // The first upload fails and the second returns a pair of versions, so a sync needs two
  // permissions before it is done.
  const write = jest.spyOn(writing, 'writeToDrive').mockResolvedValueOnce('failed');
  write.mockResolvedValueOnce(['v1', 'v2']);
  let reconnect = () => {};
  jest.spyOn(socket, 'onConnect').mockImplementation((listener) => {
    reconnect = listener;
    return () => {};
  });
  let hear = (_news: object) => {};
  const current = { saveDocument: async () => 'file:///a.pdf', setSyncDocumentStatus: () => {} };
  const viewer = { current, document, documentId: document._id };
  const annotations = { viewer, areImported: true } as unknown as SharedAnnotations;
  // Keeps the callback of the first subscription, through which the test later delivers the
  // server's messages.
  const listen: ViewerSession['listen'] = ([{ callBack }]) => {
    hear = callBack;
    return () => {};
  };
  // The spies must be in place before this, since starting registers the listeners that the test
  // captures.
  const stop = new AutoSync(annotations, new ObservableValue<RenderDialog | undefined>(undefined), listen).start();

  // No permission follows the first request, so after the reconnect it is sent again. The
  // permission then leads to the failed upload, and the 7 seconds leave time for a third request.
  await jest.advanceTimersByTimeAsync(4000);
  reconnect();
  await jest.advanceTimersByTimeAsync(4000);
  hear(permission);
  await jest.advanceTimersByTimeAsync(7000);
  hear(permission);
  // Advancing by 0 lets pending promises finish without moving the clock.
  await jest.advanceTimersByTimeAsync(0);
  // The file is saved by now, so another reconnect must not add a fourth request to the list
  // below.
  reconnect();
  await jest.advanceTimersByTimeAsync(4000);
  const request = 'requestAutoSync';
  expect(service.emitted.map(([event]) => event)).toEqual([request, request, request, 'responseAutoSync']);

  // The server may also send permission without a request.
  hear(permission);
  await jest.advanceTimersByTimeAsync(0);
  // Two uploads belong to the requests, the third to the permission that came unasked.
  expect(write).toHaveBeenCalledTimes(3);
  stop();
});
