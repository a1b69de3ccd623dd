/*
 * Checks what happens when changes made here and changes by a colleague cross on their way to the
 * service. The fake service collects what is sent and confirms nothing by itself, so each test
 * decides how long a change counts as being on its way. A colleague's action is played in between,
 * and the tests compare behaviour before and after the confirmation.
 */
import { MANIPULATION_TYPE, SocketEvent } from '@/services/socketEvent';
import { FakeService, settle } from '../../jest/featureStore';
import { openSession, xfdf } from '../../jest/viewerSession';
import { deliver, deliverChange } from './changeDelivery';
import { listenToCollaborators, takeStepOfOther } from './collaboration';

const service = new FakeService();
/**
 * `pagesRemove` counts pages from 1, while the `page` attribute of an annotation counts from 0.
 */
const removal = (page: number) => ({
  type: MANIPULATION_TYPE.REMOVE_PAGE,
  roomId: 'doc',
  option: { pagesRemove: [page] },
});

/** As the service answers, one event after the other. */
const confirmAll = () => {
  // `splice(0)` empties the list before the first confirmation runs, so anything sent in reply
  // stays for the next check.
  for (const [, , confirm] of service.emitted.splice(0)) (confirm as (answer: object) => void)({ statusCode: 200 });
};

// The mark has page="2", which is the third page. Removing page 1 moves it to page="1", removing
// page 3 deletes it, and removing page 4 leaves it alone, so nothing is sent again.
it.each([
  ['moves up with its page', 1, '<square name="mark" page="1"'],
  ['goes with its page', 3, '<id>mark</id>'],
  ['stays before a removed page', 4, undefined],
])('a mark that crosses a removal of pages %s', async (_what, page, corrected) => {
  const { session } = await openSession();
  const change = { roomId: 'doc', userId: 'me', annotationId: 'mark' };
  deliverChange({ ...change, xfdf: xfdf('<add><square name="mark" page="2"/></add>') });
  takeStepOfOther(session, removal(page));
  // The first message is the change itself; the rest are corrections sent because of the step.
  const [, ...more] = service.emitted.map(([, sent]) => (sent as { xfdf: string }).xfdf);
  confirmAll();
  expect(more).toEqual(corrected ? [expect.stringContaining(corrected)] : []);

  // The same kind of step after the confirmation overtakes nothing, so no correction follows.
  takeStepOfOther(session, removal(1));
  expect(service.emitted).toEqual([]);
  expect(session.isOutdated).toBe(false);
});

it('keeps the value of a field that reaches the service after that of a colleague', async () => {
  const { session, store, viewer } = await openSession();
  listenToCollaborators(session, 'doc');
  const field = { annotationId: 'name', xfdf: xfdf('<fields><field name="name"><value>Ann</value></field></fields>') };
  // Plays the colleague's message through the registered listener and returns the number of
  // imports so far, not just the new ones.
  const hear = async () => {
    store.getState().websocket.listSocket.annotationChanged[session.owner]({ ...field, documentId: 'doc' });
    await settle();
    return viewer.told('importAnnotationCommand').length;
  };
  deliverChange({ ...field, roomId: 'doc', userId: 'me' });
  // The own value is still unconfirmed and will reach the service last, so the colleague's value
  // is not imported.
  expect(await hear()).toBe(0);
  confirmAll();
  expect(await hear()).toBe(1);
});

it('puts on its page what a colleague drew before hearing of a step made here', async () => {
  const { session, store, viewer } = await openSession();
  listenToCollaborators(session, 'doc');
  const hear = async (annotationId: string) => {
    const change = { documentId: 'doc', annotationId, xfdf: xfdf(`<add><ink name="${annotationId}" page="2"/></add>`) };
    store.getState().websocket.listSocket.annotationChanged[session.owner](change);
    await settle();
    return viewer.told('importAnnotationCommand').at(-1)?.join();
  };
  // Until this removal is confirmed, incoming annotations are shifted by it: page="2" becomes
  // page="1". Afterwards the sender is taken to know of it, and page="2" stays.
  deliver(SocketEvent.SEND_MANIPULATION_CHANGED, { ...removal(1), userId: 'me' });
  expect(await hear('before')).toContain('page="1"');
  confirmAll();
  expect(await hear('after')).toContain('page="2"');
});

it('offers the stored file when two changes of the pages cross', async () => {
  const { session } = await openSession();
  deliver(SocketEvent.SEND_MANIPULATION_CHANGED, { ...removal(1), userId: 'me' });
  // Unlike an annotation, an overtaken page step can't be corrected and sent again, so the session
  // becomes outdated.
  takeStepOfOther(session, removal(2));
  confirmAll();
  expect(session.isOutdated).toBe(true);
});
