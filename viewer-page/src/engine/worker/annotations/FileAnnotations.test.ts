/*
 * Builds small PDFs with pdf-lib, opens them in the engine and checks what happens to their
 * annotations when they are read, rendered, moved, replaced and saved. Annotations travel from the
 * file through `readAnnotations` and `fromPdfAnnotation` to an XFDF element, and back through
 * `toPdfAnnotation` or `movedInFile` to `saveFile`. The result is then loaded with pdf-lib or
 * searched as raw bytes, so the engine's own reader doesn't judge what it wrote. Several tests
 * render before they read or save, because neither step may pick up side effects of rendering.
 */
import { PDFDict, PDFDocument, PDFName, PDFString } from '@cantoo/pdf-lib';
import { makeFile, startEngine } from '../../../../../jest/viewerEngine';
import { boxOf, transformAnnotation } from '../../../annotations/geometry';
import { fromPdfAnnotation, movedInFile, toPdfAnnotation } from '../../../annotations/pdfAnnotation';
import { canKeepAppearance, withCorrectRect } from '../../../annotations/pdfAppearance';
import {
  makeElement,
  readCommand,
  withAttributes,
  withChild,
  withFlag,
  writeAnnotations,
  writeElement,
  type XfdfElement,
} from '../../../annotations/XfdfElement';
import type { FileAnnotation, OpenedFile, RenderedImage } from '../../protocol';

type Facts = Record<string, unknown>;

/**
 * Many expected values derive from this: the rectangle is 100 wide and 50 high, `F: 4` is read
 * back as the flag "print" alone, and engine calls find the annotation by the name "n".
 */
const frame = { Type: 'Annot', Rect: [100, 100, 200, 150], F: 4, NM: PDFString.of('n') };

/**
 * With `isObject` false, the annotation is written straight into the page's `Annots` array and has
 * no object number, so code that relies on a reference or a number takes another path.
 */
async function openWith(facts: Facts, isObject = true) {
  const call = await startEngine();
  const bytes = await makeFile(({ context }, page) => {
    // The facts come last so that a test can replace parts of the frame, such as `Rect`. pdf-lib
    // leaves out keys whose value is undefined.
    const annotation = context.obj({ ...frame, ...facts } as never);
    page.node.set(PDFName.of('Annots'), context.obj([isObject ? context.register(annotation) : annotation] as never));
  });
  const { pages } = await call<OpenedFile>('openFile', bytes, '');
  return { call, page: pages[0], bytes };
}

/**
 * pdf-lib turns plain strings into PDF names, so text values need this. It doesn't escape
 * anything: a backslash in the argument reaches the file as the start of a PDF escape.
 */
const look = (shape: string) => PDFString.of(shape);

// Each row lists only the parts of the XFDF that matter to it. Dates must come out in UTC:
// 03:04:05 at +07'00' is 20:04:05 on the day before, and at -01'30' it is 04:34:05. Where two
// sources disagree, the row fixes which one wins: the style string's 20pt beats the 12 in `DA`.
// `C` is the line color of a square but the background of a free text, hence `interior-color`
// there.
it.each<[string, Facts, string[]]>([
  [
    'a fill in the color of the line',
    { Subtype: 'Square', C: [1, 0, 0], IC: [1, 0, 0] },
    ['interior-color="#FF0000"', 'width="1"'],
  ],
  [
    'a line width in the old form',
    { Subtype: 'Line', L: [1, 1, 9, 9], C: [0, 0, 1], Border: [0, 0, 5] },
    ['width="5"'],
  ],
  [
    'dates in other time zones',
    { Subtype: 'Square', M: look("D:20240102030405+07'00'"), CreationDate: look("D:20240102030405-01'30'") },
    ['date="D:20240101200405Z"', 'creationdate="D:20240102043405Z"'],
  ],
  ['a shape without a line', { Subtype: 'Circle', C: [0, 0, 1], IC: [0, 1, 0], BS: { W: 0 } }, ['width="0"']],
  ['a line without a color', { Subtype: 'Square', IC: [0, 1, 0] }, ['color="#000000"', 'interior-color="#00FF00"']],
  ['the corners of an ink line', { Subtype: 'Ink', InkList: [[1, 1, 50, 99, 99, 1]] }, ['50,99;50,99']],
  [
    'the color and size in the text style',
    { Subtype: 'FreeText', DA: look('/Helv 12 Tf'), DS: look('font: Arial 20pt; color:#E52237'), Contents: look('a') },
    ['TextColor="#E52237"', 'Helvetica 20pt'],
  ],
  [
    'a text with a background and a border',
    { Subtype: 'FreeText', DA: look('/Helv 9 Tf'), C: [1, 1, 0], Border: [0, 0, 3], Q: 1, Contents: look('a') },
    ['interior-color="#FFFF00"', 'width="3"', 'justification="centered"'],
  ],
  [
    'a callout',
    { Subtype: 'FreeText', DA: look('/Helv 9 Tf'), IT: 'FreeTextCallout', Contents: look('a') },
    ['intent="FreeTextCallout"'],
  ],
  [
    'text that exists only as rich text',
    { Subtype: 'FreeText', DA: look('/Helv 9 Tf'), RC: look('<body><p>One &amp; two</p><p>Three</p></body>') },
    ['<contents>One &amp; two\nThree</contents>'],
  ],
])('reads %s', async (_name, facts, parts) => {
  const { call, page } = await openWith(facts);
  const [{ name, annotation }] = await call<FileAnnotation[]>('readAnnotations');
  const text = writeElement(fromPdfAnnotation(name, annotation, page) as XfdfElement);
  for (const part of parts) expect(text).toContain(part);
});

it('converts print colors to screen colors', async () => {
  // Four numbers make a CMYK color: the line is pure cyan and the fill pure yellow. The expected
  // values are not the plain arithmetic result, which would be #00ffff and #ffff00.
  const { call, page } = await openWith({ Subtype: 'Square', C: [1, 0, 0, 0], IC: [0, 0, 1, 0] });
  await call('render', { pageKey: page.key, scale: 1, x: 0, y: 0, width: 400, height: 400 });
  const [{ annotation }] = await call<FileAnnotation[]>('readAnnotations');
  expect(annotation).toMatchObject({ strokeColor: '#00aeef', color: '#fff101' });
});

it.each([
  ['an object of its own', true],
  ['its page object', false],
])('saves an unchanged annotation in %s without a generated appearance', async (_name, isObject) => {
  const { call, page } = await openWith({ Subtype: 'Text', C: [1, 1, 0], Contents: look('Hi') }, isObject);
  const request = { pageKey: page.key, scale: 1, x: 0, y: 0, width: 400, height: 400 };
  await call<RenderedImage>('render', request);
  await call('readAnnotations');
  // The first list holds annotations to write, the second those to leave out. With both empty, the
  // file should come back with its annotation as it was, although the page has been rendered.
  const saved = await PDFDocument.load(await call<ArrayBuffer>('saveFile', [], []));
  const [annotation] = saved.getPage(0).node.Annots()?.asArray() ?? [];
  // The lookup returns a direct object as it is and follows a reference, so it serves both rows.
  // Collapsing the white space makes the text independent of how pdf-lib breaks lines.
  const facts = String(saved.context.lookup(annotation)).replace(/\s+/g, ' ');
  expect(facts).toContain('/Rect [ 100 100 200 150 ]');
  expect(facts).not.toContain(String(PDFName.of('AP')));
});

it('saves an annotation as a note if PDFium cannot write its type', async () => {
  const { call, page } = await openWith({ Subtype: 'Square' });
  const text = toPdfAnnotation(makeElement('freetext', { name: 't', rect: '10,10,90,40' }), page, 0);
  // The invalid color makes writing the free text fail. The save must still succeed, with the
  // annotation as `/Text` after the square that was already there.
  const written = { pageIndex: 0, annotation: { ...text, fontColor: 'no colour' } };
  const saved = await PDFDocument.load(await call<ArrayBuffer>('saveFile', [written], []));
  const annotations = saved.getPage(0).node.Annots()?.asArray() ?? [];
  const subtypes = annotations.map((annotation) =>
    String(saved.context.lookup(annotation, PDFDict).get(PDFName.of('Subtype'))),
  );
  expect(subtypes).toEqual(['/Square', '/Text']);
});

it('gives annotations the same names each time, whatever is read or rendered first', async () => {
  const bytes = await makeFile(({ context }, page) => {
    // The undefined name removes the one from the frame, so this annotation starts without a name.
    const square = { ...frame, Subtype: 'Square', NM: undefined };
    const namesakes = Array(2).fill({ ...square, NM: frame.NM });
    const object = context.register(context.obj(square as never));
    // Covers four cases: an unnamed annotation with an object number, an unnamed one without, and
    // two that share the name "n". The second must get its name from the page's object number and
    // its position, and one of the namesakes must be renamed.
    page.node.set(PDFName.of('Annots'), context.obj([object, square, ...namesakes] as never));
  });
  // Each run opens a copy of the bytes in a newly started engine, so no name can carry over from
  // an earlier run. Equal results therefore mean that the names depend on the file alone.
  const namesAfter = async (method?: string) => {
    const call = await startEngine();
    const { pages } = await call<OpenedFile>('openFile', bytes.slice(0), '');
    const view = { pageKey: pages[0].key, scale: 1, x: 0, y: 0, width: 10, height: 10 };
    if (method) await call(method, method === 'render' ? view : 0);
    return (await call<FileAnnotation[]>('readAnnotations')).map(({ name }) => name);
  };
  const names = await namesAfter();
  expect(new Set(names).size).toBe(4);
  // PDFium gives random names to unnamed annotations when links or fields are read. The lists
  // would differ here if the engine didn't name them before that.
  for (const method of ['readLinks', 'readWidgets', 'render']) expect(await namesAfter(method)).toEqual(names);
});

// Everything moves by 20 to the right and 5 down, so the line from 110,110 to 190,140 becomes
// 130,105 to 210,135. Values that aren't positions must stay: the margins in `RD`, the border, the
// cloud effect, the line ending "Slash" and the font "Own", which would be lost if the annotation
// were written anew.
it.each<[string, Facts, string[]]>([
  [
    'text',
    { Subtype: 'FreeText', Contents: look('a\\rb'), DA: look('0 0 1 rg /Own 12 Tf'), RC: look('<b>a</b>') },
    ['/Own 12 Tf', '<b>a</b>'],
  ],
  ['note', { Subtype: 'Text', Name: 'Help' }, ['/Name /Help']],
  ['arrow', { Subtype: 'Line', L: [110, 110, 190, 140], LE: ['None', 'Slash'] }, ['/L [ 130 105 210 135 ]', '/Slash']],
  [
    'callout',
    { Subtype: 'FreeText', IT: 'FreeTextCallout', Contents: look('a'), CL: [100, 150, 120, 130], RD: [20, 0, 0, 20] },
    ['/FreeText', '/IT /FreeTextCallout', '/CL [ 120 145 140 125 ]', '/RD [ 20 0 0 20 ]'],
  ],
  [
    'cloud',
    {
      Subtype: 'Polygon',
      Vertices: [110, 110, 190, 110, 150, 140],
      BE: { S: 'C', I: 1 },
      Border: [0, 0, 2],
      RD: [3, 3, 3, 3],
    },
    ['/Vertices [ 130 105 210 105 170 135 ]', '/S /C', '/Border [ 0 0 2 ]', '/RD [ 3 3 3 3 ]'],
  ],
  [
    'drawing',
    {
      Subtype: 'Ink',
      InkList: [
        [110, 110, 150, 140, 190, 110],
        [120, 120, 130, 120],
      ],
    },
    ['/InkList [ [ 130 105 170 135 210 105 ] [ 140 115 150 115 ] ]'],
  ],
  [
    'text without an appearance',
    { Subtype: 'FreeText', DA: look('1 0 0 rg /Own 12 Tf'), AP: undefined },
    ['/Own 12 Tf'],
  ],
  [
    'drawing without an appearance',
    { Subtype: 'Ink', InkList: [[110, 110, 150, 140]], BS: { W: 9 }, AP: undefined },
    ['/InkList [ [ 130 105 170 135 ] ]'],
  ],
])("moves another program's %s without drawing it again", async (_name, facts, parts) => {
  // The empty appearance is the default for all rows. The rows with `AP: undefined` remove it
  // again.
  const { call, page } = await openWith({ C: [0, 0, 1], AP: { N: {} }, ...facts });
  await call<RenderedImage>('render', { pageKey: page.key, scale: 1, x: 0, y: 0, width: 400, height: 400 });
  const [{ name, annotation }] = await call<FileAnnotation[]>('readAnnotations');
  const inFile = fromPdfAnnotation(name, annotation, page) as XfdfElement;
  // As other users receive it.
  const command = writeAnnotations('modify', [transformAnnotation(inFile, [1, 0, 0, 1, 20, -5])]);
  const moved = readCommand(command)?.annotations[0] as XfdfElement;
  // Holds the element both as changed and as it is in the file, because whether the appearance can
  // stay depends on the difference between them.
  const changed = { name, element: moved, inFile, isForeign: true, contentsInFile: annotation.contents };
  expect(canKeepAppearance(moved, changed)).toBe(true);
  // A move leaves the drawing valid, but a new opacity doesn't, even together with the same move.
  expect(canKeepAppearance(withAttributes(moved, { opacity: '0.2' }), changed)).toBe(false);
  const written = { pageIndex: 0, annotation: movedInFile(changed, page, 0), isMoved: true };
  const saved = await PDFDocument.load(await call<ArrayBuffer>('saveFile', [written], []));
  const annotations = saved.getPage(0).node.Annots()?.asArray() ?? [];
  // The moved annotation must take the place of the old one, not appear beside it.
  expect(annotations).toHaveLength(1);
  const text = String(saved.context.lookup(annotations[0])).replace(/\s+/g, ' ');
  for (const part of ['/Rect [ 120 95 220 145 ]', ...parts]) expect(text).toContain(part);
  // Tests for the key, not its value: rows with `AP: undefined` have the key and must be saved
  // without an appearance, while all others must keep theirs.
  expect(text.includes('/AP')).toBe(!('AP' in facts));
});

it("resizes another program's callout with its appearance and its line", async () => {
  const coordinates = { CL: [100, 150, 120, 130], RD: [20, 0, 0, 10] };
  const { call, page } = await openWith({ Subtype: 'FreeText', IT: 'FreeTextCallout', AP: { N: {} }, ...coordinates });
  const [{ name, annotation }] = await call<FileAnnotation[]>('readAnnotations');
  const inFile = fromPdfAnnotation(name, annotation, page) as XfdfElement;
  // The new rectangle is twice as wide and twice as high. Measured from its lower left corner, the
  // line's end at 120,130 goes from 20,30 to 40,60, which is 140,110 on the page. The margins 20
  // and 10 double to 40 and 20.
  const changed = { name, element: withAttributes(inFile, { rect: '100,50,300,150' }), inFile, isForeign: true };
  // A resize normally rules out keeping the appearance. Only `hasForeignAppearance` makes the
  // difference between these two calls.
  expect(canKeepAppearance(changed.element, changed)).toBe(false);
  expect(canKeepAppearance(changed.element, { ...changed, hasForeignAppearance: true })).toBe(true);
  const written = { pageIndex: 0, annotation: movedInFile(changed, page, 0), isMoved: true };
  const saved = await PDFDocument.load(await call<ArrayBuffer>('saveFile', [written], []));
  const callout = saved.getPage(0).node.Annots()?.lookup(0, PDFDict);
  const read = (key: string) => String(callout?.get(PDFName.of(key)));
  expect(['Rect', 'CL', 'RD'].map(read)).toEqual(['[ 100 50 300 150 ]', '[ 100 150 140 110 ]', '[ 40 0 0 20 ]']);
});

it.each([
  ['an object of its own', true],
  ['its page object', false],
])('omits an annotation in %s from one saved file, and keeps it for the next', async (_name, isObject) => {
  const call = await startEngine();
  const bytes = await makeFile(({ context }, page) => {
    const note = context.obj({ ...frame, Subtype: 'Text', Contents: look('Old words'), Name: 'Help' } as never);
    const list = context.obj([isObject ? context.register(note) : note] as never);
    // The list itself also becomes an object of its own in the first row, so the engine has to
    // handle a referenced list as well as one inside the page.
    page.node.set(PDFName.of('Annots'), isObject ? context.register(list) : list);
  });
  const { pages } = await call<OpenedFile>('openFile', bytes, '');
  const replaced = { pageKey: pages[0].key, name: 'n' };
  const save = async (...given: unknown[]) => {
    const saved = await PDFDocument.load(await call<ArrayBuffer>('saveFile', ...given));
    const annotations = saved.getPage(0).node.Annots();
    // Looks each entry up, so that the tests get dictionaries whether the list holds references or
    // the annotations themselves.
    return annotations?.asArray().map((_, at) => annotations.lookup(at, PDFDict)) ?? [];
  };
  const write = (attributes: Record<string, string>) => ({
    pageIndex: 0,
    annotation: toPdfAnnotation(makeElement('text', { rect: '10,10,30,30', ...attributes }), pages[0], 0),
  });
  // Hides the annotation in the open file first. The last save still expects `/F 4`, so hiding
  // must not end up in the saved flags.
  await call('hideAnnotations', replaced.pageKey, [replaced.name], []);
  expect(await save([], [replaced])).toEqual([]);
  // The new note reuses the name of the one left out, and the answer refers to that name. It must
  // therefore point to the new note, and nothing of the old one may be mixed into it.
  const [changed, answer] = await save([write({ name: 'n' }), write({ name: 'a', inreplyto: 'n' })], [replaced]);
  expect(String(changed)).not.toMatch(/Old words|Help/);
  expect(answer.lookup(PDFName.of('IRT'))).toBe(changed);
  // A failed save must not change the open file either.
  await expect(save([{ ...write({ name: 'n' }), pageIndex: 9 }], [replaced])).rejects.toThrow();
  // With nothing to write or leave out, the original must return complete and alone, after two
  // saves without it and one that failed.
  const [restored, ...others] = await save([], []);
  for (const part of ['/NM (n)', '/F 4', '(Old words)', '/Help']) expect(String(restored)).toContain(part);
  expect(others).toEqual([]);
});

it('renders an annotation without an appearance the same before and after a save', async () => {
  const { call, page } = await openWith({
    Subtype: 'FreeText',
    IT: 'FreeTextCallout',
    Contents: look('a'),
    C: [1, 0, 0],
  });
  // The box equals the annotation's rectangle. The result can be undefined if there is nothing to
  // draw.
  const drawing = () => call<RenderedImage | undefined>('renderAnnotation', page.key, 'n', [100, 100, 200, 150]);
  const before = await drawing();
  await call('saveFile', [], []);
  expect((await drawing())?.pixels).toEqual(before?.pixels);
  // Without this, two missing drawings would count as equal.
  expect(before).toBeDefined();
});

it("changes another program's note in all its text forms, and hides it when resolved", async () => {
  // The old words are in three places: the plain contents, the rich text and the popup. A change
  // has to reach each of them.
  const { call, page } = await openWith({
    Subtype: 'Text',
    Contents: look('Old'),
    RC: look('<p>Old</p>'),
    Popup: { Type: 'Annot', Subtype: 'Popup', Contents: look('Old') },
    AP: { N: {} },
  });
  const [{ name, annotation }] = await call<FileAnnotation[]>('readAnnotations');
  const inFile = fromPdfAnnotation(name, annotation, page) as XfdfElement;
  const rewritten = withChild(inFile, 'contents', makeElement('contents', {}, 'New & true'));
  // Hiding adds 2 to the print flag 4, hence the `/F 6` below.
  const element = withAttributes(withFlag(rewritten, 'hidden', true), { state: 'Completed' });
  const changed = { name, element, inFile, isForeign: true };
  expect(canKeepAppearance(element, changed)).toBe(true);
  const written = { pageIndex: 0, annotation: movedInFile(changed, page, 0), isMoved: true };
  // Searches the bytes of the file, not its parsed objects, so old text left in an object that
  // nothing refers to would be found too. Latin-1 maps each byte to one character.
  const saved = Buffer.from(await call<ArrayBuffer>('saveFile', [written], [])).toString('latin1');
  for (const part of ['/Contents(New & true)', '<p>New &amp; true</p>', '/F 6', '/State(Completed)'])
    expect(saved).toContain(part);
  expect(saved).not.toContain('Old');
});

it('saves dates with their time zone', async () => {
  const { call, page } = await openWith({ Subtype: 'Square' });
  const attributes = { name: 'own', rect: '10,10,50,50', date: 'D:20240102030405Z', creationdate: 'D:20240101030405Z' };
  const written = { pageIndex: 0, annotation: toPdfAnnotation(makeElement('square', attributes), page, 0) };
  const saved = Buffer.from(await call<ArrayBuffer>('saveFile', [written], [])).toString('latin1');
  // The final Z has to survive: without it, a reader couldn't tell which time zone is meant.
  for (const date of ['/M(D:20240102030405Z)', '/CreationDate(D:20240101030405Z)']) expect(saved).toContain(date);
});

// The line runs from 110,110 to 190,140. The first two rectangles are empty or lie elsewhere on
// the page; the third encloses it with a margin of 5.
it.each([
  [[0, 0, 0, 0], false],
  [[300, 300, 320, 320], false],
  [[105, 105, 195, 145], true],
])('finds the bounds of a line whose stored bounds are %s', async (Rect, isRight) => {
  const { call, page } = await openWith({ Subtype: 'Line', L: [110, 110, 190, 140], Rect });
  const [{ name, annotation }] = await call<FileAnnotation[]>('readAnnotations');
  const read = fromPdfAnnotation(name, annotation, page) as XfdfElement;
  const [left, bottom, right, top] = boxOf(withCorrectRect(read));
  // Stored bounds that are right must come back as the very same element, so callers can tell by
  // identity that nothing was corrected.
  expect(withCorrectRect(read) === read).toBe(isRight);
  // The bounds must reach both ends of the line but stay tight: it is 80 wide, so less than 20
  // remains for margins on both sides together.
  expect([left < 111, bottom < 111, right > 189, top > 139, right - left < 100]).toEqual(Array(5).fill(true));
});

const endlessSquare = { Subtype: 'Square', BE: { S: 'C', I: 1 }, Rect: [-1e7, -1e7, 1e7, 1e7] };

// Each of these is small in the file or simple to state but costly to draw. The dashed diagonals,
// for example, are about 566 long with a dash every 0.5, which makes some 113,000 dashes for 100
// lines. An appearance for the pressed state alone doesn't help, since the normal state still has
// to be drawn.
it.each<[string, Facts]>([
  ['a huge cloud', endlessSquare],
  [
    'a cloud with too many corners',
    {
      Subtype: 'Polygon',
      BE: { S: 'C', I: 0.01 },
      Vertices: Array.from({ length: 10_000 }, (_, at) => (at * 191) % 390),
    },
  ],
  ['a huge cloud with an appearance only for the pressed state', { ...endlessSquare, AP: { D: {} } }],
  [
    'lines with too many dashes',
    { Subtype: 'Ink', BS: { S: 'D', D: [0.25, 0.25] }, InkList: Array(100).fill([0, 0, 400, 400]) },
  ],
  [
    'a text with too many lines',
    { Subtype: 'FreeText', DA: look('/Helv 9 Tf'), Contents: look('a\n'.repeat(300_000)) },
  ],
])('does not render %s in the engine', async (_name, facts) => {
  const { call, page, bytes } = await openWith(facts);
  await call<RenderedImage>('render', { pageKey: page.key, scale: 1, x: 0, y: 0, width: 400, height: 400 });
  expect(await call('inspectFile', bytes.slice(0), '', 100)).toMatchObject({ state: 'open' });
  const [{ annotation, isTooComplex }] = await call<FileAnnotation[]>('readAnnotations');
  // The flags must be those of the file, whatever the engine did to keep the annotation out of the
  // rendering.
  expect([annotation.flags, isTooComplex]).toEqual([['print'], true]);
  // After a restart, redactions are applied again before any page is rendered.
  await call('openFile', bytes.slice(0), '');
  // There is no result to compare: the call only has to finish without an error.
  await call('reapplyChanges', [{ kind: 'redact', areas: [{ pageIndex: 0, boxes: [[300, 300, 310, 310]] }] }]);
});

it('saves the very long text of notes completely until it is changed', async () => {
  const words = 'a\r'.repeat(300_000);
  const call = await startEngine();
  const bytes = await makeFile(({ context }, page) => {
    for (const Subtype of ['Text', 'Highlight']) {
      // A bare carriage return inside a PDF string is read as a line feed, so it is written as an
      // escape to survive.
      const facts = { ...frame, Subtype, Contents: look(words.replaceAll('\r', '\\r')) };
      page.node.addAnnot(context.register(context.obj(facts as never)));
    }
  });
  const { pages } = await call<OpenedFile>('openFile', bytes, '');
  const render = () =>
    call<RenderedImage>('render', { pageKey: pages[0].key, scale: 1, x: 0, y: 0, width: 400, height: 400 });
  const saveWith = async (...written: unknown[]) => {
    await render();
    const saved = await PDFDocument.load(await call<ArrayBuffer>('saveFile', written, []));
    const annotations = saved.getPage(0).node.Annots()?.asArray() ?? [];
    return annotations.map((annotation) => {
      const contents = saved.context.lookup(annotation, PDFDict).lookup(PDFName.of('Contents'), PDFString);
      // The bytes have their escapes resolved, so each `\r` counts as one character again and
      // lengths can be compared.
      return Buffer.from(contents.asBytes()).toString('latin1');
    });
  };
  // Compares to booleans so that a failure doesn't print 600,000 characters.
  expect((await saveWith()).map((saved) => saved === words)).toEqual([true, true]);
  const [{ annotation }, other] = await call<FileAnnotation[]>('readAnnotations');
  expect([annotation.contents === words, other.annotation.contents === words]).toEqual([true, true]);
  const moved = { pageIndex: 0, annotation: { ...annotation, contents: 'Short' }, isMoved: true };
  expect((await saveWith(moved)).map((saved) => saved.length)).toEqual([5, words.length]);
  // Written text stays in the open file, so a save without changes still has the five characters
  // of "Short".
  expect((await saveWith()).map((saved) => saved.length)).toEqual([5, words.length]);
  const longer = { ...moved, annotation: { ...annotation, contents: 'b'.repeat(150_000) } };
  // The empty second annotation makes the save fail. The next save nevertheless expects the
  // 150,000 characters of the first one, not a shortened text.
  await expect(saveWith(longer, { pageIndex: 0, annotation: {} })).rejects.toThrow();
  expect((await saveWith()).map((saved) => saved.length)).toEqual([150_000, words.length]);
});
