/*
 * Builds small PDFs in memory, has the engine redact boxes on their pages, and searches what is
 * left for copies of the redacted words. Each test starts its own engine and must call openFile
 * first, because redact needs the page keys from its result. After a successful redaction, the
 * engine's read calls answer from the redacted file, while the returned bytes are loaded with
 * pdf-lib or searched as text. Boxes give left, bottom, right and top in page units, measured from
 * the lower left corner.
 */
import { PDFArray, PDFDict, PDFDocument, PDFHexString, PDFName, PDFString } from '@cantoo/pdf-lib';
import { makeFile, protectFile, startEngine, unpacked, withXfa } from '../../../../../jest/viewerEngine';
import type {
  FileAnnotation,
  FormWidget,
  OpenedFile,
  OutlineItem,
  PageLink,
  PageText,
  RedactedFile,
} from '../../protocol';

it('redacts whole words in the outline and the title, but not parts of other words', async () => {
  const call = await startEngine();
  const bytes = await makeFile((file, page) => {
    page.drawText('Talks with Hall', { x: 20, y: 300, size: 20 });
    // This line lies below the box, which spans heights 290 to 320, so its Hall stays readable.
    // The titles must lose the name all the same.
    page.drawText('Hall and the Halle office agree', { x: 20, y: 200, size: 20 });
    file.setTitle('Hall, Halle');
    const { context } = file;
    // The outline and its entries point to each other, so their references have to exist before
    // any of the objects is assigned.
    const outline = context.nextRef();
    const titles = ['Talks with Hall', 'The Halle office'];
    const entries = titles.map(() => context.nextRef());
    for (const [index, title] of titles.entries()) {
      const fields = { Title: PDFHexString.fromText(title), Parent: outline, Dest: [page.ref, 'Fit'] };
      // Only the first entry has a Next. For the second one the condition is false, and spreading
      // false adds no key.
      context.assign(entries[index], context.obj({ ...fields, ...(index === 0 && { Next: entries[1] }) }));
    }
    context.assign(outline, context.obj({ Type: 'Outlines', First: entries[0], Last: entries[1], Count: 2 }));
    file.catalog.set(PDFName.of('Outlines'), outline);
  });
  const { pages } = await call<OpenedFile>('openFile', bytes, '');
  // Only the name in the first line.
  const areas = [{ pageKey: pages[0].key, boxes: [[118, 290, 170, 320]] }];
  const { bytes: redacted } = await call<RedactedFile>('redact', areas, [], []);
  // By default pdf-lib rewrites some document information while loading, so the test would no
  // longer see exactly what the engine wrote.
  const saved = await PDFDocument.load(redacted, { updateMetadata: false });
  expect(saved.getTitle()).toBe('████, Halle');
  const outline = await call<OutlineItem[]>('readOutline');
  expect(outline.map(({ title }) => title)).toEqual(['Talks with ████', 'The Halle office']);
});

it('redacts a title that is stored in the trailer itself', async () => {
  const call = await startEngine();
  const bytes = await makeFile(({ context }, page) => {
    page.drawText('Ann Hall', { x: 20, y: 300, size: 20 });
    // The information dictionary usually is an object of its own that the trailer refers to. Here
    // it sits directly in the trailer, so a search through numbered objects alone would miss it.
    context.trailerInfo.Info = context.obj({ Title: PDFString.of('Ann Hall') });
  });
  const { pages } = await call<OpenedFile>('openFile', bytes, '');
  const areas = [{ pageKey: pages[0].key, boxes: [[10, 290, 200, 320]] }];
  const { bytes: redacted } = await call<RedactedFile>('redact', areas, [], []);
  // The title went in as a literal string and comes back as a hex string, since the block
  // character needs UTF-16. Each letter becomes one block and the space stays: three blocks, a
  // space, four blocks.
  expect((await PDFDocument.load(redacted, { updateMetadata: false })).context.trailerInfo.Info?.toString()).toContain(
    PDFHexString.fromText('███ ████').toString(),
  );
});

it('removes redacted words from metadata and descriptions, even when saving again', async () => {
  const call = await startEngine();
  const bytes = await makeFile((file, page) => {
    page.drawText('Talks with Hall', { x: 20, y: 300, size: 20 });
    const { context, catalog } = file;
    const describe = (text: string) =>
      context.register(context.stream(`<x>${text}</x>`, { Type: 'Metadata', Subtype: 'XML' }));
    // Metadata that contains a redacted word is dropped as a whole, while the harmless metadata of
    // the page has to survive.
    catalog.set(PDFName.of('Metadata'), describe('Hall'));
    page.node.set(PDFName.of('Metadata'), describe('a plan'));
    const figures = ['Hall (left)', 'Halle'].map((text) => ({ S: 'Figure', Alt: PDFHexString.fromText(text) }));
    // The label ends with a space, which must still be there after the redaction. Trimming the
    // text would change how page numbers look.
    catalog.set(PDFName.of('PageLabels'), context.obj({ Nums: [0, { P: PDFHexString.fromText('Hall ') }] }));
    const field = file.getForm().createTextField('rent');
    field.addToPage(page, { x: 20, y: 20, width: 99, height: 20 });
    field.acroField.dict.set(PDFName.of('TU'), PDFHexString.fromText('What Hall pays'));
    catalog.set(PDFName.of('StructTreeRoot'), context.register(context.obj({ Type: 'StructTreeRoot', K: figures })));
  });
  const { pages } = await call<OpenedFile>('openFile', bytes, '');
  await call('redact', [{ pageKey: pages[0].key, boxes: [[118, 290, 170, 320]] }], [], []);
  // The bytes that redact returned are ignored on purpose. Saving again shows that the open file
  // itself has lost the words, and not just the first copy handed out.
  const saved = await PDFDocument.load(await call<ArrayBuffer>('saveFile', [], []), { updateMetadata: false });
  expect(saved.catalog.has(PDFName.of('Metadata'))).toBe(false);
  expect(saved.getPage(0).node.has(PDFName.of('Metadata'))).toBe(true);
  const tree = saved.catalog.lookup(PDFName.of('StructTreeRoot'), PDFDict);
  // asArray doesn't resolve references, so the cast holds only as long as the figures are written
  // directly into the array.
  const figures = tree.lookup(PDFName.of('K'), PDFArray).asArray() as PDFDict[];
  const spoken = figures.map((figure) => figure.lookup(PDFName.of('Alt'), PDFHexString).decodeText());
  expect(spoken).toEqual(['████ (left)', 'Halle']);
  // Nums alternates between a page index and its label, so the label is the second item.
  const [, label] = saved.catalog
    .lookup(PDFName.of('PageLabels'), PDFDict)
    .lookup(PDFName.of('Nums'), PDFArray)
    .asArray();
  expect((label as PDFDict).lookup(PDFName.of('P'), PDFHexString).decodeText()).toBe('████ ');
  const { dict } = saved.getForm().getTextField('rent').acroField;
  expect(dict.lookup(PDFName.of('TU'), PDFHexString).decodeText()).toBe('What ████ pays');
});

/** A form as some programs write it: with copies of its values, and private data of a drawing program. */
const formWithCopies = async (attached = '') => {
  const bytes = await makeFile(async (file, page) => {
    if (attached) await file.attach(Buffer.from(attached), 'notes.txt');
    const { context } = file;
    // These streams are left uncompressed, so that a plain text search of the finished file can
    // find their content.
    const copy = (text: string) => context.register(context.stream(text));
    const field = file.getForm().createTextField('name');
    field.setText('Ann Hall');
    field.addToPage(page, { x: 20, y: 300, width: 200, height: 20 });
    // The default value is a hex string like the value itself, so a search for the readable name
    // alone would not notice it.
    field.acroField.dict.set(PDFName.of('DV'), PDFHexString.fromText('Ann Hall'));
    field.acroField.dict.set(PDFName.of('RV'), copy('<p>Ann Hall</p>'));
    const way = file.getForm().createRadioGroup('way');
    way.addOptionToPage('Mail', page, { x: 20, y: 200 });
    way.select('Mail');
    const form = file.catalog.lookup(PDFName.of('AcroForm'), PDFDict);
    // The key is XF_ here, but the tests look for /XFA in the finished file, after withXfa has
    // handled the bytes. The array pairs the name of a part with its stream.
    form.set(PDFName.of('XF_'), context.obj([PDFString.of('datasets'), copy('<name>Ann Hall</name>')]));
    page.node.set(PDFName.of('Thumb'), copy('Ann Hall, small'));
    const data = { LastModified: PDFString.of('D:2026'), Private: copy('Ann Hall, drawn') };
    page.node.set(PDFName.of('PieceInfo'), context.obj({ Drawer: data }));
  });
  return withXfa(bytes);
};

// The first box covers only a part of the text field, which spans 20 to 220 across and 300 to 320
// up, yet the whole value goes. The second box touches neither field, so the value stays, but the
// copies must disappear even then.
it.each([
  { what: 'a form field', box: [30, 305, 60, 315], value: '' },
  { what: 'an empty area', box: [20, 20, 60, 60], value: 'Ann Hall' },
])('removes the copies of pages and form values after a redaction of $what', async ({ box, value }) => {
  const call = await startEngine();
  const { pages } = await call<OpenedFile>('openFile', await formWithCopies(), '');
  const { bytes, clearedFields: emptied } = await call<RedactedFile>(
    'redact',
    [{ pageKey: pages[0].key, boxes: [box] }],
    [],
    [],
  );
  // The engine reports an emptied field with the value it had before, so the list is empty if the
  // redaction touched no field.
  expect(emptied.map(({ field }) => field.value)).toEqual(value ? [] : ['Ann Hall']);
  expect((await call<FormWidget[]>('readWidgets', 0))[0].value).toBe(value);
  const text = Buffer.from(bytes).toString('latin1');
  expect(text).not.toMatch(/\/(XFA|DV|RV|Thumb|PieceInfo)|Ann Hall/);
  // The remaining value is stored as a hex string, which the pattern above doesn't match. It may
  // be in the file only if the field kept its value.
  expect(text.includes(PDFHexString.fromText('Ann Hall').toString())).toBe(value !== '');
});

it.each(['', 'key'])(
  'removes redacted words from links, names and other invisible data (password "%s")',
  async (password) => {
    const call = await startEngine();
    const text = PDFHexString.fromText;
    const bytes = await makeFile(async (file, page) => {
      page.drawText('Ann Hall', { x: 20, y: 300, size: 20 });
      const { context, catalog } = file;
      // The links are on a second page that the redaction doesn't touch, so only the search for
      // leaked text can change them.
      const next = file.addPage([400, 400]);
      const link = (facts: object) =>
        next.node.addAnnot(
          context.register(context.obj({ Type: 'Annot', Subtype: 'Link', Rect: [0, 0, 9, 9], ...facts })),
        );
      // The name of this destination contains the words and must go, but the link still has to
      // lead to the second page. Renaming only one side would break it.
      link({ Dest: PDFString.of('ann-hall') });
      link({ A: { S: 'GoTo', D: PDFString.of('town') } });
      // pdf-lib turns a plain string in an object literal into a PDF name. Such destinations are
      // looked up in the catalog's Dests dictionary instead of the name tree.
      link({ Dest: 'Ann Hall' });
      link({ A: { S: 'URI', URI: PDFString.of('https://tavix.test/ann%20hall') }, Contents: text('Ann Hall’s page') });
      link({ A: { S: 'URI', URI: PDFString.of('https://tavix.test/towns') } });
      link({ A: { S: 'JavaScript', JS: PDFString.of('greet("Ann Hall")') } });
      // A script can be a string or a stream. This one is compressed, so it has to be decoded
      // before the words can be found.
      link({ A: { S: 'JavaScript', JS: context.register(context.flateStream('greet("Ann Hall")')) } });
      link({ A: { S: 'JavaScript', JS: context.register(context.flateStream('greet("Ulm")')) } });
      // Limits repeats the first and last name of the tree, so the redacted name occurs in two
      // places here and in a third one in the link.
      const Dests = {
        Limits: [PDFString.of('ann-hall'), PDFString.of('town')],
        Names: [
          PDFString.of('ann-hall'),
          [next.ref, 'XYZ', null, 300, null],
          PDFString.of('town'),
          { D: [page.ref, 'FitH', 200] },
        ],
      };
      catalog.set(PDFName.of('Names'), context.obj({ Dests } as never));
      catalog.set(PDFName.of('Dests'), context.obj({ 'Ann Hall': [page.ref, 'Fit'] }));
      // No page shows this field, so its value can't be found through the widgets of a page.
      const field = { FT: 'Tx', T: text('on no page'), V: text('Ann Hall') };
      const unseen = {
        ...field,
        T: text('for scripts'),
        Type: 'Annot',
        Subtype: 'Widget',
        Rect: [0, 0, 99, 9],
        F: 2,
        DA: PDFString.of('/Helv 9 Tf'),
      };
      const widget = context.register(context.obj(unseen));
      next.node.addAnnot(widget);
      catalog.set(PDFName.of('AcroForm'), context.obj({ Fields: [field, widget] }));
      catalog.set(PDFName.of('Threads'), context.obj([{ Type: 'Thread', I: { Title: text('On Ann Hall') } }]));
      // The summary starts with the bytes EF BB BF, which mark a PDF string as UTF-8. They must
      // not keep the words after them from being recognized.
      const table = {
        S: 'Table',
        ID: PDFString.of('Ann_Hall'),
        A: { O: 'Table', Summary: PDFString.of('\xef\xbb\xbfAnn Hall, born') },
      };
      catalog.set(PDFName.of('StructTreeRoot'), context.register(context.obj({ Type: 'StructTreeRoot', K: table })));
      // Only the name of the attachment contains the words. If its content did, the redaction
      // would be rejected instead.
      await file.attach(new TextEncoder().encode('prices'), 'Ann Hall.txt');
    });
    const { pages } = await call<OpenedFile>(
      'openFile',
      password ? await protectFile(bytes, password) : bytes,
      password,
    );
    const areas = [{ pageKey: pages[0].key, boxes: [[10, 290, 200, 320]] }];
    const { bytes: redacted } = await call<RedactedFile>('redact', areas, [], []);
    const saved = await PDFDocument.load(redacted, { password, updateMetadata: false });
    // Strings can also be written in hex: 416E6E is Ann with one byte per letter, and 0041006E006E
    // is the same in UTF-16.
    expect(unpacked(saved)).not.toMatch(/Ann\W*Hall|416E6E|0041006E006E/i);
    // An unencrypted string in an encrypted file would be unreadable.
    expect(Buffer.from(redacted).includes('25882588')).toBe(!password);
    await call<OpenedFile>('openFile', redacted, password);
    const links = await call<PageLink[]>('readLinks', 1);
    const goals = links.map(({ url, destination }) => url ?? destination?.pageIndex);
    // The first three links still reach their pages: ann-hall leads to index 1, town and the
    // old-style name to index 0. The link whose address contained the words is gone, and links
    // that run scripts aren't listed.
    expect(goals).toEqual([1, 0, 0, 'https://tavix.test/towns']);
  },
);

it('redacts words stored with a scanned page, and outline entries that use the structure', async () => {
  const call = await startEngine();
  const bytes = await makeFile(({ context, catalog }, page) => {
    const Font = { F: { Type: 'Font', Subtype: 'Type1', BaseFont: 'Helvetica' } };
    // Tags separate the two words, so they match only if the markup between them is ignored. The
    // stream also hangs under an unusual key of the resources.
    const Subtype = context.register(context.flateStream('<w x="1">Ann</w><w x="2">Hall</w>'));
    page.node.set(PDFName.of('Resources'), context.obj({ Font, Subtype }));
    // The operator 3 Tr makes text invisible, which is common for recognized text behind a scan.
    // The box has to catch it although nothing is seen there.
    page.node.set(
      PDFName.of('Contents'),
      context.register(context.stream('BT 3 Tr /F 20 Tf 20 300 Td (Ann Hall) Tj ET')),
    );
    // The entry has no destination of its own. It points to a structure element, which in turn
    // names the page.
    const [outline, entry, SE] = [context.nextRef(), context.nextRef(), context.nextRef()];
    context.assign(SE, context.obj({ S: 'H1', Pg: page.ref, K: 0 }));
    context.assign(entry, context.obj({ Title: PDFString.of('On Ann Hall'), Parent: outline, SE }));
    context.assign(outline, context.obj({ Type: 'Outlines', First: entry, Last: entry, Count: 1 }));
    catalog.set(PDFName.of('Outlines'), outline);
    // Names can contain any character.
    catalog.set(PDFName.of('Made\x01by'), context.obj({ '#': PDFString.of('Ann Hall') }));
  });
  const { pages } = await call<OpenedFile>('openFile', bytes, '');
  const areas = [{ pageKey: pages[0].key, boxes: [[10, 290, 200, 320]] }];
  const { bytes: redacted } = await call<RedactedFile>('redact', areas, [], []);
  expect(unpacked(await PDFDocument.load(redacted))).not.toContain('Hall');
  expect((await call<OutlineItem[]>('readOutline')).map(({ title }) => title)).toEqual(['On ███ ████']);
});

it('keeps the form values and the second form in the file after a failed redaction', async () => {
  const call = await startEngine();
  const { pages } = await call<OpenedFile>('openFile', await formWithCopies('Ann Hall'), '');
  // The box runs from 205 to 315 and so covers both the text field and the radio button. The
  // attached notes contain the name, which makes the redaction fail after both fields were in its
  // reach.
  await expect(call('redact', [{ pageKey: pages[0].key, boxes: [[30, 205, 60, 315]] }], [], [])).rejects.toThrow();
  const widgets = await call<FormWidget[]>('readWidgets', 0);
  // Both values are back or were never lost. The radio group reports 0, the name that pdf-lib
  // gives the state of its first option.
  expect(widgets.map(({ value }) => value)).toEqual(['Ann Hall', '0']);
  expect(Buffer.from(await call<ArrayBuffer>('saveFile', [], [])).includes('/XFA')).toBe(true);
});

it.each(['', 'key'])('rejects a redaction if an attached file contains the words (password "%s")', async (password) => {
  const call = await startEngine();
  const bytes = await makeFile(async (file, page) => {
    page.drawText('Ann Hall', { x: 20, y: 300, size: 20 });
    await file.attach(new TextEncoder().encode('<buyer>Ann Hall</buyer>'), 'invoice.xml');
    // The note overlaps the redacted box, so a failed redaction must not have removed or shortened
    // it.
    const note = {
      Type: 'Annot',
      Subtype: 'Text',
      Rect: [20, 300, 40, 320],
      Contents: PDFString.of('a'.repeat(20_000)),
      F: 4,
    };
    page.node.addAnnot(file.context.register(file.context.obj(note)));
    if (password) file.encrypt({ userPassword: password, ownerPassword: password });
  });
  const { pages } = await call<OpenedFile>('openFile', bytes, password);
  const [{ key: pageKey }] = pages;
  // Taken before the redaction, so that the list can be compared with the one after the failure.
  const annotations = await call<FileAnnotation[]>('readAnnotations');
  const [{ name }] = annotations;
  // The viewer renders notes, not PDFium.
  await call('hideAnnotations', pageKey, [name], []);
  const redact = (box: number[]) => call('redact', [{ pageKey, boxes: [box] }], [], [{ pageKey, name }]);
  await expect(redact([10, 290, 200, 320])).rejects.toThrow('still in the file');
  // Ann Hall has eight characters with the space, so the text on the page is complete again.
  expect((await call<PageText>('readPageText', 0)).characters).toHaveLength(8);
  expect(await call('readAnnotations')).toEqual(annotations);
  // This box covers no text, so there are no words to find in the attachment, and the same file
  // can still be redacted after the failure.
  await redact([10, 10, 20, 20]);
});

/**
 * A ZIP archive with a broken file and an XML file that says `<w:r><w:t>An</w:t></w:r><w:r><w:t>n Hall</w:t></w:r>`.
 */
const officeDocument =
  'UEsDBBQAAAAIAAAAIl5DvrfoAwAAAAEAAAABAAAAYf8EAFBLAwQUAAAACAAAACJelTAdHR8AAAA0AAAAAQAAAGKzKbcqsrMptyqxc8yz0QfRIBIsBBXPU/BIzMlBlgMAUEsBAhQDFAAAAAgAAAAiXkO+t+gDAAAAAQAAAAEAAAAAAAAAAAAAAIABAAAAAGFQSwECFAMUAAAACAAAACJelTAdHR8AAAA0AAAAAQAAAAAAAAAAAAAAgAEiAAAAYlBLBQYAAAAAAgACAF4AAABgAAAAAAA=';

// A plain search for the words would miss them in these files. Tags split them in the office
// document, the older one uses two bytes per letter, and in the web page 97 is the code of the
// letter a. In the form they occur only as a field value.
it.each([
  ['an office document', async () => Buffer.from(officeDocument, 'base64')],
  ['an older office document', async () => Buffer.from('\0Ann Hall', 'utf16le')],
  ['a web page', async () => Buffer.from('<a href="?a&#b;">Ann</a>&nbsp;H&#97;ll')],
  ['another PDF file', () => makeFile((_, page) => page.drawText('Seen: Ann Hall'))],
  ['a filled-in form', () => makeFile((file) => file.getForm().createTextField('name').setText('Ann Hall'))],
])('rejects a redaction if %s with the words is attached', async (_, makeAttached) => {
  const call = await startEngine();
  const attached = await makeAttached();
  const bytes = await makeFile((file, page) => {
    page.drawText('Ann Hall', { x: 20, y: 300, size: 20 });
    // The name has no extension, so the kind of file has to be recognized from its content.
    return file.attach(attached, 'notes');
  });
  const { pages } = await call<OpenedFile>('openFile', bytes, '');
  const redaction = call('redact', [{ pageKey: pages[0].key, boxes: [[10, 290, 200, 320]] }], [], []);
  await expect(redaction).rejects.toThrow('still in the file');
});

it('keeps the redacted words on other pages, and the links and scripts there', async () => {
  const call = await startEngine();
  const bytes = await makeFile((file, page) => {
    page.drawText('Ann Hall', { x: 20, y: 300, size: 20 });
    const { context } = file;
    const { node } = file.addPage();
    const content = context.register(context.stream('BT /F 12 Tf (Ann Hall) Tj ET'));
    // The page refers to an array that refers to the stream, so the text is found only if both
    // steps are resolved.
    node.set(PDFName.of('Contents'), context.register(context.obj([content])));
    const link = { Type: 'Annot', Subtype: 'Link', Rect: [0, 0, 9, 9] };
    // The second page still shows the words, so a link there that repeats them gives nothing away
    // and may stay.
    const URI = PDFString.of('https://tavix.test/ann-hall');
    node.addAnnot(context.register(context.obj({ ...link, A: { S: 'URI', URI } })));
    const JS = context.register(context.flateStream('greet("Ann Hall")'));
    node.addAnnot(context.register(context.obj({ ...link, A: { S: 'JavaScript', JS } })));
  });
  const { pages } = await call<OpenedFile>('openFile', bytes, '');
  const areas = [{ pageKey: pages[0].key, boxes: [[10, 290, 200, 320]] }];
  const { bytes: redacted } = await call<RedactedFile>('redact', areas, [], []);
  expect((await call<PageText>('readPageText', 1)).characters).toHaveLength(8);
  // The script must still be a reference to a stream, hence the digit after JS. The s flag lets
  // the dot match across line breaks.
  expect(Buffer.from(redacted).toString('latin1')).toMatch(/ann-hall.*JS \d/s);
});

it('keeps form calculations after redacting a label, but removes scripts that repeat its text', async () => {
  const call = await startEngine();
  const script = 'const Rent = this.getField("Flat.Rent").value; event.value = Rent * 12;';
  const bytes = await makeFile((file, page) => {
    page.drawText('Rent', { x: 20, y: 300, size: 20 });
    // Both scripts use Rent as a variable and in a field name, which must not count as a copy of
    // the label. The added remark is the only difference, so it alone decides which script goes.
    for (const [name, said] of Object.entries({ 'Flat.Rent': '// the Rent', 'Flat.Year': '' })) {
      const field = file.getForm().createTextField(name);
      field.addToPage(page, { x: 20, y: 20, width: 99, height: 20 });
      // Parentheses delimit a literal PDF string, so those of the script are escaped with a
      // backslash.
      const C = { S: 'JavaScript', JS: PDFString.of((script + said).replace(/[()]/g, '\\$&')) };
      field.acroField.dict.set(PDFName.of('AA'), file.context.obj({ C }));
    }
  });
  const { pages } = await call<OpenedFile>('openFile', bytes, '');
  const areas = [{ pageKey: pages[0].key, boxes: [[10, 290, 200, 320]] }];
  const { bytes: redacted } = await call<RedactedFile>('redact', areas, [], []);
  // This relies on the written order of the keys, with S directly after JS.
  const scripts = Buffer.from(redacted)
    .toString('latin1')
    .match(/(?<=JS\().*?(?=\)\/S)/g);
  // The escapes are undone before comparing. The removed script remains as an empty string, which
  // sorts first.
  expect(scripts?.map((text) => text.replaceAll('\\', '')).sort()).toEqual(['', script]);
});

it.each(['deleted', 'on a deleted page', 'redacted'])(
  'removes the text of a comment that was %s from the whole file',
  async (how) => {
    const call = await startEngine();
    const bytes = await makeFile((file, page) => {
      const { context, catalog } = file;
      // A file can't lose its only page, so the case with a deleted page needs a second one.
      file.addPage();
      const comment = context.nextRef();
      const facts = { Type: 'Annot', F: 4, Contents: PDFString.of('Ann Hall') };
      // Either annotation may refer to the other.
      const popups = [{ Parent: comment }, {}].map((owner) =>
        context.register(context.obj({ ...facts, Subtype: 'Popup', Rect: [300, 20, 390, 60], ...owner })),
      );
      // The comment names only the second popup, and only the first popup names the comment.
      // Following the references in one direction would leave one of the texts behind.
      const square = { ...facts, Subtype: 'Square', NM: PDFString.of('n'), Rect: [20, 20, 60, 60], Popup: popups[1] };
      context.assign(comment, context.obj(square));
      for (const annotation of [comment, ...popups]) page.node.addAnnot(annotation);
      // The structure tree refers to the comment, too. Taking it off the page isn't enough,
      // because this reference would keep it in the file.
      const tag = { S: 'Annot', K: { Type: 'OBJR', Obj: comment } };
      catalog.set(PDFName.of('StructTreeRoot'), context.obj({ Type: 'StructTreeRoot', K: tag }));
    });
    const { pages } = await call<OpenedFile>('openFile', bytes, '');
    const [{ key: pageKey }] = pages;
    // The box lies inside the square but far from the popups, which start at 300 across. They have
    // to go because they belong to the comment.
    if (how === 'redacted') await call('redact', [{ pageKey, boxes: [[30, 30, 40, 40]] }], [], []);
    if (how === 'on a deleted page') await call('changePages', { kind: 'delete', indexes: [0] });
    // A deleted annotation is passed to saveFile by page and name, while the other two cases have
    // changed the open file already.
    const replaced = how === 'deleted' ? [{ pageKey, name: 'n' }] : [];
    const saved = await call<ArrayBuffer>('saveFile', [], replaced);
    expect(Buffer.from(saved).toString('latin1')).not.toContain('Ann Hall');
    // A missing list of annotations counts as an empty one. After the page was deleted, index 0 is
    // the blank page.
    expect((await PDFDocument.load(saved)).getPage(0).node.Annots()?.size() ?? 0).toBe(0);
  },
);
