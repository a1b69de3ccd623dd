/*
 * Sends calls to a started engine and checks what happens to pages, comments, links, layers and
 * form fields when pages are inserted or deleted. The tests build small PDFs with `makeFile`, and
 * most of them insert one into another through `extendFile`. That call leaves the open file as it
 * was and returns new bytes, so these must go through `openFile` before calls such as
 * `readWidgets` can see the inserted pages. Where the structure of the PDF matters, the tests load
 * the written bytes with pdf-lib instead.
 */
import {
  decodePDFRawStream,
  PDFArray,
  PDFDict,
  PDFDocument,
  PDFName,
  type PDFRawStream,
  PDFString,
} from '@cantoo/pdf-lib';
import { makeFile, startEngine } from '../../../../jest/viewerEngine';
import type { ExtendedFile, FileAnnotation, FormWidget, OpenedFile, PageLink } from '../protocol';

it('inserts pages with linked comments and form fields', async () => {
  const call = await startEngine();
  await call('openFile', await makeFile(() => undefined), '');
  const added = await makeFile((file, page) => {
    // The comment and its popup refer to each other, so the popup's reference is reserved before
    // either object exists.
    const popup = file.context.nextRef();
    const words = PDFString.of('Agreed');
    const fields = { Type: 'Annot', Subtype: 'Text', Rect: [10, 10, 30, 30], Contents: words, Popup: popup };
    const note = file.context.register(file.context.obj(fields));
    file.context.assign(popup, file.context.obj({ Type: 'Annot', Subtype: 'Popup', Rect: [0, 0, 9, 9], Parent: note }));
    page.node.addAnnot(note);
    page.node.addAnnot(popup);
    const choice = file.getForm().createRadioGroup('Paint');
    for (const [index, colour] of ['Red', 'Blue'].entries()) choice.addOptionToPage(colour, page, { y: 50 * index });
    // pdf-lib splits names at the dot: `Buyer` becomes a parent field and the widget itself only
    // holds `Name`. The full name is lost if the widget is imported without its parent.
    for (const who of ['Buyer', 'Seller']) file.getForm().createTextField(`${who}.Name`).addToPage(page);
  });

  const { bytes, pageCount } = await call<ExtendedFile>('extendFile', 1, added, [], []);
  expect(pageCount).toBe(2);
  await call('openFile', bytes, '');
  const [{ annotation }] = await call<FileAnnotation[]>('readAnnotations');
  expect(annotation).toMatchObject({ pageIndex: 1, contents: 'Agreed' });
  // The radio buttons must still be one group, and the text fields must have their full names.
  await call('setFieldValues', [
    { fieldName: 'Paint', value: '1' },
    { fieldName: 'Seller.Name', value: 'Ingrid' },
  ]);
  const widgets = await call<FormWidget[]>('readWidgets', 1);
  // Both buttons report the value of their group, so a button that had become a field of its own
  // would show up here.
  expect(widgets.map(({ fieldName, value }) => [fieldName, value])).toEqual([
    ['Paint', '1'],
    ['Paint', '1'],
    ['Buyer.Name', ''],
    ['Seller.Name', 'Ingrid'],
  ]);
  const saved = await PDFDocument.load(await call<ArrayBuffer>('saveFile', [], []));
  // Six annotations are expected: the comment, its popup, two radio buttons and two text fields.
  const written = saved.getPage(1).node.Annots()?.asArray() ?? [];
  // A reference into the original file would point to a random object here.
  expect(written.map((each) => saved.context.lookup(each, PDFDict).has(PDFName.of('Parent')))).toEqual(
    Array(6).fill(false),
  );
  // Looks the field up through the form rather than the page, so the form must list the inserted
  // field too.
  expect(saved.getForm().getTextField('Seller.Name').getText()).toBe('Ingrid');
});

it('inserts a page with links to later pages, a damaged field, and gaps in the annotation list', async () => {
  const call = await startEngine();
  await call('openFile', await makeFile(() => undefined), '');
  const added = await makeFile((file, page) => {
    const { context } = file;
    const add = (facts: object) => context.register(context.obj({ Type: 'Annot', Rect: [10, 10, 30, 30], ...facts }));
    // The destination is an object of its own, and its page is the second one of the added file,
    // which has index 1 there.
    const target = context.register(context.obj([file.addPage().ref, 'Fit']));
    const [link, note] = [
      add({ Subtype: 'Link', Dest: target }),
      add({ Subtype: 'Text', Contents: PDFString.of('Hi') }),
    ];
    // The field's parent is a stream, where a dictionary belongs.
    const field = add({ Subtype: 'Widget', FT: 'Tx', Parent: context.register(context.stream('')) });
    // The reserved reference never gets an object, which leaves a gap at position 1. The comment
    // comes last, so it is only found if reading continues past the gap and the damaged field.
    page.node.set(PDFName.of('Annots'), context.register(context.obj([link, context.nextRef(), field, note])));
  });
  const { bytes } = await call<ExtendedFile>('extendFile', 1, added, [], []);
  await call('openFile', bytes, '');
  const comments = await call<FileAnnotation[]>('readAnnotations');
  expect(comments.map(({ annotation }) => annotation.contents)).toEqual(['Hi']);
  // The target had index 1 in the added file, and its pages start at index 1 here, so the link
  // must lead to 1 + 1 = 2.
  expect(await call<PageLink[]>('readLinks', 1)).toEqual([{ box: [10, 10, 30, 30], destination: { pageIndex: 2 } }]);
});

it('keeps hidden layers of inserted pages hidden', async () => {
  const call = await startEngine();
  const added = await makeFile(({ context, catalog }, page) => {
    const layers = ['English', 'Deutsch'].map((Name) =>
      context.register(context.obj({ Type: 'OCG', Name: PDFString.of(Name) } as never)),
    );
    // Only the second layer, Deutsch, is off.
    catalog.set(PDFName.of('OCProperties'), context.obj({ OCGs: layers, D: { OFF: [layers[1]] } }));
    // The page refers to both layers through its resources, while the list of hidden ones belongs
    // to the catalog, which isn't part of a page.
    page.node.set(PDFName.of('Resources'), context.obj({ Properties: { A: layers[0], B: layers[1] } }));
  });
  // The second time, the document already has layers of its own.
  let written = await makeFile(() => undefined);
  for (let times = 0; times < 2; times++) {
    await call('openFile', written, '');
    written = (await call<ExtendedFile>('extendFile', 1, added.slice(), [], [])).bytes;
  }
  const { catalog } = await PDFDocument.load(written);
  const settings = catalog.lookup(PDFName.of('OCProperties'), PDFDict);
  const hidden = settings.lookup(PDFName.of('D'), PDFDict).lookup(PDFName.of('OFF'), PDFArray);
  const nameOf = (index: number) => hidden.lookup(index, PDFDict).lookup(PDFName.of('Name'), PDFString).asString();
  // Each round adds one hidden layer and one visible layer, so the second must extend the lists of
  // the first: two hidden out of four.
  expect([...hidden.asArray().keys()].map(nameOf)).toEqual(['Deutsch', 'Deutsch']);
  expect(settings.lookup(PDFName.of('OCGs'), PDFArray).size()).toBe(4);
});

it('creates missing appearances for the field values of an inserted form', async () => {
  const call = await startEngine();
  await call('openFile', await makeFile(() => undefined), '');
  const added = await makeFile(({ context, catalog }, page) => {
    // This appearance exists but draws no text, so checking merely for a missing one would not be
    // enough.
    const N = context.register(context.stream('/Tx BMC EMC', { Subtype: 'Form', BBox: [0, 0, 200, 30] }));
    // `Parent` leads to the page tree here, not to another form field.
    const facts = { Subtype: 'Widget', FT: 'Tx', F: 4, Rect: [20, 20, 220, 50], AP: { N }, Parent: page.node.Parent() };
    const texts = { T: PDFString.of('name'), V: PDFString.of('Ann Hall'), DA: PDFString.of('/Helv 20 Tf 0 g') };
    const field = context.register(context.obj({ ...facts, ...texts } as never));
    page.node.addAnnot(field);
    const Helv = { Type: 'Font', Subtype: 'Type1', BaseFont: 'Helvetica' };
    const form = { Fields: [field], NeedAppearances: true, DR: { Font: { Helv } } };
    catalog.set(PDFName.of('AcroForm'), context.obj(form as never));
  });
  const { bytes } = await call<ExtendedFile>('extendFile', 1, added, [], []);
  const saved = await PDFDocument.load(bytes);
  const widget = saved.getPage(1).node.Annots()?.lookup(0, PDFDict);
  const appearance = widget?.lookup(PDFName.of('AP'), PDFDict).lookup(PDFName.of('N')) as PDFRawStream;
  // `Tj` is the PDF operator that shows text. The dot doesn't match line breaks, so the name and
  // the operator must share a line.
  expect(Buffer.from(decodePDFRawStream(appearance).decode()).toString()).toMatch(/Ann Hall.*Tj/);
});

it('gives the form fields of a second copy their own names and values', async () => {
  const call = await startEngine();
  const form = await makeFile((file, page) => {
    file.getForm().createTextField('Name').addToPage(page);
    const sizes = file.getForm().createRadioGroup('Size');
    for (const size of ['S', 'L']) sizes.addOptionToPage(size, page);
  });
  // Opens a copy, because `form` is needed again for the insertion.
  await call('openFile', form.slice(0), '');
  const { bytes } = await call<ExtendedFile>('extendFile', 1, form, [], []);
  await call('openFile', bytes, '');
  // Both names are taken by the open file, and `renameDuplicateFields` counts from 2, which gives
  // `Name (2)` and `Size (2)`.
  await call('setFieldValues', [
    { fieldName: 'Name (2)', value: 'Ingrid' },
    { fieldName: 'Size (2)', value: '1' },
  ]);
  const valuesOn = async (page: number) => (await call<FormWidget[]>('readWidgets', page)).map(({ value }) => value);
  // Each page has one text field followed by two radio buttons. The first page must stay empty
  // although only the copy was filled in.
  expect([await valuesOn(0), await valuesOn(1)]).toEqual([
    ['', '', ''],
    ['Ingrid', '1', '1'],
  ]);
});

it('deletes the form fields of a deleted page unless another page has them too', async () => {
  const call = await startEngine();
  const makeForm = (value: string) =>
    makeFile((file, page) => {
      const [name, town] = ['buyer.name', 'town'].map((field) => file.getForm().createTextField(field));
      name.setText(value);
      // `buyer.name` is on the first page only, whereas `town` is on both and so must outlive the
      // first page.
      for (const field of [name, town]) field.addToPage(page);
      town.addToPage(file.addPage());
    });
  await call('openFile', await makeForm('Ann'), '');
  await call('changePages', { kind: 'delete', indexes: [0] });
  const fieldsIn = async (bytes: ArrayBuffer) =>
    (await PDFDocument.load(bytes))
      .getForm()
      .getFields()
      .map((field) => field.getName());
  expect(await fieldsIn(await call('saveFile', [], []))).toEqual(['town']);
  // The form's second copy must not get the old value.
  const { bytes } = await call<ExtendedFile>('extendFile', 0, await makeForm(''), [], []);
  await call('openFile', bytes, '');
  // The name has no number added, so the deleted field no longer counts as taken.
  expect((await call<FormWidget[]>('readWidgets', 0))[0]).toMatchObject({ fieldName: 'buyer.name', value: '' });
});

it('does not change the open file when it creates an extended one, even if that fails', async () => {
  const call = await startEngine();
  const { pages } = await call<OpenedFile>('openFile', await makeFile((_file, page) => page.drawText('Lease')), '');
  // A page or image left behind in the open file would be saved as additional objects and raise
  // this count.
  const countObjects = async () =>
    (await PDFDocument.load(await call<ArrayBuffer>('saveFile', [], []))).context.enumerateIndirectObjects().length;
  const before = await countObjects();
  await call('extendFile', 0, await makeFile((file) => file.addPage()), [], []);
  // Fails after the page was created, because there is no memory for the image.
  const picture = { bytes: { byteLength: 2 ** 32 - 1 }, type: 'image/jpeg', width: 10, height: 10 };
  // `withMemory` throws as soon as the allocation of 4,294,967,295 bytes fails. The bytes are
  // never read, so an object with nothing but a `byteLength` is enough.
  await expect(call('extendFile', 1, picture, [], [])).rejects.toThrow('Out of memory');
  expect(await call('reapplyChanges', [])).toEqual(pages);
  expect(await countObjects()).toBe(before);
});

it('shows the whole page if its crop box lies outside', async () => {
  const call = await startEngine();
  // The crop box starts at 1000 in both directions, but the page ends at 400, so they have no area
  // in common.
  const bytes = await makeFile((_file, page) => page.setCropBox(1000, 1000, 50, 50));
  const { pages } = await call<OpenedFile>('openFile', bytes, '');
  expect(pages[0]).toMatchObject({ left: 0, bottom: 0, width: 400, height: 400 });
});
