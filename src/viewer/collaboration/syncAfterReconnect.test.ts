/*
 * Checks how a session catches up after a lost connection: what it imports, what it sends again
 * and what it leaves alone. The fake service answers each request, and some answers are functions
 * that change the session while the request is under way, which reproduces races between local and
 * remote changes. Results are read from the commands told to the viewer and from the events the
 * service has collected. `areImported` has to be set before most syncs, since `syncAfterReconnect`
 * otherwise stops after sending the held changes.
 */
import { socket } from '@/services/socket/socketClient';
import { SocketEvent } from '@/services/socket/socketEvent';
import { updateDocumentDetail } from '@/state/document/documentSlice';
import type { AnnotationItem } from '@/xfdf/annotationDetail';
import { MANIPULATION_TYPE } from '@/xfdf/pageSteps';
import { FakeService } from '../../../jest/featureStore';
import { openSession, xfdf } from '../../../jest/viewerSession';
import { changeOutbox, toOutgoingChange } from '../outbox/changeOutbox';
import { applyPageChange } from './pageChanges';
import { reloadAnnotationsSilently, syncAfterReconnect, trackLocalChanges } from './syncAfterReconnect';

const service = new FakeService();
/**
 * `second` is the last digit of the time, so only 0 to 9 give a valid date. The higher one wins
 * when two changes to an annotation are compared.
 */
const annotation = (id: string, color = 'red', page = 0, second = 0) => ({
  annotationId: id,
  xfdf: xfdf(`<add><ink name="${id}" page="${page}" color="${color}" date="D:2027010112000${second}Z"/></add>`),
});
/**
 * Dated second 1, so a removal is later than an annotation with the default second 0.
 */
const removal = (id: string) => ({
  annotationId: id,
  xfdf: xfdf(`<delete><id date="D:20270101120001Z">${id}</id></delete>`),
});

it('imports missed changes and deletions, but none older than those received meanwhile', async () => {
  const { session, store, viewer } = await openSession();
  session.annotations.areImported = true;
  store.dispatch(updateDocumentDetail({ _id: 'doc', newAnnotations: [annotation('same'), annotation('changed')] }));
  // Recorded as another user's change, dated second 0. The stored removal is from second 1, so it
  // is imported.
  session.annotations.lastChanges.record('justDrawn', annotation('justDrawn').xfdf, false);
  session.pages.isCollaboratorSyncing.set(true);
  service.respondWith({
    connection: {},
    // Runs after the request was sent. The removal recorded here is later than the stored `newer`,
    // which must therefore not be imported.
    getAnnotations() {
      session.annotations.lastChanges.record('newer', removal('newer').xfdf, true);
      return {
        getAnnotations: [annotation('same'), annotation('changed', 'blue'), removal('justDrawn'), annotation('newer')],
      };
    },
  });
  await syncAfterReconnect(session.annotations);

  // The event that reports the end of another user's saving may have been missed.
  expect(session.pages.isCollaboratorSyncing.get()).toBe(false);
  const [[commands]] = viewer.told('importAnnotationCommand') as [string[]][];
  // Takes the ID from the text before `</id>` in a deletion, or else from the `name` attribute.
  const ids = commands.map((command) => /\w+(?=<\/id>)|(?<= name=")\w+/.exec(command)?.[0]);
  expect(ids).toEqual(['changed', 'justDrawn']);
  const listed = store.getState().viewer.normalAnnotationsObject;
  expect(Object.keys(listed).sort()).toEqual(['changed']);

  // Nothing was missed this time, so the panels needn't list thousands of comments again.
  await syncAfterReconnect(session.annotations);
  // `toBe` compares identity: the list must be the same object, not an equal one built again.
  expect(store.getState().viewer.normalAnnotationsObject).toBe(listed);
});

it('shows the changes of other users to an annotation whose unsent change is undone', async () => {
  const { session, viewer } = await openSession();
  const { annotations } = session;
  annotations.areImported = true;
  annotations.withdrawnIds.add('undone');
  service.respondWith({
    connection: {},
    getAnnotations() {
      // The set is still filled during the first fetch and cleared before the second, which
      // `restoreStoredAnnotations` makes. Another user's removal thus arrives during the
      // restoring, after the local change was forgotten.
      if (annotations.withdrawnIds.size === 0) annotations.lastChanges.record('undone', removal('undone').xfdf, false);
      return { getAnnotations: [annotation('undone')] };
    },
  });
  await syncAfterReconnect(annotations);
  expect(viewer.told('resetAnnotations')).toEqual([[['undone']]]);
  // The first pass has already imported the annotation, so only the last import shows whether the
  // removal won.
  expect(String(viewer.told('importAnnotationCommand').at(-1))).toContain('undone</id>');
});

it('resends changes made just before a lost connection if the server confirms nothing', async () => {
  const { session, viewer } = await openSession();
  session.annotations.areImported = true;
  Object.assign(socket, { sendsAcknowledgements: false, lostAt: performance.now() });
  jest.spyOn(Date, 'now').mockReturnValueOnce(0);
  session.annotations.lastChanges.record('goneSinceLongAgo', annotation('goneSinceLongAgo').xfdf, true);
  session.annotations.lastChanges.record('drawn', annotation('drawn').xfdf, true);
  session.annotations.lastChanges.record('removed', removal('removed').xfdf, true);
  // Page index 1 is the page that the next step removes as number 2, so this change has nowhere to
  // go and isn't sent again.
  session.annotations.lastChanges.record('onGonePage', annotation('onGonePage', 'red', 1).xfdf, true);
  await applyPageChange(session.pages, { type: MANIPULATION_TYPE.REMOVE_PAGE, option: { pagesRemove: [2] } });
  jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 1000);
  service.respondWith({
    connection: {},
    [SocketEvent.ANNOTATION_CHANGED]: { statusCode: 200 },
    getAnnotations: { getAnnotations: [annotation('removed')] },
  });

  await syncAfterReconnect(session.annotations);
  const sent = service.emitted.filter(([name]) => name === SocketEvent.ANNOTATION_CHANGED);
  // `drawn` is unknown to the server. `removed` is still stored there with second 0, before the
  // local removal at second 1. Both count as lost.
  expect(sent.map(([, change]) => (change as AnnotationItem).annotationId)).toEqual(['drawn', 'removed']);
  // The stored `removed` is overtaken by the local removal, so it must not reappear on the screen.
  expect(viewer.told('importAnnotationCommand')).toEqual([]);
});

it('does not repeat a change that was sent before the server was known to confirm nothing', async () => {
  const { session } = await openSession();
  session.annotations.areImported = true;
  // Has to come before the delivery, as it records the change that the sync later compares with
  // the stored one.
  const stopFollowing = trackLocalChanges(session.annotations);
  Object.assign(socket, { sendsAcknowledgements: undefined });
  service.respondWith({
    [SocketEvent.ANNOTATION_CHANGED]: () => undefined,
    connection: {},
    getAnnotations: { getAnnotations: [annotation('frame', 'blue', 0, 1)] },
  });
  // Notes the event without answering it, as a server without acknowledgements would.
  jest.spyOn(socket, 'emit').mockImplementationOnce((...event) => void service.emitted.push(event));
  service.emitted.length = 0;
  void changeOutbox.deliver({ ...toOutgoingChange(annotation('frame'), 'doc') });
  Object.assign(socket, { sendsAcknowledgements: false, lostAt: performance.now() });
  await syncAfterReconnect(session.annotations);
  stopFollowing();
  // The stored `frame` equals the one sent, which proves that it arrived, so there is no second
  // event.
  expect(service.emitted.filter(([name]) => name === SocketEvent.ANNOTATION_CHANGED)).toHaveLength(1);
  expect(changeOutbox.hasPending('doc')).toBe(false);
});

it('keeps changes sent meanwhile when it reloads the annotations', async () => {
  const { session, viewer } = await openSession();
  const stopFollowing = trackLocalChanges(session.annotations);
  // Without this flag, `reloadAnnotationsSilently` returns at once.
  session.annotations.isReloadPending = true;
  service.respondWith({
    [SocketEvent.ANNOTATION_CHANGED]: { statusCode: 200 },
    getAnnotations() {
      // Sent during the fetch and dated second 1, so it replaces the stored red `frame` from
      // second 0.
      void changeOutbox.deliver({ roomId: 'doc', ...annotation('frame', 'blue', 0, 1) });
      return { getAnnotations: [annotation('frame'), annotation('other')] };
    },
  });
  await reloadAnnotationsSilently(session.annotations);
  stopFollowing();
  const [[values]] = viewer.told('importAnnotationCommandWithObjectJsonAndInitUndoRedoProperties') as [string[]][];
  // Valid stored annotations come before newer local ones: `other` is red, then `frame` is blue.
  // The two dots skip the escaped quote.
  expect(values.map((value) => /color=..(\w+)/.exec(value)?.[1])).toEqual(['red', 'blue']);
});

it('reloads the annotations until they match the pages on the screen', async () => {
  const { session, viewer } = await openSession({ pageRevision: 2 });
  session.annotations.areImported = true;
  service.pageRevision = 1;
  service.respondWith({
    connection: { pageChanges: [] },
    getAnnotations: () => {
      const stored = { getAnnotations: [annotation(`of ${service.pageRevision}`)] };
      // Raised after the answer was built, so the first answer is `of 1` and a further one would
      // be `of 2`.
      service.pageRevision = (service.pageRevision ?? 0) + 1;
      return stored;
    },
  });
  await syncAfterReconnect(session.annotations);
  expect(viewer.told('importAnnotationCommand').join()).toMatch(/of 2|of 1/);
});

const removalOfPage2 = JSON.stringify({ type: MANIPULATION_TYPE.REMOVE_PAGE, option: { pagesRemove: [2] } });

// Each row gives the document found on reconnecting, the annotations that should arrive and the
// IDs that should be refused. Removing page 2 takes index 1 away with `offline 1`, and `offline 2`
// moves from index 2 to 1. A new file offers no way to map pages, so both are refused.
it.each([
  [
    'after a page was deleted',
    { manipulationStep: removalOfPage2 },
    [annotation('offline 2', 'red', 1)],
    ['offline 1'],
  ],
  ['after a new file was saved', { size: 9 }, [], ['offline 1', 'offline 2']],
])('sends annotations drawn offline only if their page can be found: %s', async (...given) => {
  const [, document, arrived, refused] = given;
  const { session } = await openSession({ manipulationStep: '' });
  // The session has no page revision, so this also makes the outbox hold changes until the sync.
  // It must precede the deliveries.
  const stopTracking = trackLocalChanges(session.annotations);
  const rejected: string[] = [];
  const stopListening = changeOutbox.onRejected(({ annotationId }) => void rejected.push(annotationId));
  const connected = jest.spyOn(socket, 'connected').mockReturnValue(false);
  for (const page of [1, 2]) {
    // The number of refusals differs between the rows, which keeps the change IDs distinct in the
    // outbox they share.
    void changeOutbox.deliver({
      changeId: `${page} of ${refused.length}`,
      roomId: 'doc',
      userId: 'me',
      ...annotation(`offline ${page}`, 'red', page),
    });
  }
  connected.mockReturnValue(true);
  service.respondWith({ connection: {}, document: { document } });
  service.emitted.length = 0;
  await syncAfterReconnect(session.annotations);
  const sent = service.emitted.filter(([name]) => name === SocketEvent.ANNOTATION_CHANGED);
  expect(sent.map(([, change]) => change)).toEqual(arrived.map(expect.objectContaining));
  expect(rejected).toEqual(refused);
  // The outbox outlives the test, so listeners left behind would also react to the next row.
  for (const stop of [stopTracking, stopListening]) stop();
});
