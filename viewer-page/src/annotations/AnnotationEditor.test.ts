import type { AppBridge } from '../bridge/AppBridge';
import type { PageInfo } from '../engine/protocol';
import { Permissions } from '../Permissions';
import { Signal } from '../Signal';
import { AnnotationEditor } from './AnnotationEditor';
import { AnnotationImporter } from './AnnotationImporter';
import { AnnotationStore } from './AnnotationStore';
import { History } from './History';
import { makeElement, withAttributes } from './XfdfElement';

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
    emit: (event: string, { action, isDeleteAnnot }: { action?: string; isDeleteAnnot?: boolean }) =>
      told.push({ event, action, ...(isDeleteAnnot !== undefined && { isDeleteAnnot }) }),
  } as unknown as AppBridge;
  const store = new AnnotationStore(new Signal([page]));
  const editor = new AnnotationEditor(
    bridge,
    store,
    new History(),
    new AnnotationImporter(store),
    new Permissions(bridge),
  );
  const since = () => told.splice(0);
  return { store, editor, since };
}

const exported = (action: string) => ({ event: 'onExportAnnotationCommand', action });
const replayed = (action: string, isDeleteAnnot = false) => ({
  event: 'handleDataUndoRedoCenter',
  action,
  isDeleteAnnot,
});

it('leaves nothing of a mark whose page was removed under the hand', () => {
  const { editor, store, since } = start();
  editor.onPageGone = jest.fn();
  editor.add(makeElement('square', { rect: '0,0,9,9' }), page.key + 1);
  expect([store.all(), since()]).toEqual([[], []]);
  expect(editor.onPageGone).toHaveBeenCalled();
});

describe('others hear of each step once', () => {
  it.each([
    ['an added mark', exported('delete'), replayed('add')],
    ['a changed mark', replayed('modify'), replayed('modify')],
    ['a deleted mark', replayed('add'), replayed('delete')],
    ['a comment from the panel', replayed('delete', true), replayed('add')],
  ])('undo and redo of %s', (step, undone, redone) => {
    const { editor, since } = start();
    if (step.startsWith('a comment')) {
      editor.recordCommand('c', makeElement('text', { name: 'c', page: '0', subject: 'Comment', title: 'a@b.c' }));
    } else {
      const mark = editor.add(makeElement('square', { rect: '0,0,9,9' }), page.key);
      if (step.startsWith('a changed')) editor.change([withAttributes(mark, { color: '#00FF00' })]);
      if (step.startsWith('a deleted')) editor.remove([mark.attributes.name]);
    }
    since();
    editor.undo();
    expect(since()).toEqual([undone]);
    editor.redo();
    expect(since()).toEqual([redone]);
  });

  it("a new note is nobody else's until it has its text", () => {
    const { editor, store, since } = start();
    const { name } = editor.add(makeElement('text', { rect: '0,0,9,9' }), page.key).attributes;
    expect(since()).toEqual([exported('add')]);
    editor.remove([name]);
    editor.undo();
    expect([since(), store.all()]).toEqual([[], []]);
  });

  it('a step whose mark is gone is passed over', () => {
    const { editor, store, since } = start();
    const first = editor.add(makeElement('square', { rect: '0,0,9,9' }), page.key);
    const second = editor.add(makeElement('circle', { rect: '0,0,9,9' }), page.key);
    store.remove(second.attributes.name);
    since();
    editor.undo();
    expect(store.get(first.attributes.name)).toBeUndefined();
    expect(since()).toEqual([exported('delete')]);
  });
});

it.each([
  ['owner', 'all', 'x@y.z', true],
  ['viewer', 'own', 'x@y.z', false],
  ['viewer', 'own', 'A@B.C', true],
  ['spectator', 'all', 'a@b.c', false],
  ['', 'own', 'a@b.c', true],
  ['', 'own', 'x@y.z', false],
  [undefined, 'all', 'a@b.c', false],
])('as %s with mode %s, a mark of %s may be changed: %s', (roleOfDocument, annotationManagerEditMode, title, may) => {
  const { editor, store } = start({ ...owner, roleOfDocument, annotationManagerEditMode });
  store.put(makeElement('square', { name: 'm', page: '0', title }));
  const mark = store.get('m');
  expect(mark && editor.canChange(mark)).toBe(may);
});
