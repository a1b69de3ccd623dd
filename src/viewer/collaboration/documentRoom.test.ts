import { FakeService, startFeature } from '../../../jest/featureStore';
import { changeOutbox } from '../outbox/changeOutbox';
import { eventBuffer, joinRoom } from './documentRoom';

const done = { message: '', statusCode: 200 };

it.each([
  ['nothing', {}, true],
  ['what was on its way from here at the beginning', { isCommented: true }, false],
  ['what happens before the room is entered', { isSlow: true }, false],
])('an opening misses %s', async (_what, { isCommented, isSlow }: Record<string, boolean>, areComplete) => {
  const service = new FakeService();
  await startFeature(function* nothing() {});
  const taken = isCommented && changeOutbox.deliver({ annotationId: 'a', xfdf: '', roomId: 'doc', userId: 'me' });
  eventBuffer.start('doc');
  for (const [, , confirm] of service.emitted.splice(0)) (confirm as (answer: object) => void)(done);
  await taken;
  if (!isSlow) service.respondWith({ connection: done });
  await joinRoom('doc', undefined, 1);
  expect(eventBuffer.flush().areComplete).toBe(areComplete);
});
