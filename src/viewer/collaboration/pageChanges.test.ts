/*
 * Runs page changes through a session with a fake service and checks what reaches the viewer, the
 * store and the caller. With revisions, a requested step stays pending until the server's copy, a
 * rejection or the list of missed changes settles it. Without revisions, the step is applied as
 * soon as it is sent. The tests share one service, so its record of sent messages is emptied
 * before each.
 */
import { socket } from '@/services/socket/socketClient';
import { SocketEvent } from '@/services/socket/socketEvent';
import { mergeCommentsObject } from '@/state/viewer/viewerSlice';
import { MANIPULATION_TYPE, type PageChange, StoredFile } from '@/xfdf/pageSteps';
import { FakeService, flushPromises } from '../../../jest/featureStore';
import { openSession, xfdf } from '../../../jest/viewerSession';
import { applyMissedPageChanges, applyPageChange, applyPageEvent, requestPageStep } from './pageChanges';

const service = new FakeService();
/**
 * Pages count from 1 here but from 0 in the annotations' XFDF: `removal(1)` deletes the annotation
 * on page 0 and moves the one on page 2 to page 1.
 */
const removal = (page: number, pageRevision?: number): PageChange => ({
  type: MANIPULATION_TYPE.REMOVE_PAGE,
  option: { pagesRemove: [page] },
  pageRevision,
});
const annotation = (name: string, page: number) => ({
  annotationId: name,
  xfdf: xfdf(`<add><square name="${name}" page="${page}"/></add>`),
});

beforeEach(() => {
  service.emitted.length = 0;
});

it('applies a page change only once to pages, annotations, bookmarks and the revision', async () => {
  const bookmarks = JSON.stringify([{ page: 3, bookmark: [{ email: 'me', message: 'Prices' }] }]);
  const { session, store, viewer } = await openSession({ pageRevision: 4, bookmarks });
  store.dispatch(mergeCommentsObject({ annotations: [annotation('gone', 0), annotation('moved', 2)] }));
  await applyPageChange(session.pages, removal(1, 5));
  // Revision 5 is no longer above the present one, so this repeat returns before it reaches the
  // viewer.
  await applyPageChange(session.pages, removal(1, 5));
  const maps = store.getState().viewer;
  expect(viewer.told('importManipulationSteps')).toHaveLength(1);
  expect(session.viewer.document).toMatchObject({ pageRevision: 5, bookmarks: expect.stringContaining('"page":2') });
  expect(maps.normalAnnotationsObject).toEqual({
    moved: expect.objectContaining({ pageNumber: 1, xfdf: expect.stringContaining('page="1"') }),
  });
});

it('requests the page changes that are missing before a new one', async () => {
  const { session, viewer } = await openSession({ pageRevision: 1 });
  // The document is at 1 and revision 3 arrives, so 2 is missing. The response also contains 3,
  // which is applied from this list and not a second time from the event.
  service.respondWith({ [SocketEvent.CONNECTION]: { pageChanges: [removal(1, 2), removal(2, 3)] } });
  await applyPageChange(session.pages, removal(2, 3));
  expect(viewer.told('importManipulationSteps').map(([step]) => JSON.parse(step as string).pageRevision)).toEqual([
    2, 3,
  ]);
});

it.each([
  ['the server confirms it', 200, [0], 'done'],
  ['another user was faster', 409, [], 'conflict'],
  ['the missed changes do not contain it', undefined, [], 'lost'],
  ['the missed changes contain it', undefined, [0], 'done'],
])('reports the result of a page change if %s', async (_what, statusCode, told, expected) => {
  const { session, viewer } = await openSession({ pageRevision: 4 });
  const code = statusCode === 409 ? 'pages_changed' : undefined;
  service.respondWith({ [SocketEvent.SEND_MANIPULATION_CHANGED]: () => statusCode && { statusCode, code } });
  // Not awaited yet, since the outcome stays open until the steps below settle it.
  const outcome = requestPageStep(session.pages, removal(1), 4);
  await flushPromises();
  expect(viewer.told('importManipulationSteps')).toEqual([]);
  const [, sent] = service.emitted[0];
  // The copy keeps the `changeId` that was sent, by which `applyPageChange` finds the waiting
  // request. Revision 5 directly follows 4, so no room is joined to fill a gap.
  const pageChanges = told.map(() => ({ ...(sent as PageChange), pageRevision: 5 }));
  if (statusCode) for (const change of pageChanges) await applyPageChange(session.pages, change);
  else {
    // Even an empty list counts as an answer and settles the request as lost. If the list contains
    // the step, "done" comes first and the later "lost" has no effect.
    service.respondWith({ [SocketEvent.CONNECTION]: { pageChanges } });
    await applyMissedPageChanges(session.pages);
  }
  expect(await outcome).toBe(expected);
  expect(viewer.told('importManipulationSteps')).toHaveLength(told.length);
});

it('applies a page change only once and only online if the server has no page revisions', async () => {
  const { session, viewer } = await openSession();
  expect(await requestPageStep(session.pages, removal(1))).toBe('done');
  // Some servers send it back.
  await applyPageEvent(session.pages, service.emitted[0][1] as PageChange, performance.now(), false);
  jest.spyOn(socket, 'connected').mockReturnValueOnce(false);
  expect(await requestPageStep(session.pages, removal(1))).toBe('lost');
  expect(viewer.told('importManipulationSteps')).toHaveLength(1);
});

it.each([
  ['the same content', StoredFile.SAME_CONTENT, 5, false],
  ['new content', StoredFile.NEW_CONTENT, 4, true],
])(
  'marks the document as outdated only if another user has saved new content: %s',
  async (_what, type, pageRevision, isOutdated) => {
    const { session } = await openSession({ pageRevision: 4 });
    // Without a `changeId`, no pending request matches, so the change counts as another user's.
    // New content then stops before the revision is updated, which stays at 4.
    await applyPageChange(session.pages, { type, pageRevision: 5 });
    expect(session.viewer.document.pageRevision).toBe(pageRevision);
    expect(session.pages.isOutdated).toBe(isOutdated);
  },
);
