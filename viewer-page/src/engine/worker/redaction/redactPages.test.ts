/*
 * Builds small PDF files in memory, sends them to the engine as messages, redacts boxes on their
 * first page and checks what is left. `openFile` has to come first, because its answer holds the
 * page key that `redact` needs. Boxes are left, bottom, right and top in points, counted from the
 * bottom of the page. Some tests search the returned bytes, others ask the engine again for text
 * or widgets, because hidden text can survive in either place. The last test needs no engine and
 * clears the coefficients of a JPEG directly.
 */
import {
  decodePDFRawStream,
  PDFDict,
  PDFDocument,
  PDFName,
  type PDFPage,
  PDFRawStream,
  PDFString,
} from '@cantoo/pdf-lib';
import { makeFile, startEngine, unpacked } from '../../../../../jest/viewerEngine';
import type { FormWidget, OpenedFile, PageText, RedactedFile, RenderedImage } from '../../protocol';
import { clearArea } from './jpeg/clearArea';
import { Jpeg } from './jpeg/Jpeg';

// All four widgets lie between y = 220 and 320, so the area from 200 to 330 touches each. The
// signature and the list are deleted together with their field objects, the button as a plain
// annotation. The text field stays, so that it can be filled in again, but gets a new appearance.
it('deletes redacted signatures, lists and buttons, but only the value of a text field', async () => {
  const call = await startEngine();
  const bytes = await makeFile(({ context, catalog }, page) => {
    const Font = { F: { Type: 'Font', Subtype: 'Type1', BaseFont: 'Helvetica' } };
    const form = { Subtype: 'Form', BBox: [0, 0, 200, 20], Resources: { Font } };
    // Every widget has an appearance stream of its own that shows the name, so clearing field
    // values alone would leave the text in the file.
    const addWidget = (y: number, facts: object) => {
      const N = context.register(context.stream('BT /F 12 Tf 2 4 Td (Ann Hall) Tj ET', form));
      const widget = { Type: 'Annot', Subtype: 'Widget', F: 4, Rect: [20, y, 220, y + 20], AP: { N }, ...facts };
      return context.register(context.obj(widget as never));
    };
    // The field and its widget refer to each other through `Parent` and `Kids`, so the reference
    // is reserved before either object exists, and filled in below.
    const signature = context.nextRef();
    const widgets = [
      addWidget(300, { Parent: signature }),
      addWidget(280, { FT: 'Ch', T: PDFString.of('clients'), Opt: [PDFString.of('Ann Hall')] }),
      addWidget(260, { FT: 'Btn', Ff: 65536, T: PDFString.of('send') }),
      addWidget(220, { FT: 'Tx', T: PDFString.of('name'), DA: PDFString.of('/F 12 Tf') }),
    ];
    // The name is also in the signature value, which belongs to the field and not to its widget.
    // Deleting only the widget would keep it.
    const V = { Type: 'Sig', Name: PDFString.of('Ann Hall') };
    context.assign(signature, context.obj({ FT: 'Sig', T: PDFString.of('signed'), Kids: [widgets[0]], V }));
    page.node.set(PDFName.of('Annots'), context.obj(widgets));
    // The signature's widget is reached through `Kids`, so it is left out here. The other three
    // are field and widget in one object.
    const Fields = [signature, ...widgets.slice(1)];
    catalog.set(PDFName.of('AcroForm'), context.obj({ Fields, DR: { Font } } as never));
  });
  const { pages } = await call<OpenedFile>('openFile', bytes, '');
  const areas = [{ pageKey: pages[0].key, boxes: [[10, 200, 300, 330]] }];
  const { bytes: redacted } = await call<RedactedFile>('redact', areas, [], []);
  expect(unpacked(await PDFDocument.load(redacted))).not.toMatch(/Ann Hall|416E6E2048616C6C/i);
  // Opening the returned bytes makes `readWidgets` answer from the written file instead of from
  // the state that the engine kept after redacting.
  await call<OpenedFile>('openFile', redacted, '');
  expect((await call<FormWidget[]>('readWidgets', 0)).map(({ fieldName }) => fieldName)).toEqual(['name']);
});

// Each row draws one kind of field and gives a pattern for its stored value. The same pattern has
// to match before the redaction and must not match after it.
it.each<[string, (file: PDFDocument, page: PDFPage) => unknown, RegExp]>([
  [
    'radio buttons',
    (file, page) => {
      const group = file.getForm().createRadioGroup('way');
      group.addOptionToPage('Mail', page, { x: 20, y: 300 });
      // Only the first button is under the area. Both share one value, so it has to go from the
      // field and from the button's state `AS`, although this second button isn't touched.
      group.addOptionToPage('Phone', page, { x: 20, y: 100 });
      // pdf-lib names the states of radio buttons by their index, so choosing the first option
      // stores /0 and not its label.
      group.select('Mail');
    },
    /\/(V|AS) \/0/,
  ],
  [
    'a read-only check box with a label',
    (file, page) => {
      const field = file.getForm().createCheckBox('ill');
      field.addToPage(page, { x: 20, y: 300 });
      field.check();
      // The value has to be cleared even though a user couldn't change this field.
      field.enableReadOnly();
      field.acroField.dict.set(PDFName.of('Opt'), file.context.obj([PDFString.of('ill')]));
    },
    /\/(V|AS) \/Yes/,
  ],
  [
    'a text that the parent field repeats',
    (file, page) => {
      // The dot makes pdf-lib create a parent field `patient` with a child `name`.
      const field = file.getForm().createTextField('patient.name');
      field.setText('Ann Hall');
      field.addToPage(page, { x: 20, y: 300 });
      // Fields inherit `V` from their parent, so clearing only the child would leave the text in
      // the file, and could even show it again.
      field.acroField.getParent()?.dict.set(PDFName.of('V'), PDFString.of('Ann Hall'));
    },
    /Ann Hall|416E6E|0041006E006E/i,
  ],
])('removes the value of a redacted form field: %s', async (_, draw, value) => {
  const call = await startEngine();
  const bytes = await makeFile(draw);
  // Without this check, a pattern that never fits would let the test pass for nothing.
  expect(unpacked(await PDFDocument.load(bytes))).toMatch(value);
  const { pages } = await call<OpenedFile>('openFile', bytes, '');
  // The area is only 5 by 5 points, inside a widget that starts at 20, 300. Touching a widget is
  // enough to clear its whole value.
  const areas = [{ pageKey: pages[0].key, boxes: [[25, 305, 30, 310]] }];
  const { bytes: redacted } = await call<RedactedFile>('redact', areas, [], []);
  expect(unpacked(await PDFDocument.load(redacted))).not.toMatch(value);
});

it('redacts letters with replacement text at their visible position in a scaled form XObject', async () => {
  const call = await startEngine();
  const bytes = await makeFile(({ context, catalog }, page) => {
    // This entry repeats the word outside the page content. The last expectation searches the raw
    // bytes, so the entry may not survive there either.
    catalog.set(PDFName.of('Own'), PDFString.of('Office'));
    const Font = { F: { Type: 'Font', Subtype: 'Type1', BaseFont: 'Helvetica' } };
    const inner = { Subtype: 'Form', BBox: [0, 0, 400, 400], Resources: { Font } };
    // The middle glyph is a single character code, but its replacement text has two letters: Of +
    // fi + ce is read as one word of six characters.
    const words = 'BT /F 20 Tf 20 300 Td (Of) Tj /Span <</ActualText (fi)>> BDC (\xae) Tj EMC (ce) Tj ET';
    page.node.set(
      PDFName.of('Resources'),
      context.obj({ XObject: { X: context.register(context.stream(words, inner)) } }),
    );
    // The matrix halves everything: text placed at 20, 300 in the form appears at 10, 150 on the
    // page, with 10 point letters.
    page.node.set(PDFName.of('Contents'), context.register(context.stream('q .5 0 0 .5 0 0 cm /X Do Q')));
  });
  const { pages } = await call<OpenedFile>('openFile', bytes, '');
  const words = async () => String.fromCodePoint(...(await call<PageText>('readPageText', 0)).characters);
  // The text would be here if the form XObject weren't scaled down.
  await call('redact', [{ pageKey: pages[0].key, boxes: [[10, 290, 200, 320]] }], [], []);
  expect(await words()).toBe('Office');
  // The area only touches the bottom of the letters.
  const areas = [{ pageKey: pages[0].key, boxes: [[5, 145, 100, 151]] }];
  const { bytes: redacted } = await call<RedactedFile>('redact', areas, [], []);
  expect(await words()).toBe('');
  expect(Buffer.from(redacted).includes('Office')).toBe(false);
});

it.each([10, 40])('keeps letters of the line above that extend into a redacted line: %i points', async (size) => {
  const call = await startEngine();
  const bytes = await makeFile((_, page) => {
    // The baselines are exactly one font size apart, such as 300 and 260 for 40 points, so the
    // descenders of the first line reach into the box of the second.
    for (const [index, words] of ['gypsy', 'Hall'].entries())
      page.drawText(words, { x: 20, y: 300 - size * index, size });
  });
  const { pages } = await call<OpenedFile>('openFile', bytes, '');
  const read = () => call<PageText>('readPageText', 0);
  // `boxes` holds four numbers for each character, so the last four belong to the final letter.
  // Its bottom and top serve as the height of the redacted line.
  const lineBox = [...(await read()).boxes.subarray(-4)];
  await call('redact', [{ pageKey: pages[0].key, boxes: [[10, lineBox[1], 200, lineBox[3]]] }], [], []);
  expect(String.fromCodePoint(...(await read()).characters)).toBe('gypsy');
});

it.each([0, 1])('removes exactly the redacted letters of a font without glyphs: %i points inside', async (inset) => {
  const call = await startEngine();
  const bytes = await makeFile(({ context }, page) => {
    const Encoding = { Differences: [65, 'g1', 'g2', 'g3'] };
    // Widths are in thousandths of the font size: 600 at 20 points makes 12 points. So the letters
    // start at about 50, 62 and 74.
    const widths = { FirstChar: 65, LastChar: 67, Widths: [600, 600, 600] };
    const F = { Type: 'Font', Subtype: 'Type1', BaseFont: 'Own', ...widths, Encoding };
    page.node.set(PDFName.of('Resources'), context.obj({ Font: { F } }));
    page.node.set(PDFName.of('Contents'), context.register(context.stream('BT /F 20 Tf 50 300 Td (ABC) Tj ET')));
  });
  const { pages } = await call<OpenedFile>('openFile', bytes, '');
  // The area keeps the right edge of the first letter, where the second begins. A shared edge must
  // not remove the neighbour, and a left edge moved in by one point must still remove the first
  // letter.
  const [left, ...edges] = (await call<PageText>('readPageText', 0)).boxes.subarray(0, 4);
  await call('redact', [{ pageKey: pages[0].key, boxes: [[left + inset, ...edges]] }], [], []);
  expect(String.fromCodePoint(...(await call<PageText>('readPageText', 0)).characters)).toBe('BC');
});

it('keeps annotations without an appearance unchanged by failed or nearby redactions', async () => {
  const call = await startEngine();
  const bytes = await makeFile(async (file, page) => {
    page.drawText('Ann Hall', { x: 20, y: 300, size: 20 });
    // The attachment repeats the page text, so redacting that text has to fail. This gives the
    // test its failed redaction.
    await file.attach(new TextEncoder().encode('Ann Hall'), 'notes.txt');
    file.getForm().createTextField('town').addToPage(page, { x: 20, y: 100, width: 200, height: 20 });
    const drawing = { Rect: [20, 20, 60, 60], InkList: [[20, 20, 60, 60]], BS: { W: 9 } };
    page.node.addAnnot(file.context.register(file.context.obj({ Type: 'Annot', Subtype: 'Ink', F: 4, ...drawing })));
  });
  const { pages } = await call<OpenedFile>('openFile', bytes, '');
  const [{ key: pageKey }] = pages;
  // PDFium can generate an appearance for an annotation that has none when it draws the page.
  // Rendering first shows whether such an addition, or a changed `Rect`, would get into the saved
  // file.
  await call<RenderedImage>('render', { pageKey, scale: 1, x: 0, y: 0, width: 400, height: 400 });
  const redact = (box: number[]) => call('redact', [{ pageKey, boxes: [box] }], [], []);
  const savedAnnotation = async () => {
    const saved = await PDFDocument.load(await call<ArrayBuffer>('saveFile', [], []));
    // The widget of the text field was added first, so the drawing is at index 1. If it were
    // deleted, `Rect` would read as undefined and the comparison would fail.
    const facts = saved.getPage(0).node.Annots()?.lookup(1, PDFDict);
    return [String(facts?.get(PDFName.of('Rect'))), /AP/.test(String(facts))];
  };
  await expect(redact([10, 290, 200, 320])).rejects.toThrow();
  expect(await savedAnnotation()).toEqual(['[ 20 20 60 60 ]', false]);
  await call<RenderedImage>('render', { pageKey, scale: 1, x: 0, y: 0, width: 400, height: 400 });
  // The area starts 2 points to the right of `Rect`. Half of the 9 point line could reach from 60
  // to 64.5, but the annotation must still not count as touched. There is no text here, so the
  // attachment doesn't make this redaction fail.
  await redact([62, 20, 66, 60]);
  expect(await savedAnnotation()).toEqual(['[ 20 20 60 60 ]', false]);
});

it('keeps changes that arrive while a redaction is checked, even if it fails', async () => {
  const call = await startEngine();
  const bytes = await makeFile(async (file, page) => {
    page.drawText('Ann Hall', { x: 20, y: 300, size: 20 });
    await file.attach(new TextEncoder().encode('<buyer>Ann Hall</buyer>'), 'invoice.xml');
    file.getForm().createTextField('town').addToPage(page, { x: 20, y: 100, width: 200, height: 20 });
  });
  const { pages } = await call<OpenedFile>('openFile', bytes, '');
  const [{ key: pageKey }] = pages;
  const render = () => call<RenderedImage>('render', { pageKey, scale: 0.1, x: 0, y: 7, width: 20, height: 5 }, false);
  const before = await render();
  // This isn't awaited, so that the next three calls reach the engine while the redaction is still
  // running.
  const redaction = call('redact', [{ pageKey, boxes: [[10, 290, 200, 320]] }], [], []);
  const meanwhile = [
    render(),
    call('setFieldValues', [{ fieldName: 'town', value: 'Ulm' }]),
    call('changePages', { kind: 'insertBlank', indexes: [1] }),
  ];
  await expect(redaction).rejects.toThrow('still in the file');
  // The changes must be complete before their results are read below. The rejected redaction
  // doesn't wait for them.
  const [drawing] = await Promise.all(meanwhile);
  // Equal pixels show that a half finished redaction is not visible to a rendering in between.
  expect(new Uint8Array((drawing as RenderedImage).pixels)).toEqual(new Uint8Array(before.pixels));
  // If the failed redaction went back to an earlier state of the file, this value and the inserted
  // second page would be lost.
  expect((await call<FormWidget[]>('readWidgets', 0))[0].value).toBe('Ulm');
  expect((await PDFDocument.load(await call<ArrayBuffer>('saveFile', [], []))).getPageCount()).toBe(2);
});

it('removes redacted words from the alternative text of drawings, but keeps other text', async () => {
  const call = await startEngine();
  const bytes = await makeFile(({ context }, page) => {
    // The three rectangles end at y = 150, far below the area, so they stay. Only their
    // descriptions are compared with the redacted words. A description that merely contains them
    // is removed as a whole.
    const content = `/Figure <</Alt (Seat of Ann Hall)>> BDC 0 g 0 0 400 50 re f EMC
      /Span <</ActualText (Ann Hall)>> BDC 0 100 400 50 re f EMC
      /Figure <</Alt (A plan)>> BDC 0 50 400 50 re f EMC BT /F 20 Tf 20 300 Td (Ann Hall) Tj ET`;
    const Font = { F: { Type: 'Font', Subtype: 'Type1', BaseFont: 'Helvetica' } };
    page.node.set(PDFName.of('Resources'), context.obj({ Font }));
    page.node.set(PDFName.of('Contents'), context.register(context.stream(content)));
  });
  const { pages } = await call<OpenedFile>('openFile', bytes, '');
  const areas = [{ pageKey: pages[0].key, boxes: [[10, 290, 200, 320]] }];
  const { node } = (await PDFDocument.load((await call<RedactedFile>('redact', areas, [], [])).bytes)).getPage(0);
  const content = Buffer.from(decodePDFRawStream(node.Contents() as PDFRawStream).decode()).toString('latin1');
  // `match` lists all hits in order, so one comparison proves that the description without the
  // words is kept, and that the name is gone from both descriptions and the visible text.
  expect(content.match(/Ann Hall|A plan/g)).toEqual(['A plan']);
});

/** Paper with a line at the top, and the letter below. */
const scans = {
  X:
    '/9j/4AAQSkZJRgABAQAAAQABAAD/2wBDAA0JCgsKCA0LCgsODg0PEyAVExISEyccHhcgLikxMC4pLSwzOko+MzZGNywtQFdBRkxOUlNSMj5a' +
    'YVpQYEpRUk//2wBDAQ4ODhMREyYVFSZPNS01T09PT09PT09PT09PT09PT09PT09PT09PT09PT09PT09PT09PT09PT09PT09PT09PT0//wAAR' +
    'CABgAGADASIAAhEBAxEB/8QAGAABAQEBAQAAAAAAAAAAAAAAAAYBBQf/xAAvEAEAAgAEAwUGBwAAAAAAAAAAAQIDBAUREhdlBhNBpOIUIjJR' +
    'wfAVITFCUmGR/8QAFwEBAQEBAAAAAAAAAAAAAAAAAAECA//EAB4RAQEBAAEEAwAAAAAAAAAAAAABEQISUVKhITFB/9oADAMBAAIRAxEAPwD0' +
    'EEJy56v5b1OHGS/dxu7+LsQnLnq/lvUcuer+W9TXTw8vSbey7EJy56v5b1HLnq/lvUdPDy9G3suxCcuer+W9Trdm+yf4FqGJmvbu/wCPCnD4' +
    'e64dt5id995+RePHPim3spQHNoAAAAAAAAAAAAAAAAAAGXrNqWrFprMxtFo/WP7S+T1zH0TMX03tNi/DW18vneH3ceseE7fuj78JmyaKkT+h' +
    'ZnVNXzttVxptldNms1y2WmI4sSP52+n3M0BZgAIAAAAAAMvaKUted9qxvO0bz/iQrpua7X4ts3qtcbKabWJjK5aPdvaZ/LvLfSPp8VgLLgnt' +
    'BzOpZPOW0TVqXxrYdOLL5ytZ4cWkeFvlaPvwmaEC3QAQAAAAAAAAAAAAAAAAAAAAAAAAAAf/2Q==',
  T:
    '/9j/4AAQSkZJRgABAQAAAQABAAD/2wBDAA0JCgsKCA0LCgsODg0PEyAVExISEyccHhcgLikxMC4pLSwzOko+MzZGNywtQFdBRkxOUlNSMj5a' +
    'YVpQYEpRUk//2wBDAQ4ODhMREyYVFSZPNS01T09PT09PT09PT09PT09PT09PT09PT09PT09PT09PT09PT09PT09PT09PT09PT09PT0//wAAR' +
    'CABgAGADASIAAhEBAxEB/8QAGAABAQEBAQAAAAAAAAAAAAAAAAYFAQf/xAApEAEAAQIDCAAHAAAAAAAAAAAAAQIDBAURBhITFzFlpOIUFSFC' +
    'UWFx/8QAFwEBAQEBAAAAAAAAAAAAAAAAAAECA//EAB4RAQEAAgICAwAAAAAAAAAAAAABAhESUVKhITFB/9oADAMBAAIRAxEAPwD0EEJy57v4' +
    '3s4YyX7um7v8XYhOXPd/G9jlz3fxvZrjh5ek3el2ITlz3fxvY5c938b2OOHl6N3pdiE5c938b2a2zeyfyLMLmK+O4+/am3u8Ld01mJ111n8F' +
    'xx18U3elKA5tAAAAAAAAAAAAAAAAAAA5XTNVFVMVTTMxpFUdY/aL2gwGa5XgbeIo2hx1yar1FvSdI6z1+jUm1i1GTlmU4zBYrjYjOsVi6N2Y' +
    '4dyI0/rWSoAIAAAAAADA2ztXLuUWabVuquYxVqdKY1+5viy6oAIAAAAAAAAAAAAAAAAAAAAAAAAAAAAP/9k=',
};

it('keeps a scan compressed, without traces of the redacted letter around the area', async () => {
  // Both scans differ only in their letter and are redacted alike, each in its own engine. What
  // still differs between the results could tell which letter was there.
  const redacted = await Promise.all(
    Object.values(scans).map(async (scan) => {
      const call = await startEngine();
      const bytes = await makeFile(async (file, page) =>
        page.drawImage(await file.embedJpg(scan), { x: 0, y: 0, width: 400, height: 400 }),
      );
      const { pages } = await call<OpenedFile>('openFile', bytes, '');
      const areas = [{ pageKey: pages[0].key, boxes: [[159, 163, 233, 233]] }];
      const { context } = await PDFDocument.load((await call<RedactedFile>('redact', areas, [], [])).bytes);
      const streams = context.enumerateIndirectObjects().map(([, object]) => object);
      return streams.filter(
        (object) => object instanceof PDFRawStream && object.dict.get(PDFName.of('Subtype')) === PDFName.of('Image'),
      ) as PDFRawStream[];
    }),
  );
  // Exactly one image for each file also rules out that the old scan is left beside the new one,
  // or that the page was covered with an additional image.
  expect(redacted.map((images) => images.map(({ dict }) => String(dict.get(PDFName.of('Filter')))))).toEqual([
    ['/DCTDecode'],
    ['/DCTDecode'],
  ]);
  // The coefficients of all components are joined into one list for each scan. An unreadable JPEG
  // gives an empty list, for which the maximum below is never 1, so it can't pass unnoticed.
  const [x, t] = redacted.map(([{ contents }]) =>
    (Jpeg.read(contents)?.components ?? []).flatMap(({ coefficients }) => [...coefficients]),
  );
  // The paper beside the letter may become brighter by one step.
  expect(Math.max(...x.map((value, at) => Math.abs(value - t[at])))).toBe(1);
});

it('clears the copy of its edge that a JPEG has beyond it', () => {
  // Encoders work in whole blocks and usually fill the space beyond the edge with a copy of the
  // last pixels. Shrinking only the stated size imitates this: the coefficients still hold content
  // beyond the new edge.
  const jpeg = Jpeg.read(new Uint8Array(Buffer.from(scans.X, 'base64'))) as Jpeg;
  // Its blocks still reach to 96.
  jpeg.width = 81;
  jpeg.height = 81;
  clearArea(jpeg, [0, 0, 80.9, 80.9], [1, 0, 0, 1, 0, 0]);
  // Counts the coefficients that aren't zero in each of the three components. One left over, even
  // in a block beyond 81, would keep a trace of the redacted edge.
  expect(jpeg.components.map(({ coefficients }) => coefficients.filter(Boolean).length)).toEqual([0, 0, 0]);
});
