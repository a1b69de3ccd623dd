/*
 * Checks how the engine reads, fills, draws and saves form fields, through the same calls that the
 * viewer makes to it. A test builds a small PDF with pdf-lib, opens it in a fresh engine, changes
 * or reads fields, and often loads the saved bytes with pdf-lib again, so that the engine's own
 * answer and the file are judged apart. Several tests go below pdf-lib's form methods and edit
 * dictionaries directly, because the forms they need break what those methods would produce. The
 * calls build on the state of the opened file, so their order within a test matters.
 */
import {
  decodePDFRawStream,
  PDFBool,
  PDFDict,
  PDFDocument,
  PDFName,
  type PDFPage,
  type PDFRawStream,
  PDFString,
} from '@cantoo/pdf-lib';
import { makeFile, startEngine, withXfa } from '../../../../jest/viewerEngine';
import type { FormWidget, OpenedFile, RenderedImage } from '../protocol';

/** Adds check boxes with the same name but different "on" values, as in tax forms. */
function addChecks(file: PDFDocument, page: PDFPage, name: string, onValues: string[]) {
  const { context } = file;
  const look = (content: string) =>
    context.register(context.stream(content, { Type: 'XObject', Subtype: 'Form', BBox: [0, 0, 10, 10] }));
  const field = context.obj({ FT: 'Btn', T: PDFString.of(name), V: 'Off' }) as PDFDict;
  const parent = context.register(field);
  const kids = onValues.map((value) => {
    // The key is the box's own "on" value, which is how the engine learns it. The empty stream
    // gives "Off" a picture that draws nothing.
    const states = { [value]: look('0 0 10 10 re f'), Off: look('') };
    const widget = { Type: 'Annot', Subtype: 'Widget', Rect: [10, 10, 20, 20], AS: 'Off', AP: { N: states } };
    const kid = context.register(context.obj({ ...widget, Parent: parent }));
    page.node.addAnnot(kid);
    return kid;
  });
  // Parent and kids refer to each other. The parent is registered first to get a reference for the
  // kids, and their list is added to the same dictionary afterwards.
  field.set(PDFName.of('Kids'), context.obj(kids));
  file.getForm().acroForm.addField(parent);
}

// A value that names one of the boxes selects it. "Yes" is no box's name here: with the two values
// A and B it is ambiguous and leaves all off, but with a single "on" value it means that one. The
// pair of "1" counts as a single value, so both boxes are switched on.
it.each([
  { onValues: ['A', 'B', 'No'], value: 'A', state: 'A' },
  { onValues: ['A', 'B', 'No'], value: 'No', state: 'No' },
  { onValues: ['A', 'B'], value: 'Yes', state: 'Off' },
  { onValues: ['On'], value: 'Yes', state: 'On' },
  { onValues: ['1', '1'], value: 'Yes', state: '1' },
])('sets the check boxes $onValues to "$state" for the value "$value"', async ({ onValues, value, state }) => {
  const call = await startEngine();
  await call('openFile', await makeFile((file, page) => addChecks(file, page, 'choice', onValues)), '');
  await call('setFieldValues', [{ fieldName: 'choice', value }]);
  const widgets = await call<FormWidget[]>('readWidgets', 0);
  expect(widgets.map((widget) => widget.value)).toEqual(onValues.map(() => state));
  // Counts distinct values, not boxes: two boxes that both have "1" mirror each other and are no
  // choice.
  expect(widgets[0].isOneOfSeveral).toBe(new Set(onValues).size > 1);
});

it.each([true, false])('clears a selected radio button (with labels: %s)', async (hasLabels) => {
  const call = await startEngine();
  const bytes = await makeFile((file, page) => {
    const choice = file.getForm().createRadioGroup('way');
    for (const way of ['Mail', 'Phone']) choice.addOptionToPage(way, page);
    // The buttons keep their numbered "on" values without the labels, so "1" still means the
    // second one.
    if (!hasLabels) choice.acroField.dict.delete(PDFName.of('Opt'));
  });
  await call('openFile', bytes, '');
  // The second round shows that a cleared group can be selected again: selecting must delete the
  // note in `clearedFields`, or the field would go on reading as "Off".
  for (const value of ['1', 'Off', '1', 'Off']) {
    await call('setFieldValues', [{ fieldName: 'way', value }]);
    expect((await call<FormWidget[]>('readWidgets', 0))[0].value).toBe(value);
    const saved = await PDFDocument.load(await call<ArrayBuffer>('saveFile', [], []));
    expect(saved.getForm().getRadioGroup('way').acroField.getValue()).toBe(PDFName.of(value));
  }
});

it('returns no hidden form fields', async () => {
  const call = await startEngine();
  const bytes = await makeFile((file, page) => {
    for (const name of ['seen', 'hidden']) {
      file
        .getForm()
        .createTextField(name)
        .addToPage(page, { hidden: name === 'hidden' });
    }
  });
  await call('openFile', bytes, '');
  expect((await call<FormWidget[]>('readWidgets', 0)).map(({ fieldName }) => fieldName)).toEqual(['seen']);
});

/** Returns the text that the only widget of the field shows. */
function shownText(file: PDFDocument, fieldName: string) {
  const [widget] = file.getForm().getField(fieldName).acroField.getWidgets();
  const look = decodePDFRawStream(widget.getAppearances()?.normal as PDFRawStream).decode();
  // An empty string stands for an appearance that draws no text, which is what a cleared field
  // should have.
  return /\((.*)\) Tj/.exec(Buffer.from(look).toString())?.[1] ?? '';
}

it('shows the label or the typed value of a combo box, stores its code, and clears it again', async () => {
  const call = await startEngine();
  const bytes = await makeFile((file, page) => {
    const field = file.getForm().createDropdown('city');
    field.acroField.setOptions([{ value: PDFString.of('HN'), display: PDFString.of('Hanoi') }]);
    field.enableEditing();
    field.addToPage(page);
  });
  await call('openFile', bytes, '');
  // "Hanoi" is a label, so its option is chosen and its code stored. "Ulm" and the empty value
  // match no option, so `PdfForm` writes them directly instead of choosing.
  for (const [value, code] of [
    ['Hanoi', 'HN'],
    ['Ulm', 'Ulm'],
    ['', ''],
  ]) {
    await call('setFieldValues', [{ fieldName: 'city', value }]);
    expect((await call<FormWidget[]>('readWidgets', 0))[0].value).toBe(value);
    const saved = await PDFDocument.load(await call<ArrayBuffer>('saveFile', [], []));
    expect(saved.getForm().getDropdown('city').getSelected().join()).toBe(code);
    expect(shownText(saved, 'city')).toBe(value);
  }
});

it('returns all selected options of a list', async () => {
  const call = await startEngine();
  const bytes = await makeFile((file, page) => {
    const field = file.getForm().createOptionList('days');
    field.enableMultiselect();
    field.addOptions(['Monday', 'Tuesday', 'Friday']);
    field.select(['Monday', 'Friday']);
    field.addToPage(page);
  });
  await call('openFile', bytes, '');
  expect((await call<FormWidget[]>('readWidgets', 0))[0].value).toBe('Monday\nFriday');
});

it.each([true, false])(
  'draws the fields of a form that leaves it to viewers (compressed: %s)',
  async (isCompressed) => {
    const call = await startEngine();
    const file = await PDFDocument.create();
    const field = file.getForm().createTextField('name');
    field.addToPage(file.addPage([400, 400]));
    // Setting the entry directly doesn't redraw the widget, so its appearance lacks the name until
    // the engine draws it.
    field.acroField.dict.set(PDFName.of('V'), PDFString.of('Ann Hall'));
    field.acroField.dict.delete(PDFName.of('AP'));
    file.getForm().acroForm.dict.set(PDFName.of('NeedAppearances'), PDFBool.True);
    // Without `updateFieldAppearances: false`, pdf-lib could draw the value itself while saving,
    // and the test would prove nothing. Object streams compress the form's dictionary, so the flag
    // can't be found there by searching the plain bytes.
    const bytes = await file.save({ useObjectStreams: isCompressed, updateFieldAppearances: false });
    await call('openFile', bytes.slice().buffer, '');
    const saved = await PDFDocument.load(await call<ArrayBuffer>('saveFile', [], []));
    expect(saved.getForm().acroForm.dict.lookup(PDFName.of('NeedAppearances'))).not.toBe(PDFBool.True);
    expect(shownText(saved, 'name')).toBe('Ann Hall');
  },
);

it.each([
  { limit: 5, value: '', maxLength: 5 },
  { limit: 5, value: 'Hue', maxLength: 5 },
  { limit: 5, value: 'Too long', maxLength: 5 },
  { limit: undefined, value: 'Hue', maxLength: undefined },
])(
  'keeps the value "$value" and the limit $limit of a form field with two widgets',
  async ({ limit, value, maxLength }) => {
    const call = await startEngine();
    const bytes = await makeFile((file, page) => {
      const field = file.getForm().createTextField('code');
      field.setText(value);
      // Set on the inner field, because pdf-lib's own method refuses a limit below the present
      // length, as with the 8 characters of "Too long" and a limit of 5.
      if (limit) field.acroField.setMaxLength(limit);
      // With two widgets, neither can be one object with the field. That is the case where PDFium
      // doesn't tell the limit and `readMaxLength` has to type a long text to find it, then put
      // the old value back, even one that exceeds the limit.
      for (const y of [10, 60]) field.addToPage(page, { x: 10, y });
    });
    await call('openFile', bytes, '');
    expect(await call('readFieldMaxLength', 0, 'code')).toBe(maxLength);
    const widgets = await call<FormWidget[]>('readWidgets', 0);
    expect(widgets.map((widget) => widget.value)).toEqual([value, value]);
  },
);

it('removes the second form in the file, which has the old value, when a field changes', async () => {
  const call = await startEngine();
  const bytes = await makeFile((file, page) => {
    const field = file.getForm().createTextField('name');
    field.addToPage(page);
    const data = file.context.register(file.context.stream('<name>Old</name>'));
    file.catalog.lookup(PDFName.of('AcroForm'), PDFDict).set(PDFName.of('XF_'), data);
  });
  await call('openFile', withXfa(bytes), '');
  // Saves anew at each call. Latin-1 maps each byte to one character, so binary parts can't
  // disturb the search.
  const hasSecond = async () =>
    Buffer.from(await call<ArrayBuffer>('saveFile', [], []))
      .toString('latin1')
      .includes('/XFA');
  // Opening and saving alone must not remove it; only a changed value makes it outdated.
  expect(await hasSecond()).toBe(true);
  await call('setFieldValues', [{ fieldName: 'name', value: 'New' }]);
  expect(await hasSecond()).toBe(false);
});

it('saves form fields and annotations without an appearance unchanged', async () => {
  const call = await startEngine();
  const made = await makeFile((file, page) => {
    const square = { Type: 'Annot', Subtype: 'Square', Rect: [300, 300, 320, 320], F: 4 };
    page.node.addAnnot(file.context.register(file.context.obj(square)));
    const field = file.getForm().createDropdown('city');
    field.addOptions(['Hue', 'Hanoi']);
    field.select('Hue');
    field.addToPage(page);
    field.enableReadOnly();
  });
  // Renames the first appearance entry, so that the field seems to have none. The new name is as
  // long as the old one, which keeps the byte offsets in the file's cross-reference table valid.
  const bytes = Buffer.from(Buffer.from(made).toString('latin1').replace('/AP ', '/XX '), 'latin1');
  const { pages } = await call<OpenedFile>('openFile', new Uint8Array(bytes).buffer, '');
  const look = async () => {
    const request = { pageKey: pages[0].key, scale: 1, x: 0, y: 300, width: 200, height: 100 };
    return Buffer.from((await call<RenderedImage>('render', request, false)).pixels);
  };
  const before = await look();
  // Drawing and reading both may make the engine generate appearances, so both come before saving.
  await call('readWidgets', 0);
  const saved = await PDFDocument.load(await call<ArrayBuffer>('saveFile', [], []));
  expect(saved.getForm().getDropdown('city').acroField.getWidgets()[0].AP()?.has(PDFName.of('N'))).not.toBe(true);
  expect(saved.getPage(0).node.Annots()?.lookup(0, PDFDict).has(PDFName.of('AP'))).toBe(false);
  // A blank picture would have hardly any different bytes. This makes sure that the comparison
  // below isn't between two empty areas.
  expect(new Set(before).size).toBeGreaterThan(2);
  expect((await look()).equals(before)).toBe(true);
});

it('saves a very long value until it is changed, even after a failed redaction', async () => {
  const call = await startEngine();
  const answer = 'a\n'.repeat(300_000);
  const bytes = await makeFile(async (file, page) => {
    page.drawText('Ann Hall', { x: 20, y: 300, size: 20 });
    await file.attach(new TextEncoder().encode('<buyer>Ann Hall</buyer>'), 'invoice.xml');
    const { acroField } = file.getForm().createTextField('answer');
    for (const y of [10, 60]) file.getForm().getTextField('answer').addToPage(page, { x: 10, y });
    // A literal PDF string needs its line breaks escaped to keep them exactly. The 600,000
    // characters of the value take 900,000 in the file.
    acroField.dict.set(PDFName.of('V'), PDFString.of(answer.replaceAll('\n', '\\n')));
  });
  const { pages } = await call<OpenedFile>('openFile', bytes, '');
  const saved = async () => {
    // Draws the page before each save, so that whatever the engine does to a long value for
    // drawing has happened by then.
    await call('render', { pageKey: pages[0].key, scale: 1, x: 0, y: 0, width: 400, height: 400 });
    const file = await PDFDocument.load(await call<ArrayBuffer>('saveFile', [], []));
    const value = file.getForm().getTextField('answer').acroField.dict.lookup(PDFName.of('V'), PDFString);
    return Buffer.from(value.asBytes()).toString('latin1');
  };
  // Compares outside the matcher, so that a failure reports a boolean rather than a difference of
  // 600,000 characters.
  expect((await saved()) === answer).toBe(true);
  const areas = [{ pageKey: pages[0].key, boxes: [[10, 290, 200, 320]] }];
  await expect(call('redact', areas, [], [])).rejects.toThrow('still in the file');
  // The failed redaction must leave the full value as well, not a shortened one.
  expect((await saved()) === answer).toBe(true);
  await call('setFieldValues', [{ fieldName: 'answer', value: 'Short' }]);
  expect(await saved()).toBe('Short');
});
