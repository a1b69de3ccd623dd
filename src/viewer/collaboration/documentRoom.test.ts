/*
 * Checks how `eventBuffer` reports gaps when a document opens, by starting it, joining the room
 * and reading `areComplete` from `flush`.
 */
import { FakeService, startFeature } from '../../../jest/featureStore';
import { changeOutbox } from '../outbox/changeOutbox';
import { eventBuffer, joinRoom } from './documentRoom';

const done = { message: '', statusCode: 200 };

it.each([
  ['none', {}, true],
  ['changes that were still being sent', { isCommented: true }, false],
  ['those before a late entry into the room', { isSlow: true }, false],
])(
  'detects whether events may be missing when a document opens: %s',
  async (_what, { isCommented, isSlow }: Record<string, boolean>, areComplete) => {
    const service = new FakeService();
    await startFeature(function* nothing() {});
    const taken = isCommented && changeOutbox.deliver({ annotationId: 'a', xfdf: '', roomId: 'doc', userId: 'me' });
    // Has to run between sending and confirming, because `start` takes its first gap flag from
    // `changeOutbox.hasPending`.
    eventBuffer.start('doc');
    for (const [, , confirm] of service.emitted.splice(0)) (confirm as (answer: object) => void)(done);
    await taken;
    // Without this answer, the 1 ms timeout of `joinRoom` runs out and records a gap.
    if (!isSlow) service.respondWith({ connection: done });
    await joinRoom('doc', undefined, 1);
    expect(eventBuffer.flush().areComplete).toBe(areComplete);
  },
);
