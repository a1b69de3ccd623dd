/*
 * Calls the viewer's operations by name, as the app would, and checks their results, the drawn
 * annotations and the events sent back. Annotations travel as XFDF commands, which small helpers
 * build as strings. Expected events are read with viewer.event; pendingEvents then shows whether
 * anything else was reported. This matters because a change that came from the app must not return
 * to it as a new one, except where a test expects it.
 */
import { PDFDocument } from '@cantoo/pdf-lib';
import { expect } from '@playwright/test';
import { test, type Viewer } from './viewerPage';

/** Tests of the operations that the app calls in the viewer. */

async function makeFile(pageCount = 3): Promise<Uint8Array> {
  const file = await PDFDocument.create();
  // Later checks depend on this size: the analytics report 400 by 500, and the positions of taps
  // refer to such a page.
  for (let page = 0; page < pageCount; page++) file.addPage([400, 500]);
  return file.save();
}

/**
 * The inner text is inserted without escaping, so it has to be valid XML already.
 */
const command = (inner: string) =>
  `<?xml version="1.0" encoding="UTF-8"?><xfdf xmlns="http://ns.adobe.com/xfdf/" xml:space="preserve">${inner}</xfdf>`;
/**
 * Pages count from 0 in XFDF but from 1 in the viewer's operations, so page="0" here is pageNumber
 * 1 there. The argument more adds attributes; repeating one that is already present would make the
 * XML invalid.
 */
const square = (name: string, more = '') =>
  `<square name="${name}" page="0" title="maya@example.com" subject="Rectangle" date="D:20260101000000Z" color="#FF0000" width="2" rect="60,200,160,300" ${more}/>`;
const added = (annotation: string) => command(`<add>${annotation}</add><modify/><delete/>`);
const deleted = (name: string) => command(`<add/><modify/><delete><id>${name}</id></delete>`);
/**
 * The viewer gets each of these values as a JSON string, with the command as a string inside it.
 */
const undoRedoValue = (annotationId: string, xfdf: string, action = 'add') =>
  JSON.stringify({ annotationId, xfdf, action });

const take = (viewer: Viewer, ...commands: string[]) => viewer.call('importAnnotationCommand', commands, false);
const annotationsOn = (viewer: Viewer, page = 1) => viewer.call('getAnnotationListOnPage', page);
/**
 * The quotes in the selector allow names with spaces.
 */
const drawn = (viewer: Viewer, name: string) => viewer.frame.locator(`[data-annotation="${name}"]`);

test('importing annotations skips broken ones and keeps unknown kinds and attributes', async ({ viewer }) => {
  await viewer.open(await makeFile());
  // The flag must change with the first import, even though two of its four entries cannot be
  // read.
  expect(await viewer.call('isFinishImportXfdfFirstTime')).toBe(false);
  await viewer.call('importAnnotationCommandWithObjectJsonAndInitUndoRedoProperties', [
    undoRedoValue('one', added(square('one', 'odd="1"'))),
    undoRedoValue('reply', added(`<text name="reply" page="0" inreplyto="one" flags="hidden,"/>`)),
    'no JSON',
    undoRedoValue('broken', '<xfdf><add><square'),
  ]);
  expect(await viewer.call('isFinishImportXfdfFirstTime')).toBe(true);
  // A deletion without a target, an empty command and an element of an unknown kind must not stop
  // the import.
  await take(viewer, deleted('never there'), '', added('<hologram name="new kind" page="0"><beam/></hologram>'));

  const exported = String(
    await viewer.call('exportAnnotations', {
      annotList: ['one', 'reply', 'new kind', 'gone'].map((id) => ({ id, pageNumber: 1 })),
    }),
  );
  // Existing annotations are exported under modify, while add and delete stay empty. The
  // expression also checks the order and that the unknown attribute and the unknown child element
  // have survived. The missing 'gone' is left out without an error.
  expect(exported).toMatch(/<add\/><modify>.*odd="1".*inreplyto="one".*<beam\/>.*<\/modify><delete\/>/);
  expect(exported).not.toContain('gone');
  // The reply is kept in the data, as the export shows, but it is hidden and must not be drawn.
  await expect(drawn(viewer, 'reply')).toHaveCount(0);
  // The broken entries may be logged. Other events would mean that the viewer reports imported
  // annotations back to the app.
  expect((await viewer.pendingEvents()).filter((name) => name !== 'onLogCrashEvents')).toEqual([]);
});

test('the viewer reports deletions to the app, even of unknown annotations', async ({ viewer }) => {
  await viewer.open(await makeFile());
  await take(viewer, added(square('one')), added(square('two')));
  await viewer.call('deleteAnnotations', [
    { id: 'one', pageNumber: 1 },
    { id: 'unknown', pageNumber: 1 },
  ]);
  // One event is expected for each id, in the order of the call. The unknown id is reported too,
  // so the app can still pass on a deletion that the viewer could not carry out.
  const told = [await viewer.event('onExportAnnotationCommand'), await viewer.event('onExportAnnotationCommand')];
  expect(told.map(({ action, xfdfCommand }) => [action, /<id[^>]*>(.*)<\/id>/.exec(String(xfdfCommand))?.[1]])).toEqual(
    [
      ['delete', 'one'],
      ['delete', 'unknown'],
    ],
  );
  // With false as the last argument the annotation is deleted without an event.
  await viewer.call('deleteAnnotationsWithOptions', [{ id: 'two', pageNumber: 1 }], false);
  expect(await viewer.pendingEvents()).toEqual([]);
  expect(await annotationsOn(viewer)).toEqual([]);

  // A spectator still receives annotations from the app, but a deletion is refused and leaves the
  // annotation in place.
  await viewer.give({ roleOfDocument: 'spectator' });
  await take(viewer, added(square('three')));
  await expect(viewer.call('deleteAnnotations', [{ id: 'three', pageNumber: 1 }])).rejects.toThrow();
  expect(await annotationsOn(viewer)).toEqual([{ id: 'three', pageNumber: 1 }]);
});

test('changes made in the comment panel can be undone in the viewer', async ({ viewer }) => {
  await viewer.open(await makeFile());
  const [before, after] = [
    added(square('one')),
    command(`<add/><modify>${square('one', 'state="Completed"')}</modify><delete/>`),
  ];
  await take(viewer, before);
  // The value is saved while the viewer still holds the old square, and the new state is imported
  // afterwards. The saved value contains only the new state, so the viewer must find the earlier
  // one itself to undo the change.
  await viewer.call('saveUndoRedoValue', [undoRedoValue('one', after, 'modify')], false);
  await take(viewer, after);
  await viewer.press('Undo');
  const undone = await viewer.event('handleDataUndoRedoCenter');
  expect(undone).toMatchObject({ action: 'modify', annotationId: 'one' });
  // Undo sends the app a modification with the earlier state, not a deletion. Redo sends the
  // completed state again.
  expect(undone.xfdf).not.toContain('Completed');
  await viewer.press('Redo');
  expect((await viewer.event('handleDataUndoRedoCenter')).xfdf).toContain('Completed');

  // Both imports between begin and end form one undo step. A single press therefore removes 'two'
  // and 'three' and leaves 'one'.
  await viewer.call('beginGroupingUndo');
  await viewer.call('importSingleUndoableAnnotationCommand', added(square('two')));
  await viewer.call('importSingleUndoableAnnotationCommand', added(square('three')));
  await viewer.call('endGroupingUndo');
  await viewer.press('Undo');
  await expect.poll(() => annotationsOn(viewer)).toEqual([{ id: 'one', pageNumber: 1 }]);
});

test('selecting an annotation scrolls to it, and a missing one is an error', async ({ viewer }) => {
  await viewer.open(await makeFile(8));
  // Page 6 counted from 0 is page 7 in the call below. The attribute is replaced because square
  // already writes one.
  const far = square('far').replace('page="0"', 'page="6"');
  await take(viewer, added(far), added(square('resolved', 'flags="hidden,"')));
  await viewer.call('selectAnnotation', 'far', 7);
  await expect(drawn(viewer, 'far')).toBeInViewport();
  await expect(viewer.frame.locator('.selection-frame')).toBeVisible();
  // An empty name clears the selection but must not scroll, so the far annotation stays in view.
  await viewer.call('selectAnnotation', '', 1);
  await expect(viewer.frame.locator('.selection-frame')).toHaveCount(0);
  await expect(drawn(viewer, 'far')).toBeInViewport();
  // A hidden annotation cannot get a selection frame, but the viewer still scrolls to its page,
  // and the far one leaves the view. Only a name that does not exist is an error.
  await viewer.call('selectAnnotation', 'resolved', 1);
  await expect(drawn(viewer, 'far')).not.toBeInViewport();
  await expect(viewer.frame.locator('.selection-frame')).toHaveCount(0);
  await expect(viewer.call('selectAnnotation', 'gone', 1)).rejects.toThrow();

  // Clearing the flag makes the annotation visible. Like the selections before, this sends no
  // event to the app.
  await viewer.call('setFlagsForAnnotations', [{ id: 'resolved', pageNumber: 1, flag: 'hidden', flagValue: false }]);
  await expect(drawn(viewer, 'resolved')).toBeVisible();
  expect(await viewer.pendingEvents()).toEqual([]);
});

test('the app can change the data of a stamp, and a missing one is no error', async ({ viewer }) => {
  await viewer.open(await makeFile());
  // The JSON stands inside an XML attribute, so its quotes are written as entities.
  const bytes = '{&quot;kept&quot;:1,&quot;stampImageLocalPath&quot;:&quot;/a&quot;}';
  await take(
    viewer,
    added(`<stamp name="s" page="0" rect="60,200,160,300"><trn-custom-data bytes="${bytes}"/></stamp>`),
  );
  // The same calls run for an existing and a missing stamp. The missing one must be ignored,
  // unlike in selectAnnotation, where it is an error.
  for (const id of ['s', 'gone']) {
    await viewer.call('setAnnotationSelectable', id, false);
    await viewer.call('setStampImageAsLoading', id, 1);
    await viewer.call('setStampImageData', id, 1, 'data:image/gif;base64,R0lGODlhAQABAAAAACwAAAAAAQABAAA=');
    await viewer.call('setAnnotationCustomData', id, 1, { remoteId: 'r1' });
    await viewer.call('deleteAnnotationCustomData', id, 1, ['stampImageLocalPath']);
  }
  // The middle of the stamp: its rectangle reaches from 60 to 160 and from 200 to 300. On a page
  // 500 high, 250 is the same height from the top and from the bottom. The tap hits the stamp but
  // must not select it.
  await viewer.tap(1, [110, 250]);
  await expect(viewer.frame.locator('.selection-frame')).toHaveCount(0);
  await viewer.call('setAnnotationSelectable', 's', true);
  // Tap elsewhere. In the same position, this would be a double tap.
  await viewer.tap(1, [150, 290]);
  await expect(viewer.frame.locator('.selection-frame')).toBeVisible();
  // Values come back as text, so the number 1 is read as '1'. A deleted key and a missing
  // annotation both give an empty string.
  const read = (key: string, id = 's') => viewer.call('getCustomDataForAnnotation', id, 1, key);
  expect([await read('kept'), await read('remoteId'), await read('stampImageLocalPath')]).toEqual(['1', 'r1', '']);
  expect(await read('kept', 'gone')).toBe('');
  expect(await viewer.pendingEvents()).toEqual([]);
});

test('the viewer responds to the app before and after a file is open', async ({ viewer }) => {
  // Starts the viewer without a file. Operations must answer in this state too, and the page count
  // is 0 instead of an error.
  await viewer.start();
  expect(await viewer.call('getPageCount')).toBe(0);
  await viewer.show(await makeFile(3));
  expect(await viewer.call('getPageCount')).toBe(3);
  expect(await viewer.call('getDataAnalytics')).toEqual({
    fieldCount: 0,
    isLinearized: false,
    heightFirstPage: 500,
    widthFirstPage: 400,
  });
  expect(await viewer.call('getTopToolbarBottomY')).toBeGreaterThan(80);
  expect(await viewer.call('getMoreButtonFrame')).toMatchObject({ width: expect.any(Number) });
  expect(await viewer.call('checkRNCallApiReloadDocumentSilent')).toBe(false);

  await viewer.call('setCurrentToolbar', 'PDFCore_View');
  await expect(viewer.frame.getByRole('button', { name: 'Search' })).toBeVisible();
  await viewer.call('setIsRedactionMode', true);
  await expect(viewer.frame.getByRole('button', { name: 'Redact', exact: true }).first()).toBeVisible();
  await viewer.call('setSyncDocumentStatus', 'progressing');
  // One blank page in and page 1 out leave 3 + 1 - 1 = 3 pages. Page 99 does not exist, and the
  // crop step without options must not change the count.
  for (const step of [
    { type: 'INSERT_BLANK_PAGE', option: { insertPages: [2] } },
    { type: 'REMOVE_PAGE', option: { pagesRemove: [1, 99] } },
    { type: 'CROP_PAGE', option: {} },
  ]) {
    await viewer.call('importManipulationSteps', JSON.stringify({ roomId: 'r', ...step }));
  }
  expect(await viewer.call('getPageCount')).toBe(3);
  // Two toolbar changes and nothing else: the status and the page steps came from the app and are
  // not reported back.
  expect(await viewer.pendingEvents()).toEqual(['onCurrentToolbarChanged', 'onCurrentToolbarChanged']);
});
