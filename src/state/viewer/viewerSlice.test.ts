/*
 * Checks how the viewer reducer merges XFDF commands into the comment and annotation maps. The
 * cases start from one filled state, merge further commands into it and mostly compare a compact
 * outline of thread and reply ids. That state is shared, so a merge that changed it in place would
 * spoil the cases that follow.
 */
import { PDFCore } from '@/xfdf/pdfCore';
import { initialState, mergeCommentsObject, type ViewerState, viewerReducer } from './viewerSlice';

/**
 * Puts the element into the add or the modify section, depending on the action. An empty element
 * leaves both sections empty, which one case below merges as a deletion.
 */
const command = (element: string, action = 'add') =>
  `<?xml version="1.0" encoding="UTF-8"?><xfdf xmlns="http://ns.adobe.com/xfdf/" xml:space="preserve"><fields/><add>${
    action === 'add' ? element : ''
  }</add><modify>${action === 'modify' ? element : ''}</modify><delete/></xfdf>`;

const comment = (annotationId: string, attributes = '', action?: string) => ({
  annotationId,
  xfdf: command(`<text name="${annotationId}" page="0" subject="Comment" title="me" ${attributes}/>`, action),
});
const highlight = (annotationId: string) => ({
  annotationId,
  xfdf: command(`<highlight name="${annotationId}" page="1" subject="Highlight" title="me"/>`),
});
const reply = (annotationId: string, parent: string) => comment(annotationId, `inreplyto="${parent}"`);
const removal = (item: { annotationId: string; xfdf: string }) => ({
  annotationId: item.annotationId,
  xfdf: PDFCore.generateDeleteXfdfCommand(item.xfdf, item.annotationId),
});

const merge = (state: ViewerState, ...annotations: { annotationId: string; xfdf: string }[]) =>
  viewerReducer(state, mergeCommentsObject({ annotations }));

/**
 * Gives two lists, comments first, with one string per thread: comment c with reply rc becomes
 * c>rc, and d without replies stays d. The order is that of the keys in the map, so the outline
 * also shows where a thread was inserted.
 */
const outline = ({ commentsObject, normalAnnotationsObject }: ViewerState) =>
  [commentsObject, normalAnnotationsObject].map((map) =>
    Object.values(map).map(({ annotationId, replyLists }) => [annotationId, ...Object.keys(replyLists)].join('>')),
  );

/**
 * The outline of this state is c>rc and d for the comments, and h>rh for the annotations.
 */
const filled = merge(initialState, comment('c'), highlight('h'), reply('rc', 'c'), reply('rh', 'h'), comment('d'));

it.each([
  ['groups replies with their comment or annotation', [], [['c>rc', 'd'], ['h>rh']]],
  [
    'discards a reply to a missing annotation or to another reply',
    [reply('x', 'gone'), reply('y', 'rc')],
    [['c>rc', 'd'], ['h>rh']],
  ],
  ['removes a deleted reply from its thread', [removal(reply('rc', 'c'))], [['c', 'd'], ['h>rh']]],
  ['removes a deleted reply from its highlight', [removal(reply('rh', 'h'))], [['c>rc', 'd'], ['h']]],
  ['removes a deleted comment with its replies', [removal(comment('c'))], [['d'], ['h>rh']]],
  ['treats an empty command as a deletion', [{ annotationId: 'h', xfdf: command('') }], [['c>rc', 'd'], []]],
  ['ignores the deletion of an unknown annotation', [removal(comment('x'))], [['c>rc', 'd'], ['h>rh']]],
])('%s', (_rule, items, expected) => {
  // Serializing before and after the merge also reveals changes deep inside the shared state, such
  // as a reply removed from an existing thread.
  const before = JSON.stringify(filled);
  expect(outline(merge(filled, ...items))).toEqual(expected);
  expect(JSON.stringify(filled)).toBe(before);
});

// Ordinary objects inherit these names from Object.prototype, so a lookup in such an object finds
// something before an entry was ever added.
it.each(['constructor', 'toString', '__proto__'])('lists threads and replies whose id is "%s"', (id) => {
  const state = merge(filled, comment(id), reply('answer', id), reply(id, 'c'));
  expect(outline(state)[0]).toEqual([`c>rc>${id}`, 'd', `${id}>answer`]);
  expect(outline(merge(state, removal(comment(id))))[0]).toEqual([`c>rc>${id}`, 'd']);
});

it('restores a deleted thread with its replies', () => {
  const deleted = merge(filled, removal(comment('c')), removal(highlight('h')));
  // The replies come back although only their parents are sent again. Comment c now stands after
  // d, because its key was removed and inserted anew.
  expect(outline(merge(deleted, comment('c'), highlight('h')))).toEqual([['d', 'c>rc'], ['h>rh']]);
  // Changes to the replies count even while their thread is deleted: once c returns, rc is gone
  // and new is listed. The highlight isn't sent again, so the second list stays empty.
  const changed = merge(deleted, reply('new', 'c'), removal(reply('rc', 'c')));
  expect(outline(merge(changed, comment('c')))).toEqual([['d', 'c>new'], []]);
});

it('updates an edited comment in place, and keeps its replies', () => {
  const state = merge(filled, comment('c', 'state="Completed"', 'modify'));
  expect(outline(state)[0]).toEqual(['c>rc', 'd']);
  expect(state.commentsObject.c).toMatchObject({ isComplete: true, state: 'Completed' });
});

it('replaces all annotations of one kind on request', () => {
  const { h } = filled.normalAnnotationsObject;
  const whole = mergeCommentsObject({ annotations: { x: h }, updatedState: 'normalAnnotationsObject' });
  const state = viewerReducer(filled, whole);
  expect(state.normalAnnotationsObject).toEqual({ x: h });
  // The identity check shows that the map of the other kind is passed on as it was, not rebuilt.
  expect(state.commentsObject).toBe(filled.commentsObject);
  // Without updatedState, an object in place of the array changes nothing.
  expect(viewerReducer(filled, mergeCommentsObject({ annotations: { x: h } }))).toEqual(filled);
});
