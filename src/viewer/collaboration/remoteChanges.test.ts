/*
 * Feeds room events into an open session and checks what reaches the viewer. Each test subscribes
 * with `subscribeToRoom`, then calls the callbacks that this registers in the store's
 * `websocket.listSocket`, so no real socket takes part. Events run through a queue, which is why
 * promises are flushed before anything is counted. Local changes go through the shared
 * `changeOutbox`, and the fake service keeps them unanswered in `emitted` until `confirmAll` is
 * called.
 */
import { MANIPULATION_TYPE } from '@/xfdf/pageSteps';
import { FakeService, flushPromises } from '../../../jest/featureStore';
import { openSession, xfdf } from '../../../jest/viewerSession';
import { changeOutbox } from '../outbox/changeOutbox';
import { applyPageChange } from './pageChanges';
import { subscribeToRoom } from './remoteChanges';

const service = new FakeService();

/** Confirms all sent events, in order. */
const confirmAll = () => {
  // `splice(0)` empties the list as it is read, so no event is confirmed twice when this is called
  // again.
  for (const [, , confirm] of service.emitted.splice(0)) (confirm as (answer: object) => void)({ statusCode: 200 });
};

/**
 * Without a page revision, `forCurrentPages` passes commands on as they are, so page numbers and
 * older revisions play no part.
 */
async function openShared(pageRevision?: number) {
  const { session, store, viewer } = await openSession({ pageRevision });
  subscribeToRoom(session);
  /** Simulates an incoming change. Resolves to the number of commands the viewer has received so far. */
  const hear = async (change: object) => {
    // The default `documentId` is needed, because a change without the ID of the open document is
    // dropped.
    store.getState().websocket.listSocket.annotationChanged[session.viewer.id]({ documentId: 'doc', ...change });
    await flushPromises();
    return viewer.told('importAnnotationCommand').length;
  };
  return { session, viewer, hear };
}

// The field's XFDF has no date, so the pending state in the outbox decides, not the time of the
// change. The same event is ignored before the confirmation and imported after it.
it("ignores a form field of another user until the user's own value is confirmed", async () => {
  const { hear } = await openShared();
  const field = { annotationId: 'name', xfdf: xfdf('<fields><field name="name"><value>Ann</value></field></fields>') };
  void changeOutbox.deliver({ ...field, roomId: 'doc', userId: 'me' });
  expect(await hear(field)).toBe(0);
  confirmAll();
  expect(await hear(field)).toBe(1);
});

it("imports only new annotations, not the user's own or those of older pages", async () => {
  const { hear } = await openShared(4);
  const annotation = (annotationId: string) => ({
    annotationId,
    xfdf: xfdf(`<add><ink name="${annotationId}" page="0"/></add>`),
  });
  void changeOutbox.deliver({ ...annotation('own'), changeId: 'sent', roomId: 'doc', userId: 'me' });
  confirmAll();
  // The change ID alone identifies this as the client's own change coming back, even after its
  // confirmation.
  expect(await hear({ ...annotation('own'), changeId: 'sent', pageRevision: 4 })).toBe(0);
  // No page change is recorded since revision 3, yet the document is at 4. As 3 + 0 < 4, the
  // annotation was already loaded with the document. For revision 4, 4 + 0 < 4 is false, so the
  // next one is imported.
  expect(await hear({ ...annotation('old'), pageRevision: 3 })).toBe(0);
  expect(await hear({ ...annotation('new'), pageRevision: 4 })).toBe(1);
});

it('moves a late annotation of another user to its current page, if there is one', async () => {
  const { hear, session, viewer } = await openShared(4);
  // `pagesRemove` counts pages from 1, while the `page` attribute counts from 0. This removes
  // index 0, so the annotation on page 0 is dropped and the one on page 2 moves to page 1.
  const option = { pagesRemove: [1] };
  await applyPageChange(session.pages, { type: MANIPULATION_TYPE.REMOVE_PAGE, option, pageRevision: 5 });
  for (const [page, count] of [
    [0, 0],
    [2, 1],
  ]) {
    const command = xfdf(`<add><ink name="on ${page}" page="${page}"/></add>`);
    expect(await hear({ annotationId: `on ${page}`, xfdf: command, pageRevision: 4 })).toBe(count);
  }
  // The backslashes are part of the expected text, since `JSON.stringify` escapes the quotes
  // inside each command.
  expect(JSON.stringify(viewer.told('importAnnotationCommand'))).toContain('page=\\"1\\"');
});

it('ignores changes to a document that has been closed', async () => {
  const { session, store } = await openSession();
  subscribeToRoom(session);
  const command = xfdf('<add><text name="a" page="0" subject="Comment"/></add><modify/><delete/>');
  const late = { documentId: 'doc', annotationId: 'a', xfdf: command };
  store.getState().websocket.listSocket.annotationChanged[session.viewer.id](late);
  // The event is received while the viewer is open, but its queued handler must find
  // `viewer.current` empty and do nothing.
  session.viewer.current = null;
  session.end();
  await flushPromises();
  expect(Object.keys(store.getState().viewer.commentsObject)).toEqual([]);
});

const rotation = { type: MANIPULATION_TYPE.ROTATE_PAGE, option: { angle: 1, rotatePages: [2] } };

// Each row gives the arrival times relative to `start` and the number of rotations that were
// really made. In the first row two events stand for one rotation, in the third four events stand
// for two.
it.each([
  ['received twice', [0, 2], 1],
  ['repeated at once by another user', [0, 100], 2],
  ['repeated at once by another user, both received twice', [0, 2, 100, 102], 2],
  ['repeated later by another user', [0, 600], 2],
])('applies a page change without a revision as often as it was made: %s', async (_what, times, count) => {
  const { session, store, viewer } = await openSession();
  const steps = Array.from({ length: count }, () => rotation);
  // The events are all equal and carry no revision, so their content can't tell a second delivery
  // from a second rotation. The stored steps hold the true number.
  service.respondWith({ document: { document: { manipulationStep: JSON.stringify(steps) } } });
  subscribeToRoom(session);
  const now = jest.spyOn(Date, 'now');
  const start = session.pages.recordReadAt.end + 5000;
  for (const time of times) {
    now.mockReturnValue(start + time);
    store.getState().websocket.listSocket.manipulationChanged[session.viewer.id]({ ...rotation, roomId: 'doc' });
  }
  await flushPromises();
  // Restored before the assertion, so that a failure doesn't leave the clock mocked for later
  // tests.
  now.mockRestore();
  expect(viewer.told('importManipulationSteps')).toHaveLength(count);
});
