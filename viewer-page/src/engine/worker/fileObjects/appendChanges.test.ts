/*
 * Checks through the engine that filling in a signed form only appends to the file, while
 * redacting or deleting a page writes it without the signature. Each case prepares the same form
 * differently, signs it, opens it, sets a value and saves. The signed bytes serve as the reference
 * for the comparison and for opening the file afresh.
 */
import { PDFDocument } from '@cantoo/pdf-lib';
import { signFile } from '../../../../../jest/signFile';
import { makeFile, protectFile, startEngine } from '../../../../../jest/viewerEngine';
import type { OpenedFile } from '../../protocol';

const makeForm = () =>
  makeFile((file, page) => {
    page.drawText('Ann Hall', { x: 20, y: 300, size: 20 });
    for (const name of ['name', 'town']) file.getForm().createTextField(name).addToPage(file.addPage());
    file.getForm().getTextField('town').setText('Oslo');
    // PDFium drops unused objects when it writes the file.
    for (let count = 0; count < 40; count++) file.context.register(file.context.obj({ Unused: count }));
  });

it.each([
  { kind: 'plain', password: '', prepare: (bytes: ArrayBuffer) => bytes },
  { kind: 'compressed', password: '', prepare: async (bytes: ArrayBuffer) => (await PDFDocument.load(bytes)).save() },
  { kind: 'protected', password: 'open', prepare: (bytes: ArrayBuffer) => protectFile(bytes, 'open') },
])('keeps the bytes of a signed file until its pages change or are redacted ($kind)', async ({ password, prepare }) => {
  const call = await startEngine();
  const signed = signFile(new Uint8Array(await prepare(await makeForm())));
  // Each call passes a new copy, so `signed` stays intact for comparing and reopening.
  const open = () => call<OpenedFile>('openFile', new Uint8Array(signed).buffer, password);
  const save = async () => Buffer.from(await call<ArrayBuffer>('saveFile', [], []));
  expect((await open()).isSigned).toBe(true);
  await call('setFieldValues', [{ fieldName: 'name', value: 'Ann' }]);
  const saved = await save();
  // A signature covers exact bytes, so the whole signed file must be the start of the saved one.
  expect(saved.subarray(0, signed.length).equals(signed)).toBe(true);
  // The last size belongs to the appended update. It must not fall below the first, although
  // PDFium drops the 40 unused objects and would count fewer.
  const sizes = Array.from(saved.toString('latin1').matchAll(/\/Size (\d+)/g), ([, size]) => Number(size));
  expect(sizes.at(-1)).toBeGreaterThanOrEqual(sizes[0]);
  const form = (await PDFDocument.load(saved, { password })).getForm();
  expect(['name', 'town'].map((name) => form.getTextField(name).getText())).toEqual(['Ann', 'Oslo']);

  const redact = (pageKey: number) => call('redact', [{ pageKey, boxes: [[0, 290, 200, 330]] }], [], []);
  const deletePage = () => call('changePages', { kind: 'delete', indexes: [0] });
  // Reopening gives each change the signed file again, and a page key that belongs to this
  // opening.
  for (const change of [redact, deletePage]) {
    await change((await open()).pages[0].key);
    expect((await save()).includes('/ByteRange')).toBe(false);
  }
});
