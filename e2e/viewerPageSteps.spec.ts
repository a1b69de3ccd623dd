/*
 * Plays page changes into the viewer as the server would send them, and checks that annotations,
 * redactions, search hits, typed text and saved files keep up. The viewer's page tools only send a
 * request as an event. The pages change when step delivers the accepted change, and freeTools then
 * enables the tools again. Page numbers in a step mean the pages as they stand at that moment, so
 * the order of the steps decides which page is hit.
 */
import { PDFDocument, PDFString } from '@cantoo/pdf-lib';
import { expect } from '@playwright/test';
import { contentOf, framesOf, hex, makeFile, nameIn } from './viewedFiles';
import { test, type Viewer } from './viewerPage';

/** Imports a page step, as the server sends it to all clients. */
const step = (viewer: Viewer, type: string, option: object, pageRevision?: number) =>
  viewer.call('importManipulationSteps', JSON.stringify({ type, roomId: 'r', option, pageRevision }));

/** Enables the page tools again, as the app does after a step was accepted or rejected. */
const freeTools = (viewer: Viewer) => viewer.call('importManipulationSteps', '[]');

/** Creates pages that can be identified by their width: 401, 402 and so on. */
const makeNumbered = (count: number) =>
  makeFile(count, (file) => {
    for (const [index, page] of file.getPages().entries()) page.setWidth(401 + index);
  });

/** Returns the width and the number of annotations of each page. */
async function pagesIn(file: Buffer): Promise<[number, number][]> {
  const saved = await PDFDocument.load(file);
  return saved.getPages().map((page) => [page.getWidth(), page.node.Annots()?.size() ?? 0]);
}

async function drawOn(viewer: Viewer) {
  await viewer.press('Rectangle');
  await viewer.drag(1, [60, 200], [160, 260]);
  return nameIn(await viewer.event('onExportAnnotationCommand'));
}

test('pages change only after the server has accepted the request', async ({ viewer }) => {
  await viewer.open(await makeNumbered(4), { pageRevision: 7 });
  const name = await drawOn(viewer);
  await viewer.press('Pages');
  await viewer.press('Select page 1');
  await viewer.pendingEvents();
  await viewer.press('Delete');
  // totalPages is the count after the deletion, 4 - 1, and the drawing is listed because it goes
  // with its page.
  const asked = { pageNumbers: [1], deletedAnnotIds: [name], totalPages: 3 };
  expect(await viewer.event('onDeletePages')).toMatchObject({ ...asked, pageRevision: 7 });

  // Another user's step came first, so the server rejects this one.
  await step(viewer, 'MOVE_PAGE', { pagesToMove: 1, insertBeforePage: 3 }, 8);
  // insertBeforePage counts the pages without the moved one. Page 401 goes before the third of
  // 402, 403 and 404, which gives 402, 403, 401, 404. So the drawing is now on page 3.
  expect(await viewer.call('getAnnotationListOnPage', 3)).toHaveLength(1);
  const remove = viewer.frame.getByRole('button', { name: 'Delete' });
  await expect(remove).toBeDisabled();
  await freeTools(viewer);
  // The selection has followed its page, so the same button now asks for page 3, with the revision
  // of the step that came first.
  await remove.click();
  expect(await viewer.event('onDeletePages')).toMatchObject({ ...asked, pageNumbers: [3], pageRevision: 8 });

  // The panel is closed in the meantime. The file must not be saved before the pending step.
  await viewer.press('Close');
  expect(await viewer.pendingEvents()).toEqual([]);
  await step(viewer, 'REMOVE_PAGE', { pagesRemove: [3] }, 9);
  await freeTools(viewer);
  // path holds the file itself as base64. It is taken out of the event because its pages are
  // compared on their own below.
  const { path, ...event } = await viewer.event('onShowConfirmApplyRedactPopUp');
  expect(event).toMatchObject({ redactionMode: 'saveRedactionDocument', isFromPageTool: true, pageRevision: 9 });
  expect(await pagesIn(Buffer.from(String(path), 'base64'))).toEqual([
    [402, 0],
    [403, 0],
    [404, 0],
  ]);
  // Nothing more may come after this event, so the changes are saved just once.
  await viewer.event('onDismissLoading');
  expect(await viewer.pendingEvents()).toEqual([]);
});

test('page changes are saved if the user leaves while the page panel is open', async ({ viewer }) => {
  await viewer.page.setViewportSize({ width: 1000, height: 800 });
  await viewer.open(await makeNumbered(2));
  await viewer.press('Pages');
  await viewer.press('Select page 1');
  await viewer.press('Rotate');
  await step(viewer, 'ROTATE_PAGE', { rotatePages: [1] });
  await freeTools(viewer);
  await viewer.pendingEvents();
  // The panel hasn't been closed, so leaving must bring up the save by itself.
  await viewer.press('Back');
  await viewer.event('onLeadingNavButtonPressed');
  expect(await viewer.pendingEvents()).toContain('onShowConfirmApplyRedactPopUp');
});

test('inserting a file sends the combined file, and leaves the open document as it is', async ({ viewer }) => {
  await viewer.open(await makeNumbered(3), { pageRevision: 4 });
  const name = await drawOn(viewer);
  await viewer.press('Pages');
  await viewer.press('Select page 2');
  await viewer.press('Insert');
  // The wait starts before the click, or the chooser could open unnoticed.
  const chooser = viewer.page.waitForEvent('filechooser');
  await viewer.frame.getByRole('menuitem', { name: /file/i }).click();
  const picker = await chooser;
  // While the file is being chosen, the last page moves to the front, which gives 403, 401, 402.
  // The selected page was second and is now third, so the added pages must start at 4.
  await step(viewer, 'MOVE_PAGE', { pagesToMove: 3, insertBeforePage: 1 }, 5);
  const added = await makeFile(2, (file) => {
    // This annotation has the same name as the drawing, so the combined file would contain the
    // name twice if nothing were renamed.
    const note = { Type: 'Annot', Subtype: 'Text', NM: PDFString.of(name), Rect: [100, 200, 120, 220] };
    file.getPage(1).node.addAnnot(file.context.register(file.context.obj(note)));
  });
  await picker.setFiles({ name: 'Annex.pdf', mimeType: 'application/pdf', buffer: Buffer.from(added) });
  const { path, ...event } = await viewer.event('onFileAdded');
  const counts = { totalPagesBeforeMerge: 3, totalPages: 5 };
  expect(event).toMatchObject({ pageNumber: 4, ...counts, fileURL: 'Annex.pdf', typeMergePage: 2, pageRevision: 5 });
  const written = Buffer.from(String(path), 'base64');
  expect(await pagesIn(written)).toEqual([
    [403, 0],
    [401, 1],
    [402, 0],
    [400, 0],
    [400, 1],
  ]);
  // split returns one part more than there are matches. It runs once for the hex and once for the
  // literal spelling of the name, so a sum of 3 means a single match in the whole file.
  expect(contentOf(written).split(hex(name)).length + contentOf(written).split(`(${name})`).length).toBe(3);

  await expect(viewer.frame.getByRole('button', { name: 'Rotate' })).toBeDisabled();
  // The tools are freed without an insertion step, as after a rejection. The document must still
  // have its own three pages.
  await freeTools(viewer);
  expect(await viewer.call('getAnnotationListOnPage', 2)).toEqual([{ id: name, pageNumber: 2 }]);
  expect(await pagesIn(await viewer.save())).toEqual([
    [403, 0],
    [401, 1],
    [402, 0],
  ]);
  await viewer.press('Close');
  // The drawing can still be undone after the move and the attempted insertion, and the event
  // carries the revision of the move.
  await viewer.press('Undo');
  expect(await viewer.event('onExportAnnotationCommand')).toMatchObject({ action: 'delete', pageRevision: 5 });
});

test("redacted text doesn't return after a page change or a restart of the engine", async ({ viewer }) => {
  test.slow();
  await viewer.open(await makeFile(), { pageRevision: 1 });
  await viewer.chooseToolbar('Tools', 'Redact');
  await viewer.press('Redact text');
  await viewer.drag(1, [185, 115], [215, 115]);
  await viewer.call('applyRedaction');
  expect(await viewer.event('onShowConfirmApplyRedactPopUp')).toMatchObject({ isFromPageTool: false, pageRevision: 1 });
  // The server has rejected the file because of this step, so the viewer must save it again.
  await step(viewer, 'REMOVE_PAGE', { pagesRemove: [2] }, 2);
  // The first word was redacted and the second was on the removed page. The third must be found,
  // which also shows that searching the content for hex text works on this file.
  const expectClean = async () => {
    const content = contentOf(await viewer.save());
    expect(['secret1', 'secret2', 'secret3'].map((word) => content.includes(hex(word)))).toEqual([false, false, true]);
  };
  await expectClean();
  await viewer.page.workers()[0].evaluate(() => {
    // Thrown from a timer, the error stays uncaught inside the worker. Thrown directly, it would
    // only make evaluate fail.
    setTimeout(() => {
      throw new Error('out of memory');
    });
  });
  expect(await viewer.event('onLogCrashEvents')).toMatchObject({ pageRevision: 2 });
  // The file saved after the crash must contain both the redaction and the removal, not the
  // content as it was opened.
  await expectClean();
});

test('annotations follow their page when pages are inserted, moved, deleted or rotated', async ({ viewer }) => {
  await viewer.open(await makeFile());
  await viewer.press('Rectangle');
  await viewer.drag(1, [60, 200], [160, 260]);
  const name = nameIn(await viewer.event('onExportAnnotationCommand'));
  // With a blank page B, the steps give B 1 2 3, then B 2 3 1, then 2 3 1. There is no page 99, so
  // that number has no effect. The last step turns the third page, which is the one with the
  // drawing.
  await step(viewer, 'INSERT_BLANK_PAGE', { insertPages: [1] });
  await step(viewer, 'MOVE_PAGE', { pagesToMove: 2, insertBeforePage: 4 });
  await step(viewer, 'REMOVE_PAGE', { pagesRemove: [1, 99] });
  await step(viewer, 'ROTATE_PAGE', { rotatePages: [3] });
  expect(await viewer.call('getPageCount')).toBe(3);
  expect(await viewer.call('getAnnotationListOnPage', 3)).toEqual([{ id: name, pageNumber: 3 }]);
  const saved = await PDFDocument.load(await viewer.save());
  expect(saved.getPages().map((page) => [page.node.Annots()?.size() ?? 0, page.getRotation().angle])).toEqual([
    [0, 0],
    [0, 0],
    [1, 90],
  ]);
});

test('screen readers read the pages in order, also inserted, rotated and moved ones', async ({ viewer }) => {
  await viewer.open(await makeFile());
  await step(viewer, 'ROTATE_PAGE', { rotatePages: [1] });
  await step(viewer, 'INSERT_BLANK_PAGE', { insertPages: [2] });
  // The list also fixes the number of elements, so the blank page needs an empty one at its place.
  await expect(viewer.frame.locator('.spoken-words')).toHaveText([/secret1/, '', /secret2/, /secret3/]);
  await step(viewer, 'MOVE_PAGE', { pagesToMove: [1], insertBeforePage: 3 });
  await expect(viewer.frame.locator('.spoken-words')).toHaveText(['', /secret2/, /secret1/, /secret3/]);
});

test('page changes of another user keep the scroll position and the text being typed', async ({ viewer }) => {
  await viewer.open(await makeFile(5));
  await viewer.frame.locator('.viewport').evaluate((element) => element.scrollTo(0, element.scrollHeight * 0.45));
  await expect(viewer.frame.getByRole('status', { name: 'Page 3 of 5' })).toBeVisible();
  await viewer.press('Text');
  await viewer.page.mouse.click(120, 300);
  await viewer.page.keyboard.type('Where we ');
  const field = viewer.frame.getByRole('textbox', { name: 'Text' });
  const height = async () => (await field.boundingBox())?.y ?? 0;
  const before = await height();
  // Both steps change pages above the field, whose own page goes from 3 to 2. The precision of -1
  // allows it to shift by less than 5 pixels on the screen.
  await step(viewer, 'ROTATE_PAGE', { rotatePages: [2] });
  await step(viewer, 'REMOVE_PAGE', { pagesRemove: [1] });
  expect(await height()).toBeCloseTo(before, -1);
  // Now the page with the field is itself turned and moved to the front, and the second move makes
  // it page 2 again. Typing goes on without another click, so the field must keep the focus.
  await step(viewer, 'ROTATE_PAGE', { rotatePages: [2] });
  await step(viewer, 'MOVE_PAGE', { pagesToMove: [2], insertBeforePage: 1 });
  await step(viewer, 'MOVE_PAGE', { pagesToMove: [2], insertBeforePage: 1 });
  await viewer.page.keyboard.type('stand');
  // This removes the page with the field. The text typed before and after the moves must then be
  // offered as a whole.
  await step(viewer, 'REMOVE_PAGE', { pagesRemove: [2] });
  expect(await viewer.event('request')).toEqual({ request: 'offerToCopy', given: ['Where we stand'] });
});

test('search results and bookmarks follow their page when others are deleted', async ({ viewer }) => {
  const removal = { type: 'REMOVE_PAGE', roomId: 'r', option: { pagesRemove: [1] } };
  await viewer.open(await makeFile(4), {
    // Bookmarks refer to the pages after these steps, which the file doesn't contain yet.
    manipulationSteps: JSON.stringify([removal]),
    bookmarkLists: JSON.stringify([{ page: 1, bookmark: [{ email: 'maya@example.com', message: 'Start' }] }]),
  });
  await viewer.chooseToolbar('Tools', 'View');
  // The first page of the file is already removed, so the bookmark for page 1 belongs to the
  // file's second page.
  await expect(viewer.frame.getByRole('button', { name: 'Remove bookmark' })).toBeVisible();
  await viewer.press('Search');
  await viewer.frame.getByRole('searchbox').fill('secret');
  const found = viewer.frame.getByRole('search').getByRole('status');
  await expect(found).toHaveText('1 / 3');
  await viewer.page.keyboard.press('Enter');
  await expect(found).toHaveText('2 / 3');
  // The current hit is on page 2. Without page 1 it stays current, but becomes the first of two.
  await step(viewer, 'REMOVE_PAGE', { pagesRemove: [1] });
  await expect(found).toHaveText('1 / 2');
});

test('redaction areas are rotated and deleted with their page', async ({ viewer }) => {
  await viewer.open(await makeFile());
  await viewer.chooseToolbar('Tools', 'Redact');
  await viewer.press('Redact area');
  // The area is 200 wide and 20 high, so after a quarter turn it must be higher than wide.
  await viewer.drag(1, [60, 200], [260, 220]);
  await step(viewer, 'ROTATE_PAGE', { rotatePages: [1] });
  const [area] = await framesOf(viewer, '.redaction-areas > div');
  expect(area.height).toBeGreaterThan(area.width);
  await step(viewer, 'REMOVE_PAGE', { pagesRemove: [1] });
  await expect(viewer.frame.getByRole('button', { name: 'Apply' })).toBeDisabled();
});

test('the page list scrolls while a page is dragged to its edge', async ({ viewer }) => {
  await viewer.open(await makeFile(30));
  await viewer.press('Pages');
  const { mouse } = viewer.page;
  const list = await viewer.frame.locator('.panel-body').boundingBox();
  const first = await viewer.frame.locator('.thumbnail').first().boundingBox();
  if (!list || !first) throw new Error('No pages');
  await mouse.move(first.x + 20, first.y + 40);
  await mouse.down();
  // The pointer stops 10 pixels above the lower edge and then rests, so the list has to keep
  // scrolling without further mouse events.
  await mouse.move(first.x + 20, list.y + list.height - 10, { steps: 3 });
  await expect(viewer.frame.locator('.thumbnail').last()).toBeInViewport({ timeout: 20_000 });
  await mouse.up();
  const { insertBeforePage } = await viewer.event('onMovePages');
  expect(insertBeforePage).toBeGreaterThan(24);
});
