/*
 * Puts documents of other origin through the viewer: fixtures from disk, and files built entry by
 * entry with pdf-lib. A test usually opens the bytes, changes an annotation or a form value by
 * mouse, keyboard, call or XFDF command, and saves. The result is then judged by parsing the saved
 * bytes, by opening them again, by looking at the viewer's elements or by sampling canvas pixels.
 * Several helpers inside the tests save whenever they are called, so calling one is itself a step
 * of the scenario and can't be moved or dropped freely.
 */
import { readFileSync } from 'node:fs';
import { PDFDict, PDFDocument, PDFName, PDFString } from '@cantoo/pdf-lib';
import { expect } from '@playwright/test';
import { contentOf, makeFile } from './viewedFiles';
import { test, type Viewer } from './viewerPage';

/** Reads a PDF written by another program. */
const read = (name: string) => readFileSync(`e2e/documents/${name}.pdf`);

/**
 * Pages count from 1 here, but from 0 in XFDF and in pdf-lib. Page 1 of this list is therefore
 * page="0" in a command and getPage(0) in a saved file.
 */
const annotationsOn = (viewer: Viewer, page: number) =>
  viewer.call('getAnnotationListOnPage', page) as Promise<{ id: string; pageNumber: number }[]>;

test('a protected file keeps its password after it was annotated and saved', async ({ viewer }) => {
  await viewer.open(read('protected-lease'), { password: 'key' });
  await viewer.press('Rectangle');
  await viewer.drag(1, [60, 60], [160, 120]);
  await viewer.event('onExportAnnotationCommand');
  const saved = await viewer.save();
  // The same bytes are opened twice: the right password shows that the rectangle was stored, the
  // wrong one that the file is still encrypted.
  await viewer.open(saved, { password: 'key' });
  expect(await annotationsOn(viewer, 1)).toHaveLength(1);
  // A failed opening resolves to the error event instead of rejecting, so it can be compared like
  // a normal result.
  expect(await viewer.open(saved, { password: 'wrong' })).toEqual({ onDocumentError: 'Password is incorrect' });
});

test('annotations on a cropped and rotated page keep their position when the file is saved', async ({ viewer }) => {
  await viewer.open(read('commented-cropped-turned'));
  // Reduces the exported XFDF to type, name and rectangle of each annotation. The pattern needs
  // name and rect as the first two attributes, in this order. Sorting makes the comparison
  // independent of the order of export, and the numbers are compared as text, so even a rounding
  // difference fails.
  const rectangles = async () => {
    const exported = String(await viewer.call('exportAnnotations', { annotList: await annotationsOn(viewer, 1) }));
    return Array.from(exported.matchAll(/<(\w+) name="([^"]+)" rect="([^"]+)"/g), ([, ...facts]) => facts).sort();
  };
  const before = await rectangles();
  // Without this check, a pattern that matches nothing would make the last comparison pass with
  // two empty lists.
  expect(before.length).toBeGreaterThan(15);
  const [first] = await annotationsOn(viewer, 1);
  // Locking changes an annotation without moving it, so the rectangles must be the same after the
  // save.
  await viewer.call('setFlagsForAnnotations', [{ ...first, flag: 'locked', flagValue: true }]);
  await viewer.open(await viewer.save());
  expect(await rectangles()).toEqual(before);
});

/** Returns the rendered pixels in an area of page 1, which is 400 points wide. */
const pixelsAt = (viewer: Viewer, ...area: [x: number, y: number, width: number, height: number]) =>
  viewer.frame
    .locator('.page canvas')
    .first()
    .evaluate((element, points) => {
      const canvas = element as HTMLCanvasElement;
      // Converts points to canvas pixels. On a canvas 800 pixels wide, 150 points become 300. The
      // minimum of 1 turns a width or height of 0 into a single pixel, which colorAt relies on.
      const [x, y, width, height] = points.map((length) => Math.max(1, (length * canvas.width) / 400));
      const context = new OffscreenCanvas(width, height).getContext('2d');
      // Shifting the whole picture left and up puts the wanted area at the origin of the small
      // canvas, which cuts off the rest.
      context?.drawImage(canvas, -x, -y);
      // The list has four numbers per pixel: red, green, blue and opacity. It is empty if there is
      // no context.
      return [...(context?.getImageData(0, 0, width, height).data ?? [])];
    }, area);

/**
 * An area of size 0 is read as one pixel, and the slice drops its opacity.
 */
const colorAt = async (viewer: Viewer, x: number, y: number) => (await pixelsAt(viewer, x, y, 0, 0)).slice(0, 3);

test("another program's stamp keeps its appearance when it is moved, deleted and restored", async ({ viewer }) => {
  const file = await PDFDocument.create();
  const { context } = file;
  const page = file.addPage([400, 400]);
  // Fills a box of 100 by 50 with red. That is also the size of the stamp's Rect, so the look is
  // neither stretched nor shrunk.
  const look = context.stream('1 0 0 rg 0 0 100 50 re f', { Type: 'XObject', Subtype: 'Form', BBox: [0, 0, 100, 50] });
  const stamp = { Type: 'Annot', Subtype: 'Stamp', NM: PDFString.of('s'), Rect: [100, 200, 200, 250], F: 4 };
  // PDF streams have to be indirect objects, so the look is registered and the stamp refers to it.
  page.node.addAnnot(context.register(context.obj({ ...stamp, AP: { N: context.register(look) } })));
  await viewer.open(await file.save());
  await annotationsOn(viewer, 1);
  await viewer.chooseToolbar('Tools', 'View');
  // Annotations of the file can't be selected until the viewer has waited for those from the server.
  await expect(async () => {
    // The middle of the stamp. Its Rect counts from the bottom of a page 400 points high, so 200
    // to 250 there is 150 to 200 from the top.
    await viewer.tap(1, [150, 175]);
    await expect(viewer.frame.locator('.selection-frame')).toBeVisible({ timeout: 100 });
  }).toPass();
  // Moves the stamp by 100 points to the right and down. Its middle is then at 250, 275, where the
  // last line looks for red.
  await viewer.drag(1, [150, 175], [250, 275]);
  await viewer.event('onExportAnnotationCommand');
  // The second exported command is the one that has to carry the look as a PNG image.
  expect((await viewer.event('onExportAnnotationCommand')).xfdfCommand).toContain('<imagedata>data:image/png');
  await viewer.frame.locator('.viewport').press('Delete');
  // This save happens while the stamp is deleted, so the undo has to bring it back after a file
  // was already written in that state.
  await viewer.save();
  await viewer.frame.locator('.viewport').press('Control+z');
  // The undo must be reported before the next save, or the save could come too early to contain
  // the stamp.
  await viewer.event('handleDataUndoRedoCenter');
  const saved = await viewer.save();
  // The original drawing operators have to be in the file again, not just a picture of their
  // result.
  expect(contentOf(saved)).toContain('1 0 0 rg 0 0 100 50 re f');
  await viewer.open(saved);
  await viewer.frame.locator('.page canvas').first().waitFor();
  // Drawing the page takes time after opening, so the color is polled.
  await expect.poll(() => colorAt(viewer, 250, 275)).toEqual([255, 0, 0]);
});

test('unchanged annotations of a file stay visible when a new copy of it is opened', async ({ viewer }) => {
  const file = await PDFDocument.create();
  const { context } = file;
  // The square has colors for its border and its inside but no appearance stream, so whoever shows
  // it has to draw it from these entries.
  const filled = { Type: 'Annot', Subtype: 'Square', NM: PDFString.of('s'), C: [1, 0, 0], IC: [1, 0, 0], F: 4 };
  file.addPage([400, 400]).node.addAnnot(context.register(context.obj({ ...filled, Rect: [100, 200, 200, 250] })));
  await viewer.open(await file.save());
  await annotationsOn(viewer, 1);
  await viewer.show(await viewer.save());
  await annotationsOn(viewer, 1);
  // Changing another annotation makes the viewer render the page again.
  await viewer.press('Rectangle');
  // The new rectangle stays far from 150, 175, the middle of the red square, so it can't be what
  // the color check finds.
  await viewer.drag(1, [20, 20], [60, 60]);
  await expect.poll(() => colorAt(viewer, 150, 175)).toEqual([255, 0, 0]);
});

test('letters are visible even if neither the file nor the engine has a font for them', async ({ viewer }) => {
  await viewer.open(read('japanese-without-fonts'));
  // The first line of Japanese text. On a machine without a font for it, the browser draws a thin box for each letter, so
  // any color but white counts.
  const isDrawn = async () => (await pixelsAt(viewer, 40, 40, 140, 25)).some((value) => value < 255);
  // Polled, because the page is drawn some time after the file was opened.
  await expect.poll(isDrawn).toBe(true);
});

test("another program's text is visible even if the form lacks its font", async ({ viewer }) => {
  const text = { Type: 'Annot', Subtype: 'FreeText', NM: PDFString.of('t'), Rect: [100, 200, 180, 260] };
  const bytes = await makeFile(1, (file) => {
    const { catalog, context } = file;
    const written = { ...text, DA: PDFString.of('/Helv 14 Tf'), Contents: PDFString.of('Not agreed') };
    file.getPage(0).node.addAnnot(context.register(context.obj(written)));
    // The form has no fields and no resources, so the font name Helv in the text's DA entry leads
    // to no font.
    catalog.set(PDFName.of('AcroForm'), context.obj({ Fields: [] }));
  });
  await viewer.open(bytes);
  // Looks for an element with the text instead of pixels, so the letters have to come from the
  // viewer's own drawing of the annotation.
  await expect(viewer.frame.locator('[data-annotation="t"]')).toHaveText('Not agreed');
});

/**
 * The tests below spread this and override single entries. Commands and calls refer to it by its
 * name sq. It has a border color but no fill, so a test that samples its middle has to add IC.
 */
const redSquare = {
  Type: 'Annot',
  Subtype: 'Square',
  NM: PDFString.of('sq'),
  C: [1, 0, 0],
  Rect: [100, 200, 180, 260],
};

test('an annotation of the file stays visible on a form field with a background', async ({ viewer }) => {
  const bytes = await makeFile(1, (file) => {
    const page = file.getPage(0);
    // The field spans 60 to 260 and 180 to 280, which covers the square completely. It is added
    // first, so the square comes later in the page's list of annotations.
    file.getForm().createTextField('sign').addToPage(page, { x: 60, y: 180, width: 200, height: 100 });
    page.node.addAnnot(file.context.register(file.context.obj(redSquare)));
  });
  await viewer.open(bytes);
  // PDFium would hide it behind the field.
  await expect(viewer.frame.locator('[data-annotation="sq"]')).toBeVisible();
});

test('an annotation of the file that is reset after a save is still in the next saved file', async ({ viewer }) => {
  const bytes = await makeFile(1, (file) => {
    file.getPage(0).node.addAnnot(file.context.register(file.context.obj(redSquare)));
  });
  await viewer.open(bytes);
  const cmd = `<xfdf xmlns="http://ns.adobe.com/xfdf/"><modify><square name="sq" page="0" title="x" rect="60,240,160,300" color="#00FF00" width="3"/></modify></xfdf>`;
  // Saves on each call. The first call below is therefore the save that the reset has to follow. A
  // page without an annotation list counts as 0.
  const count = async () => (await PDFDocument.load(await viewer.save())).getPage(0).node.Annots()?.size() ?? 0;
  await viewer.call('importAnnotationCommand', [cmd], false);
  expect(await count()).toBe(1);
  await viewer.call('resetAnnotations', ['sq']);
  // Neither 0 nor 2 will do: the reset must not lose the annotation, nor write it beside the one
  // from the file.
  expect(await count()).toBe(1);
});

test('an annotation of the file that another user moves to the next page leaves the first', async ({ viewer }) => {
  const bytes = await makeFile(2, (file) => {
    // Filled, so that the color in its middle shows whether the first page still draws it.
    file.getPage(0).node.addAnnot(file.context.register(file.context.obj({ ...redSquare, IC: [1, 0, 0], F: 4 })));
  });
  await viewer.open(bytes);
  // Exported before the move, so the command below differs from what is in the file only by its
  // page.
  const asInFile = String(await viewer.call('exportAnnotations', { annotList: await annotationsOn(viewer, 1) }));
  await expect.poll(() => colorAt(viewer, 140, 270)).toEqual([255, 0, 0]);
  // Gives the number of annotations for each page of a freshly saved file. For example, [0, 1]
  // means that only the second page has one.
  const counts = async () =>
    (await PDFDocument.load(await viewer.save())).getPages().map(({ node }) => node.Annots()?.size() ?? 0);
  await viewer.call('importAnnotationCommand', [asInFile.replace('page="0"', 'page="1"')], false);
  expect(await counts()).toEqual([0, 1]);
  // White shows that the first page was drawn again without the square, and not just saved without
  // it.
  await expect.poll(() => colorAt(viewer, 140, 270)).toEqual([255, 255, 255]);
  await viewer.call('resetAnnotations', ['sq']);
  // The reset undoes the other user's move, so the square is back on the first page and gone from
  // the second.
  expect(await counts()).toEqual([1, 0]);
});

test('replies are deleted and restored with their annotation, and grouped annotations stay', async ({ viewer }) => {
  const bytes = await makeFile(1, (file) => {
    // Returns the reference of the new annotation, because replies and group members need it as
    // their IRT entry.
    const add = (facts: object) => {
      const annotation = file.context.register(file.context.obj({ ...redSquare, ...facts } as never));
      file.getPage(0).node.addAnnot(annotation);
      return annotation;
    };
    const IRT = add({});
    // An IRT entry alone makes this a reply. The next annotation also has RT set to Group, which
    // makes it a member of a group instead.
    add({ NM: PDFString.of('answer'), Subtype: 'Text', IRT });
    add({ NM: PDFString.of('member'), IRT, RT: 'Group' });
    add({ NM: PDFString.of('caret'), Subtype: 'Caret' });
  });
  const command = (annotation: string) => `<xfdf xmlns="http://ns.adobe.com/xfdf/"><add>${annotation}</add></xfdf>`;
  // Saves, then maps the name of each annotation to the name of the one that it refers to, or to
  // undefined. For example, answer: 'sq' means that answer is a reply to sq or grouped with it.
  const answered = async () => {
    const annotations = (await PDFDocument.load(await viewer.save())).getPage(0).node.Annots();
    const nameOf = (annotation?: PDFDict) => annotation?.lookupMaybe(PDFName.of('NM'), PDFString)?.asString();
    // Just the position is used, because the list may hold references, and lookup resolves them to
    // dictionaries.
    const all = annotations?.asArray().map((_, at) => annotations.lookup(at, PDFDict)) ?? [];
    return Object.fromEntries(
      all.map((each) => [nameOf(each), nameOf(each.lookupMaybe(PDFName.of('IRT'), PDFDict))] as const),
    );
  };
  await viewer.open(bytes);
  // The reply's date is before that of its annotation, because the device's clock is wrong.
  const own = 'name="own" page="0" inreplyto="sq" rect="100,200,120,220" creationdate="D:20200101000000Z"';
  const green = 'name="sq" page="0" rect="100,200,180,260" color="#00FF00" creationdate="D:20240101000000Z"';
  const other = 'name="other" page="0" inreplyto="caret" rect="100,200,120,220"';
  // The reply own comes before the command for its square, so the viewer can't depend on the order
  // of the commands either.
  const annotations = [`<text ${own}/>`, `<square ${green}/>`, `<text ${other}/>`];
  await viewer.call('importAnnotationCommand', annotations.map(command), false);
  // The caret and its reply belong to another thread, so this part is expected at each stage.
  const rest = { caret: undefined, other: 'caret' };
  const thread = { ...rest, sq: undefined, answer: 'sq', own: 'sq', member: 'sq' };
  expect(await answered()).toEqual(thread);
  await viewer.call('deleteAnnotations', [{ id: 'sq', pageNumber: 1 }]);
  // Both replies, the one in the file and the imported one, go with the square. The group member
  // stays, but must no longer point at it.
  expect(await answered()).toEqual({ ...rest, member: undefined });
  await viewer.frame.locator('.viewport').press('Control+z');
  await viewer.event('handleDataUndoRedoCenter');
  // A single undo has to bring back the square, both replies and the member's link to the square.
  expect(await answered()).toEqual(thread);
});

test("another program's annotation keeps a very long text when its color changes", async ({ viewer }) => {
  // 22 characters in 6000 lines, which is 132,000 in total.
  const words = 'A line of a long note\n'.repeat(6000);
  const bytes = await makeFile(1, (file) => {
    const { context } = file;
    const look = context.stream('', { Type: 'XObject', Subtype: 'Form', BBox: [0, 0, 80, 60] });
    // PDFString.of takes the text as it is written in a file, so line breaks become escape
    // sequences here.
    const facts = {
      ...redSquare,
      Contents: PDFString.of(words.replaceAll('\n', '\\n')),
      AP: { N: context.register(look) },
    };
    file.getPage(0).node.addAnnot(context.register(context.obj(facts)));
  });
  await viewer.open(bytes);
  const asInFile = String(await viewer.call('exportAnnotations', { annotList: await annotationsOn(viewer, 1) }));
  // Imports a command, saves, and tells whether the text is still complete. Because the comparison
  // is made here, a failed expectation prints a boolean and not the whole text.
  const savedAfter = async (command: string) => {
    await viewer.call('importAnnotationCommand', [command], false);
    const annotations = (await PDFDocument.load(await viewer.save())).getPage(0).node.Annots();
    const contents = annotations?.lookup(0, PDFDict).lookup(PDFName.of('Contents'), PDFString).asBytes() ?? [];
    // A saved line break may be a carriage return, so it is converted before comparing.
    return Buffer.from(contents).toString('latin1').replaceAll('\r', '\n') === words;
  };
  expect(await savedAfter(asInFile.replace('#FF0000', '#0000FF'))).toBe(true);
  // The unchanged export turns the color back to red, so the text has to survive a second change
  // as well.
  expect(await savedAfter(asInFile)).toBe(true);
});

test("another program's comment with a very long text keeps its icon when it is moved", async ({ viewer }) => {
  const bytes = await makeFile(1, (file) => {
    // Name is the icon of the comment. The text has 13 times 9000, or 117,000 characters.
    const facts = { ...redSquare, Subtype: 'Text', Name: 'Help', Contents: PDFString.of('A long note. '.repeat(9000)) };
    file.getPage(0).node.addAnnot(file.context.register(file.context.obj(facts)));
  });
  await viewer.open(bytes);
  const asInFile = String(await viewer.call('exportAnnotations', { annotList: await annotationsOn(viewer, 1) }));
  // Moves the comment by 10 points to the left and down, by replacing its rectangle in the
  // exported XFDF.
  await viewer.call('importAnnotationCommand', [asInFile.replace('100,200,180,260', '90,190,170,250')], false);
  const note = (await PDFDocument.load(await viewer.save())).getPage(0).node.Annots()?.lookup(0, PDFDict);
  // The entries are compared as pdf-lib prints them: a name with its slash, an array with spaces
  // inside the brackets.
  expect(['Name', 'Rect'].map((key) => String(note?.get(PDFName.of(key))))).toEqual(['/Help', '[ 90 190 170 250 ]']);
});

test('annotations that were moved out of a redaction area stay, even if the engine restarts', async ({ viewer }) => {
  // Triples the time limit of this test.
  test.slow();
  const bytes = await makeFile(1, (file) => {
    for (const name of ['sq', 'other']) {
      const square = { ...redSquare, NM: PDFString.of(name) };
      file.getPage(0).node.addAnnot(file.context.register(file.context.obj(square)));
    }
  });
  await viewer.open(bytes);
  const asInFile = String(await viewer.call('exportAnnotations', { annotList: await annotationsOn(viewer, 1) }));
  // Both squares have the same rectangle, so one replacement moves both.
  await viewer.call('importAnnotationCommand', [asInFile.replaceAll('100,200,180,260', '250,30,330,90')], false);
  await viewer.chooseToolbar('Tools', 'Redact');
  await viewer.press('Redact area');
  // From 110 to 170, this is inside the squares' old range of 100 to 180, and clear of their new
  // one, 250 to 330.
  await viewer.drag(1, [110, 250], [170, 290]);
  await viewer.call('applyRedaction');
  const rectangles = async () => {
    const annotations = (await PDFDocument.load(await viewer.save())).getPage(0).node.Annots();
    return annotations?.asArray().map((_, at) => String(annotations.lookup(at, PDFDict).get(PDFName.of('Rect'))));
  };
  const both = Array(2).fill('[ 250 30 330 90 ]');
  expect(await rectangles()).toEqual(both);
  await viewer.call('deleteAnnotations', [{ id: 'other', pageNumber: 1 }]);
  // The timer matters: an error thrown directly would just reject this call, while one from a
  // timer stays uncaught in the worker.
  await viewer.page.workers()[0].evaluate(() => {
    setTimeout(() => {
      throw new Error('out of memory');
    });
  });
  // The crash has to be noticed before the next save, or that save could still reach the old
  // engine.
  await viewer.event('onLogCrashEvents');
  // The restarted engine must know the deletion, and must not bring back the squares at their old
  // place.
  expect(await rectangles()).toHaveLength(1);
  await viewer.frame.locator('.viewport').press('Control+z');
  await viewer.event('handleDataUndoRedoCenter');
  // The undo crosses the restart: the deletion was made before the crash.
  expect(await rectangles()).toEqual(both);
});

test('a document with extremely complex annotations can be viewed, annotated and saved', async ({ viewer }) => {
  // 5000 points as a flat list of x and y, scattered by the remainder: 0, 191, 382, then 183,
  // because 573 minus 390 is 183.
  const corners = Array.from({ length: 10_000 }, (_, at) => (at * 191) % 390);
  const bytes = await makeFile(1, (file) => {
    const { context } = file;
    const add = (facts: Record<string, unknown>) => {
      const annotation = context.obj({ Type: 'Annot', Rect: [0, 0, 400, 400], ...facts } as never);
      file.getPage(0).node.addAnnot(context.register(annotation));
    };
    // Each repetition is a letter and an escaped line break, so the text has 600,000 characters.
    add({ Subtype: 'Text', Contents: PDFString.of('a\\r'.repeat(300_000)) });
    add({ Subtype: 'Polygon', NM: PDFString.of('cloud'), C: [1, 0, 0], BE: { S: 'C', I: 0.01 }, Vertices: corners });
  });
  await viewer.open(bytes);
  await expect(viewer.frame.locator('[data-annotation="cloud"] path')).toBeVisible();
  await viewer.press('Rectangle');
  await viewer.drag(1, [20, 20], [60, 60]);
  await viewer.event('onExportAnnotationCommand');
  const saved = await PDFDocument.load(await viewer.save());
  // The two annotations of the file and the rectangle that was just drawn.
  expect(saved.getPage(0).node.Annots()?.size()).toBe(3);
});

test('annotations that are too complex for a page appear as frames until others are deleted', async ({ viewer }) => {
  await viewer.open(await makeFile(1));
  const names = [...'abcdefgh'];
  // These squiggly lines are so low that each has 100,000 waves.
  const position = 'page="0" rect="10,100,390,110" coords="10,100.01,390,100.01,10,100,390,100"';
  const annotations = names.map((name) => `<squiggly name="${name}" ${position}/>`).join('');
  await viewer.call('importAnnotationCommand', [`<xfdf><add>${annotations}</add></xfdf>`], false);
  const last = viewer.frame.locator('[data-annotation="h"]');
  // A rect element is the frame that replaces the waves. All eight annotations are alike, so it is
  // their sum that is too much for the page.
  await expect(last.locator('rect')).toHaveCount(1);
  // All names but h, so the annotation that is checked is the one left over.
  const gone = names.slice(0, -1).map((name) => `<id>${name}</id>`);
  await viewer.call('importAnnotationCommand', [`<xfdf><delete>${gone.join('')}</delete></xfdf>`], false);
  // With the others gone, h has to change from a frame to its real path without being edited
  // itself.
  await expect(last.locator('path')).toHaveCount(1);
});

test('a long form value of another user is saved completely, and an extreme one is cut off', async ({ viewer }) => {
  const bytes = await makeFile(1, (file) => {
    const field = file.getForm().createTextField('answer');
    field.enableMultiline();
    field.addToPage(file.getPage(0), { x: 60, y: 200, width: 200, height: 100 });
  });
  await viewer.open(bytes);
  // Imports the value, saves, and reads the field from the saved file. Line breaks are unified,
  // because they may be stored differently, and a field without a value counts as empty.
  const savedWith = async (value: string) => {
    const command = `<xfdf><fields><field name="answer"><value>${value}</value></field></fields></xfdf>`;
    await viewer.call('importAnnotationCommand', [command], false);
    const saved = await PDFDocument.load(await viewer.save());
    return saved.getForm().getTextField('answer').getText()?.replace(/\r\n?/g, '\n') ?? '';
  };
  // 600,000 characters go in, and fewer than 100,000 may come out.
  expect((await savedWith('a\n'.repeat(300_000))).length).toBeLessThan(100_000);
  const long = 'A line of a long answer\n'.repeat(1000);
  // These 24,000 characters must be complete, although the same field was cut off just before. The
  // empty value then has to clear them.
  expect(await savedWith(long)).toBe(long);
  expect(await savedWith('')).toBe('');
});

test('a form field that inherits an extremely long value can still be filled in', async ({ viewer }) => {
  const bytes = await makeFile(1, (file) => {
    const { context } = file;
    // The value belongs to the parent field. The widget below has no value of its own and just
    // inherits this one.
    const answer = { FT: 'Tx', Ff: 4096, T: PDFString.of('answer'), V: PDFString.of('a\\n'.repeat(300_000)) };
    const field = context.obj({ ...answer, DA: PDFString.of('/Helv 12 Tf 0 g') });
    const parent = context.register(field);
    const properties = { Type: 'Annot', Subtype: 'Widget', Rect: [60, 200, 260, 300], Parent: parent };
    const widget = context.register(context.obj(properties));
    // Parent and widget refer to each other, so the parent is registered first and gets its Kids
    // once the widget has a reference.
    field.set(PDFName.of('Kids'), context.obj([widget]));
    file.getPage(0).node.addAnnot(widget);
    file.catalog.set(PDFName.of('AcroForm'), context.obj({ Fields: [parent] }));
  });
  await viewer.open(bytes);
  const command = '<xfdf><fields><field name="answer"><value>Short</value></field></fields></xfdf>';
  await viewer.call('importAnnotationCommand', [command], false);
  const saved = await PDFDocument.load(await viewer.save());
  expect(saved.getForm().getTextField('answer').getText()).toBe('Short');
});
