/*
 * Checks that a rejected resolve also takes back the reply that was added with it. The fake
 * service records each emitted change together with its answer callback, so the test chooses when
 * and how the server answers.
 */
import { socket } from '@/services/socket/socketClient';
import { mergeCommentsObject } from '@/state/viewer/viewerSlice';
import { AnnotationEvent } from '@/xfdf/xfdfVocabulary';
import { FakeService, flushPromises } from '../../../jest/featureStore';
import { openSession, xfdf } from '../../../jest/viewerSession';
import { commentThreads } from './commentThreads';

const service = new FakeService();
socket.sendsAcknowledgements = true;

it('deletes the automatic reply about a resolved thread if resolving is rejected', async () => {
  const { session, store } = await openSession();
  const root = { annotationId: 'root', xfdf: xfdf('<add><text name="root" page="0" title="ann@example.com"/></add>') };
  store.dispatch(mergeCommentsObject({ annotations: [root] }));
  service.respondWith({ getAnnotations: { getAnnotations: [root] } });
  const isDone = commentThreads(session).contextValues?.toggleResolveComment?.(root, true);
  // The automatic reply appears at once, so that the user's next reply comes below it.
  expect(Object.keys(store.getState().viewer.commentsObject.root.replyLists)).toHaveLength(1);
  while (service.emitted.length < 2) await flushPromises();
  const [, reply] = service.emitted.map(([, change]) => change as { annotationId: string });
  // Answers follow the order of sending: the root's change gets 403 and the reply gets 200. This
  // is the one combination that makes the code delete the reply.
  for (const [index, statusCode] of [403, 200].entries()) {
    (service.emitted[index][2] as (answer: object) => void)({ message: '', statusCode });
  }

  // The deletion goes out only once both earlier answers are known.
  while (service.emitted.length < 3) await flushPromises();
  (service.emitted[2][2] as (answer: object) => void)({ message: '', statusCode: 200 });

  expect(await isDone).toBe(false);
  expect(service.emitted[2][1]).toMatchObject({
    annotationId: reply.annotationId,
    annotationAction: AnnotationEvent.DELETE,
    roomId: 'doc',
  });
  // The stored annotations contain only the root, so restoring them drops the reply.
  expect(store.getState().viewer.commentsObject.root.replyLists).toEqual({});
});
