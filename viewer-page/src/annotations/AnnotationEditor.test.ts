/*
 * Runs the real editor, store, importer, history and permissions against a fake bridge that
 * records the events sent to the app. The tests make a change, discard the events of that setup,
 * then undo or redo and compare both the new events and the stored annotations. Changes of other
 * users come in through the importer, which has no access to the history, so they never become
 * steps that this user can undo.
 */
import type { AppBridge } from '../bridge/AppBridge';
import type { PageInfo } from '../engine/protocol';
import { Permissions } from '../Permissions';
import { Signal } from '../Signal';
import { AnnotationEditor } from './AnnotationEditor';
import { AnnotationImporter } from './AnnotationImporter';
import { AnnotationStore } from './AnnotationStore';
import { History } from './History';
import { makeElement, withAttributes, withChild, writeAnnotations, type XfdfElement } from './XfdfElement';

/**
 * The key differs from the page's index on purpose. Calls to the editor and store take the key 5,
 * while the `page` attribute in XFDF holds the index 0.
 */
const page: PageInfo = { key: 5, left: 0, bottom: 0, width: 100, height: 100, turns: 0 };
const owner = {
  roleOfDocument: 'owner',
  annotationManagerEditMode: 'all',
  currentUser: 'a@b.c',
  documentService: 's3',
};

function start(properties: object = owner) {
  const told: { event: string; action?: string; isDeleteAnnot?: boolean }[] = [];
  const bridge = {
    platform: 'android',
    properties: new Signal(properties),
    // Keeps just the fields that the tests compare and drops the rest of the payload.
    emit: (event: string, { action, isDeleteAnnot }: { action?: string; isDeleteAnnot?: boolean }) =>
      told.push({ event, action, ...(isDeleteAnnot !== undefined && { isDeleteAnnot }) }),
  } as unknown as AppBridge;
  const store = new AnnotationStore(new Signal([page]));
  const importer = new AnnotationImporter(store);
  const editor = new AnnotationEditor(bridge, store, new History(), importer, new Permissions(bridge));
  // Returns the events since the last call and empties the list. Tests also call it alone to
  // discard what their setup sent.
  const since = () => told.splice(0);
  // Imports the element as another user's change, with the date that the importer gives for this
  // name.
  const receive = (element: XfdfElement) => {
    const next = withAttributes(element, { date: importer.nextDate(element.attributes.name), page: '0' });
    importer.import([writeAnnotations('modify', [next])], { onFields: jest.fn(), onSkipped: jest.fn() });
  };
  return { store, editor, since, receive };
}

const exported = (action: string) => ({ event: 'onExportAnnotationCommand', action });
const replayed = (action: string, isDeleteAnnot = false) => ({
  event: 'handleDataUndoRedoCenter',
  action,
  isDeleteAnnot,
});

it('discards a new annotation if its page has been deleted', () => {
  const { editor, store, since } = start();
  editor.onPageGone = jest.fn();
  // Key 6 belongs to no page in the store.
  editor.add(makeElement('square', { rect: '0,0,9,9' }), page.key + 1);
  expect([store.all(), since()]).toEqual([[], []]);
  expect(editor.onPageGone).toHaveBeenCalled();
});

describe('steps sent to other users', () => {
  // Each row has the event expected from undo, then the one from redo. Undoing an addition goes
  // out as an ordinary export, but its redo as a replay. Only the comment from the panel sets
  // `isDeleteAnnot`.
  it.each([
    ['an added annotation', exported('delete'), replayed('add')],
    ['a changed annotation', replayed('modify'), replayed('modify')],
    ['a deleted annotation', replayed('add'), replayed('delete')],
    ['a comment from the panel', replayed('delete', true), replayed('add')],
  ])('include undo and redo of %s only once', (step, undone, redone) => {
    const { editor, since } = start();
    if (step.startsWith('a comment')) {
      const comment = makeElement('text', { name: 'c', page: '0', subject: 'Comment', title: 'a@b.c' });
      // A comment from the panel is recorded as a finished command and doesn't pass through
      // `editor.add`.
      editor.recordCommand('c', comment, writeAnnotations('add', [comment]));
    } else {
      const element = editor.add(makeElement('square', { rect: '0,0,9,9' }), page.key);
      if (step.startsWith('a changed')) editor.change([withAttributes(element, { color: '#00FF00' })]);
      if (step.startsWith('a deleted')) editor.remove([element.attributes.name]);
    }
    since();
    editor.undo();
    // Comparing the whole list also fails if the same step is sent twice.
    expect(since()).toEqual([undone]);
    editor.redo();
    expect(since()).toEqual([redone]);
  });

  it('do not include a new comment without text', () => {
    const { editor, store, since } = start();
    const { name } = editor.add(makeElement('text', { rect: '0,0,9,9' }), page.key).attributes;
    // This also empties the list, so the empty result below covers both the removal and the undo.
    expect(since()).toEqual([exported('add')]);
    editor.remove([name]);
    editor.undo();
    expect([since(), store.all()]).toEqual([[], []]);
  });

  it('skip annotations that no longer exist', () => {
    const { editor, store, since } = start();
    const first = editor.add(makeElement('square', { rect: '0,0,9,9' }), page.key);
    const second = editor.add(makeElement('circle', { rect: '0,0,9,9' }), page.key);
    // Bypasses the editor, so the history still holds the step that added the circle. A single
    // undo must pass over that step and take back the square.
    store.remove(second.attributes.name);
    since();
    editor.undo();
    expect(store.get(first.attributes.name)).toBeUndefined();
    expect(since()).toEqual([exported('delete')]);
  });
});

describe('keeps later changes of other users', () => {
  const text = (words: string) => makeElement('contents', {}, words);

  it('when the user undoes and redoes the addition', () => {
    const { editor, store, receive } = start();
    const element = editor.add(makeElement('freetext', { rect: '0,0,9,9' }, text('Budget 5000')), page.key);
    receive(withChild(element, 'contents', text('Budget 7000')));
    editor.undo();
    expect(store.all()).toEqual([]);
    editor.redo();
    // Redo must restore the text as it was when undo removed it, 7000, and not the 5000 of the
    // original addition.
    expect(editor.find(element.attributes.name)?.children).toEqual([text('Budget 7000')]);
  });

  it('when the user undoes an edit, and then undoes nothing older', () => {
    const { editor, since, receive } = start();
    const element = editor.add(makeElement('freetext', { rect: '0,0,9,9' }, text('Budget 5000')), page.key);
    editor.change([withChild(element, 'contents', text('Budget 6000'))]);
    receive(withChild(element, 'contents', text('Budget 7000')));
    since();
    editor.undo();
    // The edit from 5000 to 6000 can't be undone once 7000 has arrived. The undo must end there:
    // going on to the addition would remove the annotation and send a deletion.
    expect([since(), editor.find(element.attributes.name)?.children]).toEqual([[], [text('Budget 7000')]]);
  });
});

it('keeps the day of a comment that is moved', () => {
  const { editor, store } = start();
  const comment = makeElement('text', { name: 'c', page: '0', date: 'D:20200102030405Z', rect: '0,0,9,9' });
  store.put(comment);
  editor.change([withAttributes(comment, { rect: '5,5,14,14' })]);
  // The date moves on one second per change, from 05 to 06, instead of jumping to the current
  // time. Undo counts as another change and gives 07, not the old 05.
  expect(editor.find('c')?.attributes.date).toBe('D:20200102030406Z');
  editor.undo();
  expect(editor.find('c')?.attributes.date).toBe('D:20200102030407Z');
});

it('undoes the addition of an image during its upload, and uploads it again on redo', () => {
  const { editor, store, since } = start();
  editor.restartUpload = jest.fn();
  const other = editor.add(makeElement('square', { rect: '0,0,9,9' }), page.key);
  // Put into the store directly and marked as pending, to imitate a stamp whose image is still
  // being uploaded.
  const stamp = store.put(makeElement('stamp', { name: 'stamp', rect: '0,0,9,9' }), page.key);
  editor.pendingStamps.add('stamp');
  editor.recordAddition('stamp');
  since();
  editor.undo();
  // The square is the older step and must survive, so one undo takes back the stamp alone.
  expect([since(), store.all().map(({ name }) => name)]).toEqual([[exported('delete')], [other.attributes.name]]);
  editor.redo();
  // Redo may date the stamp anew, but everything else must equal the original element.
  const restored = withAttributes(stamp.element, { date: expect.any(String) });
  expect(editor.restartUpload).toHaveBeenCalledWith(restored, page.key);
});

it.each([
  ['owner', 'all', 'x@y.z', true],
  ['viewer', 'own', 'x@y.z', false],
  ['viewer', 'own', 'A@B.C', true],
  ['spectator', 'all', 'a@b.c', false],
  ['', 'own', 'a@b.c', true],
  ['', 'own', 'x@y.z', false],
  [undefined, 'all', 'a@b.c', false],
])(
  'decides whether %s with mode %s may change an annotation of %s: %s',
  (roleOfDocument, annotationManagerEditMode, title, may) => {
    const { editor, store } = start({ ...owner, roleOfDocument, annotationManagerEditMode });
    store.put(makeElement('square', { name: 'm', page: '0', title }));
    const annotation = store.get('m');
    // If the annotation were missing, this would be undefined and fail the rows that expect false
    // too.
    expect(annotation && editor.canChange(annotation)).toBe(may);
  },
);
