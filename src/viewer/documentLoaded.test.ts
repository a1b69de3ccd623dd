/*
 * Opens a session, takes away access while the document is still loading, and expects the notice
 * that asks for a reload.
 */
import { SocketEvent } from '@/services/socket/socketEvent';
import { NavigationService } from '@/state/navigation/navigationService';
import { FakeService, graphqlError, waitFor } from '../../jest/featureStore';
import { openSession } from '../../jest/viewerSession';
import { eventBuffer } from './collaboration/documentRoom';
import { onDocumentLoaded } from './documentLoaded';

it('tells the user that access was lost while the document was opening', async () => {
  const service = new FakeService();
  const { session, store } = await openSession();
  service.respondWith({
    connection: { statusCode: 403 },
    document: graphqlError('no_permission', 403),
    getAnnotations: graphqlError('no_permission', 403),
  });
  jest.spyOn(NavigationService, 'getRouteStack').mockReturnValue(undefined);
  eventBuffer.start('doc');
  // Calling the registered listeners directly plays the socket event, here before the viewer
  // reports that it has loaded.
  for (const callBack of Object.values(store.getState().websocket.listSocket[SocketEvent.CHANGE_SHARE_SETTING])) {
    callBack({ userIds: [] });
  }
  onDocumentLoaded(session);
  // The loaded handler leaves its requests to run after interactions, so the notice appears some
  // time after it returns.
  await waitFor(() => session.viewer.reloadNotice.get().isOpen);
});
