/*
 * Checks what reaches the viewer and the store when stored annotations are imported and when other
 * users change the document. Incoming changes are simulated by calling the socket listeners that
 * the session registered in the store. The fake viewer lists its calls in order, so the tests can
 * compare the sequence as well as the arguments.
 */
import { ToastService } from '@/services/dialogs/toastService';
import { updateDocumentDetail } from '@/state/document/documentSlice';
import { PDFCore } from '@/xfdf/pdfCore';
import { flushPromises } from '../../../jest/featureStore';
import { openSession, xfdf } from '../../../jest/viewerSession';
import { subscribeToRoom } from '../collaboration/remoteChanges';
import { importFirstAnnotations } from './annotationImport';

/**
 * Puts the element into the section for `action` by replacing the empty tag there, so the other
 * two sections stay empty.
 */
const item = (id: string, attributes = '', element = 'ink', action = 'modify') => ({
  annotationId: id,
  xfdf: xfdf(`<add/><modify/><delete/>`).replace(
    `<${action}/>`,
    `<${action}><${element} name="${id}" page="0" ${attributes}/></${action}>`,
  ),
});
/**
 * Contains an `inreplyto` besides the deleted ID, so it is the deletion of a reply. It has no
 * `name`, and the ID stands in the `delete` section.
 */
const removal = (id: string) => ({
  annotationId: id,
  xfdf: xfdf(`<add/><modify/><text inreplyto="root"/><delete><id>${id}</id></delete>`),
});

async function openShared() {
  const opened = await openSession();
  subscribeToRoom(opened.session);
  // Looks up the listeners on each call, under the ID of this viewer, and then waits until the
  // asynchronous import has finished.
  const hear = async (event: string, payload: object) => {
    const listeners = opened.store.getState().websocket.listSocket[event];
    listeners[opened.session.viewer.id](payload);
    await flushPromises();
  };
  return { ...opened, hear };
}

it('imports the stored annotations into the undo history, and hides resolved comments', async () => {
  const { session, store, viewer } = await openSession();
  // The last record is stored as `other`, but its command deletes `a`. Importing it would remove
  // the wrong annotation, so it must be missing from the result.
  const newAnnotations = [
    item('a'),
    item('c', 'subject="Comment" state="Completed"', 'text'),
    removal('gone'),
    { ...removal('a'), annotationId: 'other' },
  ];
  store.dispatch(updateDocumentDetail({ _id: 'doc', newAnnotations, imageSignedUrls: { r: 'url' } }));
  await importFirstAnnotations(session.annotations);
  // The image URLs have to arrive before the annotations that use them.
  expect(viewer.calls.map(([name]) => name)).toEqual([
    'getImageSignedUrls',
    'importAnnotationCommandWithObjectJsonAndInitUndoRedoProperties',
  ]);
  // The second call holds the values as JSON strings, one per annotation.
  const values = (viewer.calls[1][1] as string[]).map((value) => JSON.parse(value));
  // The undo store gets `modify` as the action for each entry, even for the deletion `gone`.
  expect(values.map(({ annotationId, action }) => [annotationId, action])).toEqual([
    ['a', 'modify'],
    ['c', 'modify'],
    ['gone', 'modify'],
  ]);
  // The comment is imported although its state is `Completed`, but it is marked as hidden.
  expect(PDFCore.checkIsHiddenComment(values[1].xfdf)).toBe(true);
});

it('shows the annotations of other users, but only those of the open document', async () => {
  const { hear, store, viewer } = await openShared();
  await hear('annotationChanged', { ...item('a'), documentId: 'doc' });
  // Annotation events name their document in `documentId`, page events in `roomId`. Both must be
  // compared with the open document.
  await hear('annotationChanged', { ...item('b'), documentId: 'other' });
  await hear('manipulationChanged', { type: 'ROTATE_PAGE', roomId: 'other', option: {} });
  // The undo value is saved before the command is imported, and the two events for the other
  // document add no calls.
  expect(viewer.calls.map(([name]) => name)).toEqual(['saveUndoRedoValue', 'importAnnotationCommand']);
  expect(Object.keys(store.getState().viewer.normalAnnotationsObject)).toEqual(['a']);
});

it('imports a new reply only into the undo history, but its deletion as a command', async () => {
  const { hear, viewer } = await openShared();
  await hear('annotationChanged', { ...item('r', 'inreplyto="root"', 'text', 'add'), documentId: 'doc' });
  // One call with an empty list: the reply itself went to `saveUndoRedoValue`.
  expect(viewer.told('importAnnotationCommand')).toEqual([[[]]]);
  await hear('annotationChanged', { ...removal('r'), documentId: 'doc' });
  expect(viewer.told('importAnnotationCommand')[1][0]).toHaveLength(1);
  // Still the one entry from adding the reply, because its deletion creates no undo value.
  expect(viewer.told('saveUndoRedoValue')).toHaveLength(1);
});

// The own change has second 5. Second 0 is therefore rejected and second 9 accepted, while the
// deletion is accepted although it has no date.
it.each([
  ['an older change', item('a', 'date="D:20270101000000Z"'), 0],
  ['a later change', item('a', 'date="D:20270101000009Z"'), 1],
  ['a deletion', removal('a'), 1],
])('accepts only a later change or a deletion of an annotation: %s', async (_name, incoming, imports) => {
  const { hear, session, viewer } = await openShared();
  const own = item('a', 'date="D:20270101000005Z"').xfdf;
  // Recorded as if the user had just made the change, without going through an export.
  session.annotations.lastChanges.record('a', own, true);
  await hear('annotationChanged', { ...incoming, documentId: 'doc' });
  expect(viewer.told('importAnnotationCommand')).toHaveLength(imports);
});

it('moves annotations when another user inserts pages', async () => {
  const { hear, session, store, viewer } = await openShared();
  // The annotation must be in the store first, on page 0, for the page step to move it.
  session.annotations.merges.schedule([item('a')]);
  const step = { type: 'INSERT_BLANK_PAGE', roomId: 'doc', option: { insertPages: [1, 2] } };
  await hear('manipulationChanged', step);
  // Two pages are inserted before the annotation, so its zero-based page goes from 0 to 2.
  expect(store.getState().viewer.normalAnnotationsObject.a.pageNumber).toBe(2);
  expect(viewer.told('importManipulationSteps')).toEqual([[JSON.stringify(step)]]);
});

it('hides the saving overlay if the connection breaks while another user saves', async () => {
  const { hear, session } = await openShared();
  await hear('statusSyncFileToS3', { isSyncing: true, roomId: 'doc' });
  // The message that ends the saving can't arrive any more, so the disconnection itself has to
  // clear the flag.
  await hear('disconnect', {});
  expect(session.pages.isCollaboratorSyncing.get()).toBe(false);
});

it('shows the saving overlay while another user saves, and then a toast', async () => {
  const { hear, session, viewer } = await openShared();
  // Replaced by an empty function, so that the test sees the call without showing a toast.
  const success = jest.spyOn(ToastService, 'success').mockImplementation();
  await hear('statusSyncFileToS3', { isSyncing: true, roomId: 'doc' });
  expect(session.pages.isCollaboratorSyncing.get()).toBe(true);
  await hear('statusSyncFileToS3', { isSyncing: false, roomId: 'doc' });
  expect(session.pages.isCollaboratorSyncing.get()).toBe(false);
  expect(viewer.told('onFinishSyncFileS3')).toEqual([[true]]);
  expect(success).toHaveBeenCalledWith({ msg: 'Document has been updated' });
});
