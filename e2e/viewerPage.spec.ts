/*
 * Drives the viewer in a real browser and checks its results from outside. Most tests build a PDF
 * in memory, open it, act through mouse, keyboard or app calls, and then check the events sent to
 * the app or the bytes that `save` returns, often by reading them again with pdf-lib or PDF.js.
 * Reading an event removes it from a shared list, so the order of these reads matters:
 * `pendingEvents` shows only what earlier steps haven't taken. Taps and drags count from the top
 * left corner, but PDF rectangles from the bottom left, so on an unrotated page y = 230 means 500
 * - 230 = 270 in the file.
 */
import { degrees, PDFBool, PDFDocument, PDFName, PDFString, TextAlignment } from '@cantoo/pdf-lib';
import { expect } from '@playwright/test';
import { signFile } from '../jest/signFile';
import { REDACTED_TEXT_REMAINS } from '../src/viewer-bridge/document-view/messages';
import { readWithPdfjs } from './readWithPdfjs';
import { contentOf, framesOf, hex, makeFile, nameIn } from './viewedFiles';
import { test } from './viewerPage';

test('a highlight stays on its word on a rotated page, at every zoom and window size', async ({ viewer }) => {
  const bytes = await makeFile(1, (file) => file.getPage(0).setRotation(degrees(90)));
  await viewer.open(bytes);
  // The drag below passes 500 as the page width, because the page lies on its side. With the
  // default of 400, `pointOnPage` would scale the points wrongly and miss the word.
  await viewer.press('Highlight');
  // The page is rotated by 90°, so the text runs from top to bottom.
  await viewer.drag(1, [385, 190], [385, 225], 500);
  const command = String((await viewer.event('onExportAnnotationCommand')).xfdfCommand);
  await viewer.chooseToolbar('Tools', 'View');
  await viewer.press('Search');
  await viewer.frame.getByRole('searchbox').fill('secret1');
  // The hits must be there before anything is measured, since `expectTogether` compares the
  // position of the first highlight with that of the first hit.
  await viewer.frame.locator('.search-hits > div').waitFor();

  // Compares the two boxes on screen. If the hit spans y from 100 to 140 and the highlight from
  // 110 to 150, the overlap is 140 - 110 = 30, and 30 / 40 = 0.75 passes. Boxes that are apart
  // give a negative overlap and fail. Sideways, the centre of the highlight may be off by less
  // than half the width of the hit.
  const expectTogether = async () => {
    const [highlight, hit] = await framesOf(viewer, '[data-annotation] path', '.search-hits > div');
    const overlap = Math.min(highlight.y + highlight.height, hit.y + hit.height) - Math.max(highlight.y, hit.y);
    expect(overlap / hit.height).toBeGreaterThan(0.4);
    expect(Math.abs(highlight.x + highlight.width / 2 - hit.x - hit.width / 2)).toBeLessThan(hit.width / 2);
  };
  await expectTogether();
  // Measures after each key press and not only at the end, so that an offset that a later zoom
  // step would hide is still found.
  for (const key of ['Control+=', 'Control+=', 'Control+=', 'Control+0', 'Control+-', 'Control+-']) {
    await viewer.frame.locator('.viewport').press(key);
    await expectTogether();
  }
  await viewer.page.setViewportSize({ width: 820, height: 1180 });
  await expectTogether();
  expect(command).toContain('trn-annot-preview');
});

test('an annotation is sent and saved only once, even after undo and redo', async ({ viewer }) => {
  await viewer.open(await makeFile());
  await viewer.press('Rectangle');
  await viewer.drag(1, [60, 200], [160, 260]);
  // Takes the event out of the list. The checks after undo and redo therefore can't match this
  // first command by mistake.
  const added = await viewer.event('onExportAnnotationCommand');
  expect(added).toMatchObject({ action: 'add', annotationType: 'Rectangle' });

  await viewer.press('Undo');
  expect(await viewer.event('onExportAnnotationCommand')).toMatchObject({ action: 'delete' });
  await viewer.press('Redo');
  expect(await viewer.event('handleDataUndoRedoCenter')).toMatchObject({ action: 'add', annotationId: nameIn(added) });
  // After the redo, only the tool change is left. A second `onExportAnnotationCommand` here would
  // mean that the redone annotation was sent twice, once under each event name.
  expect(await viewer.pendingEvents()).toEqual(['onToolChanged']);

  // The first result is dropped on purpose. If saving wrote the annotation into the file each
  // time, the second save would hold it twice and the list below would have two entries.
  await viewer.save();
  const saved = await viewer.save();
  await viewer.page.goto('about:blank');
  await viewer.open(saved);
  expect(await viewer.call('getAnnotationListOnPage', 1)).toEqual([{ id: nameIn(added), pageNumber: 1 }]);
  const exported = await viewer.call('exportAnnotations', { annotList: [{ id: nameIn(added), pageNumber: 1 }] });
  expect(exported).toContain('rect="60,');

  // Importing the same annotation again changes nothing. Importing its deletion removes it from the file.
  const stored = {
    annotationId: nameIn(added),
    xfdf: String(added.xfdfCommand)
      .replace(/<add>.*<\/add>/, '<add/>')
      .replace('<delete/>', `<delete><id>${nameIn(added)}</id></delete>`),
    action: 'delete',
  };
  // The stored command is the original one with its add part emptied and the id moved to the
  // delete part. `replace` returns the text unchanged if its pattern isn't found, so the count of
  // 0 below is what proves that the deletion was read.
  await viewer.call('importAnnotationCommandWithObjectJsonAndInitUndoRedoProperties', [JSON.stringify(stored)]);
  const cleaned = await PDFDocument.load(await viewer.save());
  // A page without an `Annots` array and a page with an empty one both count as 0.
  expect(cleaned.getPage(0).node.Annots()?.size() ?? 0).toBe(0);
});

test('a tool and the annotations that it draws have the same style options', async ({ viewer }) => {
  // This list replaces the default toolbars, because `show` spreads the given properties over the
  // defaults.
  const toolbar = { id: 'signs', name: 'Signs', icon: 'PDFCore_Annotate', items: ['AnnotationCreateCheckMark'] };
  await viewer.open(await makeFile(), { annotationToolbars: [toolbar] });
  // Annotations can only be selected after the first import.
  await viewer.call('importAnnotationCommandWithObjectJsonAndInitUndoRedoProperties', []);
  const style = viewer.frame.getByRole('dialog', { name: 'Style' });
  // Both locators must match exactly one element, or Playwright reports an error. So this checks
  // not only that the colour and the opacity are offered, but also that there is no second slider
  // and no second pressed button.
  const expectStyle = async () => {
    await expect(style.getByRole('button', { pressed: true })).toHaveAccessibleName('Teal');
    await expect(style.getByRole('slider')).toHaveAccessibleName(/^Opacity/);
  };
  // The first press chooses the tool, and pressing it again opens its style options.
  await viewer.press('Check mark');
  await viewer.press('Check mark');
  await expectStyle();

  await viewer.drag(1, [60, 200], [160, 260]);
  await viewer.press('Check mark');
  await viewer.press('Check mark');
  await viewer.tap(1, [85, 245]);
  await viewer.frame.getByRole('menuitem', { name: 'Style' }).click();
  await expectStyle();
});

test('an unchanged document is saved byte for byte, so that digital signatures stay valid', async ({ viewer }) => {
  // A signature covers exact byte ranges, so even writing the same content in a different way
  // would break it. `save` returns a Buffer, and the expected bytes are put into one too, so that
  // like is compared with like.
  const original = Buffer.from(await makeFile());
  await viewer.open(original);
  expect(await viewer.save()).toEqual(original);
});

test('moving an annotation and undoing that keeps the changes of another user', async ({ viewer }) => {
  await viewer.open(await makeFile(1));
  // Builds a command for the same square, named `shared`, each time. Only the action and the
  // attributes that differ between the steps are passed in.
  const square = (action: string, attributes: string) =>
    `<xfdf xmlns="http://ns.adobe.com/xfdf/"><${action}><square name="shared" page="0" title="daniel@example.com" width="3" interior-color="#FFFF00" ${attributes}/></${action}></xfdf>`;
  const rect = 'rect="60,240,160,300"';
  await viewer.call('importAnnotationCommand', [square('add', `${rect} color="#FF0000"`)], true, true, true);
  // Hits the middle of the square: x = 110 lies halfway between 60 and 160, and 500 - 230 = 270
  // halfway between 240 and 300.
  await viewer.tap(1, [110, 230]);
  const { mouse } = viewer.page;
  const frame = await viewer.frame.locator('.selection-frame').boundingBox();
  await mouse.move((frame?.x ?? 0) + 20, (frame?.y ?? 0) + 20);
  await mouse.down();
  await mouse.move(200, 300, { steps: 4 });
  // Arrives while the mouse button is still down. The command that is sent on release must combine
  // the new position with this green, and not with the red from the start of the drag.
  await viewer.call('importAnnotationCommand', [square('modify', `${rect} color="#00FF00"`)], false);
  await mouse.up();
  const moved = String((await viewer.event('onExportAnnotationCommand')).xfdfCommand);
  expect(moved).toContain('#00FF00');
  // The space before `rect` keeps the pattern from matching the end of a longer attribute name. It
  // also becomes part of `newRect`, which is harmless where the text is inserted again below.
  const [newRect] = / rect="[^"]+"/.exec(moved) ?? [];
  expect(newRect).not.toContain(rect);
  // A date in the next year is later than any that the move can have received during the test. A
  // run in 2030 gives `D:20310101000000Z`.
  const later = `date="D:${new Date().getUTCFullYear() + 1}0101000000Z"`;
  await viewer.call('importAnnotationCommand', [square('modify', `${newRect} color="#0000FF" ${later}`)], false);
  await viewer.press('Undo');
  // Undo must restore only what the move changed. The rectangle returns to its old place, while
  // the blue that was imported after the move stays.
  const { xfdf } = await viewer.event('handleDataUndoRedoCenter');
  expect(xfdf).toContain(rect);
  expect(xfdf).toContain('#0000FF');
});

test("users without permission can't change an annotation by tool, menu or keyboard", async ({ viewer }) => {
  await viewer.open(await makeFile(), {
    roleOfDocument: 'viewer',
    annotationManagerEditMode: 'own',
    currentUser: 'daniel@example.com',
  });
  // The title names a different user than `currentUser`, and the edit mode is `own`, so this
  // square isn't the current user's to change.
  const theirs =
    '<xfdf xmlns="http://ns.adobe.com/xfdf/"><add><square name="theirs" page="0" title="maya@example.com" rect="60,240,160,300" color="#FF0000" width="3" interior-color="#FF0000"/></add></xfdf>';
  await viewer.call('importAnnotationCommand', [theirs], true, true, true);
  await viewer.tap(1, [110, 230]);
  // The list must match completely, so the redact, delete and style items of the default menu have
  // to be absent.
  await expect(viewer.frame.getByRole('menuitem')).toHaveText(['Note']);
  await viewer.frame.locator('.viewport').press('Delete');
  await viewer.press('Eraser');
  await viewer.drag(1, [50, 230], [170, 230]);
  // The tool change comes from choosing the eraser. An `onExportAnnotationCommand` beside it would
  // mean that the Delete key or the eraser stroke, which crosses the square from x = 50 to 170,
  // had an effect.
  expect(await viewer.pendingEvents()).toEqual(['onToolChanged']);
  await expect(viewer.call('deleteAnnotations', [{ id: 'theirs', pageNumber: 1 }])).rejects.toThrow();
});

test('users who can only view a document are offered to request permission', async ({ viewer }) => {
  await viewer.open(await makeFile(), { roleOfDocument: 'spectator' });
  await viewer.press('Rectangle');
  // Waiting for the event also takes it from the list. Only then can the last check show that
  // neither attempt caused anything else, not even a change of tool.
  await viewer.event('onShowModalRequestPermissionComment');
  await viewer.press('Pages');
  await viewer.press('Select page 1');
  await viewer.press('Rotate');
  await viewer.event('onShowModalRequestPermissionEdit');
  expect(await viewer.pendingEvents()).toEqual([]);
});

test('redacting a text also removes its comments, their replies and its links from the file', async ({ viewer }) => {
  const bytes = await makeFile(2, (file) => {
    // The link and the comment share a rectangle that covers the redacted line: the drag at y =
    // 115 is at 500 - 115 = 385 in the file, between 370 and 395.
    const link = {
      Type: 'Annot',
      Subtype: 'Link',
      Rect: [60, 370, 300, 395],
      A: { S: 'URI', URI: PDFString.of('https://secret1.example') },
    };
    const facts = { Type: 'Annot', Subtype: 'Text', Contents: PDFString.of('secret1') };
    const comment = file.context.register(file.context.obj({ ...facts, Rect: link.Rect }));
    // The replies lie in another corner of the page. They can't be found by position, only by
    // following `IRT` from reply to comment, and `next` answers a reply, so one step isn't enough.
    const elsewhere = { ...facts, Rect: [20, 20, 40, 40] };
    const answer = file.context.register(file.context.obj({ ...elsewhere, IRT: comment }));
    const next = { ...elsewhere, IRT: answer };
    file.getPage(0).node.set(PDFName.of('Annots'), file.context.obj([link, comment, answer, next]));
  });
  await viewer.open(bytes);
  await viewer.chooseToolbar('Tools', 'Redact');
  await viewer.press('Redact text');
  await viewer.drag(1, [185, 115], [215, 115]);
  await viewer.press('Apply');
  // Pressing the button only makes the viewer ask the app. The redaction starts with the
  // `applyRedaction` call that the app makes in response.
  expect(await viewer.event('onShowConfirmApplyRedactPopUp')).toMatchObject({ redactionMode: 'applyRedactionMode' });
  await viewer.call('applyRedaction');
  await viewer.event('onShowConfirmApplyRedactPopUp');

  const content = contentOf(await viewer.save());
  // Shows that the search finds the word in the original file. Without this, the checks for its
  // absence could pass just because the text is encoded differently.
  expect(contentOf(Buffer.from(bytes))).toContain(hex('secret1'));
  // Both forms are needed, as the comments and the link hold the word as plain text and the page
  // content holds it in hexadecimal.
  for (const trace of ['secret1', hex('secret1')]) expect(content).not.toContain(trace);
  expect(content).toContain(hex('secret2'));
});

test('a redaction is rejected if an attached file contains the same text', async ({ viewer }) => {
  const line = 'Some words around secret1 and after';
  await viewer.open(await makeFile(1, (file) => file.attach(Buffer.from(line), 'notes.txt')));
  await viewer.chooseToolbar('Tools', 'Redact');
  await viewer.press('Redact text');
  await viewer.drag(1, [55, 115], [330, 115]);
  // The error names the attachment, so that the app can tell the user where the text remains. The
  // file must then still contain the text on the page, as the next check shows: a rejected
  // redaction isn't half applied.
  await expect(viewer.call('applyRedaction')).rejects.toThrow(`${REDACTED_TEXT_REMAINS}:notes.txt`);
  expect(contentOf(await viewer.save())).toContain(hex('secret1'));
});

test("a stamp without a stored appearance can't be moved or erased", async ({ viewer }) => {
  const stamp = { Type: 'Annot', Subtype: 'Stamp', Name: 'Approved', Rect: [100, 200, 200, 260] };
  const bytes = await makeFile(1, (file) => {
    file.getPage(0).node.addAnnot(file.context.register(file.context.obj(stamp)));
  });
  await viewer.open(bytes);
  // Annotations can't be selected before the first import. Without this empty one, the stamp would
  // stay in place for the wrong reason.
  await viewer.call('importAnnotationCommandWithObjectJsonAndInitUndoRedoProperties', []);
  await viewer.tap(1, [150, 270]);
  await viewer.drag(1, [150, 270], [250, 270]);
  await viewer.press('Eraser');
  await viewer.drag(1, [110, 270], [190, 270]);
  // The order of the entries in the saved dictionary doesn't matter, so both are accepted. A stamp
  // moved by the drag of 100 points would have a rectangle starting with 200 instead.
  expect(contentOf(await viewer.save())).toMatch(/\/Approved[\s\S]*100 200 200 260|100 200 200 260[\s\S]*\/Approved/);
});

test('text annotations and form fields keep accented letters', async ({ viewer }) => {
  const bytes = await makeFile(1, (file) => {
    const form = file.getForm();
    const field = form.createTextField('name');
    // Gives the pixel check below something to tell apart: right-aligned text leaves the left end
    // of the field empty.
    field.setAlignment(TextAlignment.Right);
    field.addToPage(file.getPage(0), { x: 60, y: 300, width: 200, height: 24 });
    // Office programs leave it to viewers to draw the fields.
    form.acroForm.dict.set(PDFName.of('NeedAppearances'), PDFBool.True);
  });
  await viewer.open(bytes);
  await viewer.press('Text');
  await viewer.tap(1, [80, 300]);
  await viewer.page.keyboard.type('Tiếng Việt');
  await viewer.tap(1, [300, 400]);
  expect((await viewer.event('onExportAnnotationCommand')).xfdfCommand).toContain('<contents>Tiếng Việt</contents>');
  await viewer.chooseToolbar('Tools', 'View');
  await viewer.tap(1, [100, 188]);
  // Several of these letters are missing from the encoding of the standard PDF fonts, and the
  // emoji takes two UTF-16 units, so cutting or converting the text carelessly would damage it.
  await viewer.page.keyboard.type('Nguyễn Thị Ánh 😀');
  await viewer.page.keyboard.press('Enter');
  expect(await viewer.event('onFormFieldValueChanged')).toMatchObject({
    fields: [{ fieldName: 'name', fieldValue: 'Nguyễn Thị Ánh 😀', page: 1 }],
  });
  const saved = await viewer.save();
  expect((await PDFDocument.load(saved)).getForm().getTextField('name').getText()).toBe('Nguyễn Thị Ánh 😀');
  const [{ colorAt }] = await readWithPdfjs(saved);
  const isDark = (x: number, y: number) => colorAt(x, y)[0] < 128;
  // Looks for a dark pixel in an area of 40 by 16 points inside the field. The single index covers
  // both directions: 95 gives column 95 % 40 = 15 and row 2, thus y = 182.
  const hasText = (left: number) =>
    Array.from({ length: 40 * 16 }, (_, at) => isDark(left + (at % 40), 180 + Math.floor(at / 40))).includes(true);
  expect([hasText(64), hasText(216)]).toEqual([false, true]);

  // Neither undo nor focusing the field may overwrite another user's change.
  await viewer.tap(1, [100, 188]);
  const value = '<fields><field name="name"><value>Anders</value></field></fields>';
  await viewer.call('importAnnotationCommand', [`<xfdf>${value}<add/><modify/><delete/></xfdf>`], false);
  // The field was opened before the import, so its editor started with the old value. Leaving it
  // mustn't write that value back over `Anders`.
  await viewer.page.keyboard.press('Enter');
  await viewer.page.keyboard.press('Control+z');
  // Undo skips the field, whose value has since been changed by someone else, and removes the text
  // annotation that was added before it.
  expect(await viewer.event('onExportAnnotationCommand')).toMatchObject({ action: 'delete' });
  expect(await viewer.pendingEvents()).not.toContain('onFormFieldValueChanged');
});

test('texts on a rotated page are upright and transparent in the saved file', async ({ viewer }) => {
  await viewer.open(await makeFile(1, (file) => file.getPage(0).setRotation(degrees(90))));
  await viewer.press('Text');
  await viewer.press('Text');
  await viewer.frame.getByRole('slider', { name: /^Opacity/ }).fill('0.5');
  // Closes the style options.
  await viewer.tap(1, [60, 100], 500);
  // Object keys are strings, hence the `Number` below. Keys that are whole numbers are visited in
  // ascending order.
  for (const [y, text] of Object.entries({ 100: 'Yes, approved', 140: 'Tiếng Việt' })) {
    await viewer.tap(1, [60, Number(y)], 500);
    await viewer.page.keyboard.type(text);
    await viewer.page.keyboard.press('Escape');
  }
  const [{ texts, colorAt }] = await readWithPdfjs(await viewer.save());
  expect(texts).toContain('Yes, approved');
  for (const y of [100, 140]) {
    // Samples 150 columns and 20 rows in steps of half a point. Index 301 is column 1 and row 2,
    // so x = 60.5 and y - 5.
    const row = Array.from(
      { length: 3000 },
      (_, at) => colorAt(60 + (at % 150) / 2, y - 6 + Math.floor(at / 150) / 2)[0],
    );
    // Black at half opacity on white gives about 128. Opaque text would be near 0, text drawn
    // twice about 64, and an empty strip 255, so the two limits rule out all three.
    const darkest = Math.min(...row);
    expect(darkest).toBeGreaterThan(120);
    expect(darkest).toBeLessThan(160);
  }
});

test('texts that an earlier version saved incompletely are complete again, unless the file is signed', async ({
  viewer,
}) => {
  await viewer.open(await makeFile(1));
  await viewer.press('Text');
  await viewer.tap(1, [60, 200]);
  await viewer.page.keyboard.type('Yes, approved');
  await viewer.page.keyboard.press('Escape');
  const saved = (await viewer.save()).toString('latin1');
  // Each replacement is as long as the text it replaces, which keeps the byte offsets and stream
  // lengths in the file valid. Latin-1 maps every byte to one character and back, so nothing else
  // changes. Without `Tj`, the text is no longer painted.
  const incomplete = Buffer.from(saved.replace('"version":2', '"version":0').replaceAll('> Tj', '> n '), 'latin1');
  const signed = signFile(incomplete);

  await viewer.open(incomplete);
  await expect(viewer.frame.locator('.annotations text')).toHaveText('Yes, approved');
  expect((await readWithPdfjs(await viewer.save()))[0].texts).toContain('Yes, approved');
  await viewer.open(signed);
  // Completing the text would change signed bytes, so here the file has to come back exactly as it
  // was.
  expect(await viewer.save()).toEqual(signed);
});

test('a tap selects a text on a form field, but opens the field under a highlight or inside a frame', async ({
  viewer,
}) => {
  const bytes = await makeFile(1, (file) => {
    const field = file.getForm().createTextField('name');
    field.addToPage(file.getPage(0), { x: 60, y: 300, width: 200, height: 24 });
  });
  await viewer.open(bytes);
  await viewer.chooseToolbar('Tools', 'View');
  const common = 'page="0" title="maya@example.com" color="#FF0000" width="2"';
  const annotations = [
    `<square name="frame" ${common} rect="20,280,300,340"/>`,
    `<highlight name="marked" ${common} rect="60,300,130,324" coords="60,324,130,324,60,300,130,300"/>`,
    `<freetext name="text" ${common} rect="200,302,240,322"><contents>Seen</contents></freetext>`,
  ];
  const command = `<xfdf xmlns="http://ns.adobe.com/xfdf/"><add>${annotations.join('')}</add></xfdf>`;
  await viewer.call('importAnnotationCommandWithObjectJsonAndInitUndoRedoProperties', []);
  await viewer.call('importAnnotationCommand', [command], false);
  // All three points are on the field, as 500 - 188 = 312 lies between 300 and 324. At x = 220 the
  // text is on top, at 100 the highlight, and at 160 there is only the frame around the field.
  for (const [x, isField] of [
    [220, false],
    [100, true],
    [160, true],
  ] as const) {
    await viewer.tap(1, [x, 188]);
    await expect(viewer.frame.locator('.field-edit')).toHaveCount(isField ? 1 : 0);
    await expect(viewer.frame.locator('.selection-frame')).toHaveCount(isField ? 0 : 1);
    // Closes the editor or clears the selection, so that the counts of the next round start from
    // zero.
    await viewer.page.keyboard.press('Escape');
  }
});

test('screen readers can read a page, and its form fields can be filled in by keyboard', async ({ viewer }) => {
  const bytes = await makeFile(1, (file) => {
    const [page] = file.getPages();
    const form = file.getForm();
    form.createTextField('name').addToPage(page, { x: 60, y: 300, width: 200, height: 24 });
    const town = form.createTextField('town');
    town.setText('Oslo');
    // `TU` is the name that a PDF gives a field for its users. It must be announced instead of the
    // internal name `town`.
    town.acroField.dict.set(PDFName.of('TU'), PDFString.of('Home town'));
    town.addToPage(page, { x: 60, y: 340, width: 200, height: 24 });
    const country = form.createDropdown('country');
    country.setOptions(['Denmark', 'Norway', 'Spain']);
    country.addToPage(page, { x: 60, y: 380, width: 200, height: 24 });
    const color = form.createDropdown('color');
    color.setOptions(['Red', 'Green']);
    color.enableEditing();
    color.addToPage(page, { x: 60, y: 420, width: 200, height: 24 });
    form.createCheckBox('agreed').addToPage(page, { x: 60, y: 260, width: 20, height: 20 });
    form.createRadioGroup('answer by').addOptionToPage('Mail', page, { x: 60, y: 220, width: 20, height: 20 });
  });
  await viewer.open(bytes);
  await expect(viewer.frame.getByText('Some words around secret1')).toBeAttached();
  const { keyboard } = viewer.page;
  // From here on, only keys are used. Tab visits the fields in the order in which they were added
  // and not by position: `color` is the highest on the page but comes fourth.
  await viewer.frame.getByRole('button', { name: 'name' }).focus();
  await keyboard.press('Enter');
  await keyboard.type('Ann');
  await keyboard.press('Tab');
  // Replaces the existing `Oslo`; the saved value is `Bergen` alone.
  await keyboard.type('Bergen');
  await keyboard.press('Tab');
  // Nothing is selected at first, so the first arrow key reaches `Denmark` and the second
  // `Norway`. Tab keeps the choice and moves on.
  for (const key of ['ArrowDown', 'ArrowDown', 'Tab']) await keyboard.press(key);
  // Not among the options, but allowed because editing is enabled for this list.
  await keyboard.type('Purple');
  for (const key of ['Tab', 'Space']) await keyboard.press(key);
  await expect(viewer.frame.getByRole('checkbox', { name: 'agreed' })).toBeChecked();
  await expect(viewer.frame.getByRole('button', { name: 'name: Ann' })).toBeAttached();
  await expect(viewer.frame.getByRole('button', { name: 'Home town: Bergen' })).toBeAttached();
  await expect(viewer.frame.getByRole('radio', { name: 'answer by: Mail' })).toBeAttached();
  const form = (await PDFDocument.load(await viewer.save())).getForm();
  expect(['name', 'town'].map((name) => form.getTextField(name).getText())).toEqual(['Ann', 'Bergen']);
  expect(['country', 'color'].map((name) => form.getDropdown(name).getSelected()[0])).toEqual(['Norway', 'Purple']);
  expect(form.getCheckBox('agreed').isChecked()).toBe(true);
});

test('a protected file opens only with its password, and is saved with it', async ({ viewer }) => {
  const file = await PDFDocument.load(await makeFile(1));
  await file.encrypt({ userPassword: 'open', ownerPassword: 'all' });
  const bytes = await file.save();
  expect(await viewer.open(bytes)).toEqual({ onDocumentError: 'Password required' });
  await viewer.page.goto('about:blank');
  expect(await viewer.open(bytes, { password: 'wrong' })).toEqual({ onDocumentError: 'Password is incorrect' });
  await viewer.page.goto('about:blank');
  expect(await viewer.open(bytes, { password: 'open' })).toEqual({ onDocumentLoaded: true });
  const saved = await viewer.save();
  // Opening the result without a password must fail. The next line alone wouldn't prove that the
  // file is still protected.
  await expect(PDFDocument.load(saved)).rejects.toThrow(/encrypted/i);
  await expect(PDFDocument.load(saved, { password: 'open' })).resolves.toBeTruthy();
});

test('a protected file that is cut off opens with its password, and is saved with it', async ({ viewer }) => {
  const file = await PDFDocument.load(await makeFile(1));
  file.encrypt({ userPassword: 'open', ownerPassword: 'all' });
  const whole = Buffer.from(await file.save());
  // Cuts the file within the header of its last object, so the cross-reference data at the end is
  // gone too. That is where a PDF refers to its encryption settings, so the viewer has to find
  // them in another way.
  const rest = whole.subarray(0, whole.lastIndexOf(' 0 obj'));
  expect(await viewer.open(rest, { password: 'open' })).toEqual({ onDocumentLoaded: true });
  const saved = await viewer.save();
  await expect(PDFDocument.load(saved)).rejects.toThrow(/encrypted/i);
  await expect(PDFDocument.load(saved, { password: 'open' })).resolves.toBeTruthy();
});

test('opening an invalid file reports an error', async ({ viewer }) => {
  // An empty file, one that starts like a ZIP archive, and a PDF of which only the first 400 bytes
  // are left. Unlike the file cut near its end above, none of them has enough to be rebuilt.
  for (const bytes of [
    Buffer.alloc(0),
    Buffer.from('PK\u0003\u0004 an office file'),
    Buffer.from(await makeFile(1)).subarray(0, 400),
  ]) {
    expect(await viewer.open(bytes)).toEqual({ onDocumentError: 'Unknown error' });
    await viewer.page.goto('about:blank');
  }
});

test('a file without its cross-reference table opens, and scripts in it never run', async ({ viewer }) => {
  const bytes = await makeFile(1, (file) => {
    // Three ways to bring in a script: one that belongs to the document, markup in the text of a
    // comment, and a link with a `javascript:` address.
    file.addJavaScript('start', 'app.alert("run");');
    const note = {
      Type: 'Annot',
      Subtype: 'Text',
      Rect: [100, 200, 120, 220],
      Contents: PDFString.of('<img src=x onerror=alert(1)>'),
    };
    const link = {
      Type: 'Annot',
      Subtype: 'Link',
      Rect: [60, 300, 200, 340],
      A: { S: 'URI', URI: PDFString.of('javascript:alert(2)') },
    };
    file.getPage(0).node.set(PDFName.of('Annots'), file.context.obj([note, link]));
  });
  const dialogs: string[] = [];
  viewer.page.on('dialog', (dialog) => dialogs.push(dialog.message()));
  // Only the keywords are damaged, and their length stays the same, so the objects themselves
  // remain intact and can be found by scanning the file.
  const broken = Buffer.from(
    Buffer.from(bytes).toString('latin1').replace('startxref', 'startzzzz').replace('trailer', 'tzailer'),
    'latin1',
  );
  expect(await viewer.open(broken)).toEqual({ onDocumentLoaded: true });
  await viewer.chooseToolbar('Tools', 'View');
  // Hits the link, as 500 - 180 = 320 lies between 300 and 340. The host page records the request
  // under the key `request`, which is why it can be awaited like an event.
  await viewer.tap(1, [100, 180]);
  // The viewer never opens links itself. It asks the app, which accepts only web and email addresses.
  expect(await viewer.event('request')).toEqual({ request: 'openUrl', given: ['javascript:alert(2)'] });
  expect(dialogs).toEqual([]);
});

test('the engine restarts after a crash without losing changes', async ({ viewer }) => {
  test.slow();
  await viewer.open(await makeFile());
  await viewer.press('Rectangle');
  await viewer.drag(1, [60, 200], [160, 260]);
  await viewer.call('importManipulationSteps', JSON.stringify({ type: 'REMOVE_PAGE', option: { pagesRemove: [3] } }));
  // The error is thrown from a timer because one thrown directly would only reject this `evaluate`
  // call. From the timer it is uncaught in the worker, like a real crash.
  await viewer.page.workers()[0].evaluate(() => {
    setTimeout(() => {
      throw new Error('out of memory');
    });
  });
  // Saving has to wait for this, or it could still reach the engine before it fails.
  await viewer.event('onLogCrashEvents');
  const saved = await PDFDocument.load(await viewer.save());
  // Two entries show that the page is still removed, and the 1 that the rectangle survived on the
  // first page.
  expect(saved.getPages().map((page) => page.node.Annots()?.size() ?? 0)).toEqual([1, 0]);
});

test('a page that always crashes the engine shows an error, and the others are drawn', async ({ viewer }) => {
  test.slow();
  let key = 0;
  // The object number identifies the page in the messages to the engine. It is read here because
  // the document is only accessible inside this callback.
  const bytes = await makeFile(2, (file) => {
    key = file.getPage(0).ref.objectNumber;
  });
  let starts = 0;
  viewer.page.on('worker', () => starts++);
  // Must come before `open`, since an init script only affects pages that are loaded later. It
  // runs in the browser and can't see the variables of the test, so the number is passed as an
  // argument.
  await viewer.page.addInitScript((broken) => {
    const { postMessage } = Worker.prototype;
    Worker.prototype.postMessage = function (message, ...others: unknown[]) {
      const { id, method, parameters } = message;
      if (method !== 'render' || parameters[0].pageKey !== broken) {
        // Everything else goes to the real worker with all its arguments, including a list of
        // transferred objects if there is one.
        return Reflect.apply(postMessage, this, [message, ...others]);
      }
      // The worker never receives the request. The reply carries the same `id`, so that the viewer
      // can match it to its call, and comes from a timer because a real reply is never synchronous
      // either.
      const data = { id, failure: { kind: 'stopped', message: 'unreachable' } };
      setTimeout(() => this.dispatchEvent(new MessageEvent('message', { data })));
    };
  }, key);
  await viewer.open(bytes);
  const [first, second] = await viewer.frame.locator('.page').all();
  await expect(first).toHaveClass(/is-unreadable/);
  await expect(second.locator('canvas:not([data-unfinished])')).toBeVisible({ timeout: 30_000 });
  // An exact number, so the test also fails if the engine is started again and again for a page
  // that can't be drawn.
  expect(starts).toBe(4);
});
