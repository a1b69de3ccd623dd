import { startFeature } from '../../../jest/featureStore';
import { socket } from './socketClient';

const sent: unknown[][] = [];
jest.mock('socket.io-client', () => ({
  io: () => ({ on: () => {}, sendBuffer: [], connected: true, emit: (...event: unknown[]) => sent.push(event) }),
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
  const [, , answer] = sent.at(-1) ?? [];
  (answer as typeof onAnswer)(refused);
  expect(onAnswer.mock.calls).toEqual([[], [refused]]);
  expect(socket.sendsAcknowledgements).toBe(true);
  jest.useRealTimers();
});
