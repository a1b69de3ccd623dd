/*
 * Tests how the socket client treats late acknowledgements and a change of user, against a fake
 * connection that records what is sent. Both tests share the one exported socket, so the
 * acknowledgement flag that the first leaves true still holds in the second.
 */
import { authenticationSuccess } from '@/state/authentication/authenticationSlice';
import { startFeature, user } from '../../../jest/featureStore';
import { socket } from './socketClient';

const sent: unknown[][] = [];
jest.mock('socket.io-client', () => ({
  io: () => ({
    io: {},
    // Handlers are dropped, so no connect or disconnect ever fires here.
    on: () => {},
    close: () => {},
    sendBuffer: [],
    connected: true,
    emit: (...event: unknown[]) => sent.push(event),
  }),
}));

it('reports a late response even after it has treated silence as success', async () => {
  await startFeature();
  socket.startConnectionWithQuery();
  const onAnswer = jest.fn();
  jest.useFakeTimers();
  socket.emit('annotationChanged', {}, onAnswer);
  jest.advanceTimersByTime(3000);
  expect(onAnswer.mock.calls).toEqual([[]]);
  const refused = { message: '', statusCode: 403 };
  // The last message is the test's own. Its third element is the callback that emit has wrapped,
  // so calling it plays the server's late acknowledgement.
  const [, , answer] = sent.at(-1) ?? [];
  (answer as typeof onAnswer)(refused);
  expect(onAnswer.mock.calls).toEqual([[], [refused]]);
  expect(socket.sendsAcknowledgements).toBe(true);
  jest.useRealTimers();
});

it('counts as disconnected until the connection belongs to the current user', async () => {
  const store = await startFeature();
  socket.startConnectionWithQuery();
  expect(socket.connected()).toBe(true);
  // The fake still says that it is connected, so only the changed user ID can turn the result to
  // false.
  store.dispatch(authenticationSuccess({ accessToken: 't', currentUser: { ...user, _id: 'other' } }));
  expect(socket.connected()).toBe(false);
  socket.startConnectionWithQuery();
  expect(socket.connected()).toBe(true);
});
