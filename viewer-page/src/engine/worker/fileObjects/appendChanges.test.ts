import { PDFDocument } from '@cantoo/pdf-lib';
import { signFile } from '../../../../../jest/signFile';
import { protectFile, startEngine } from '../../../../../jest/viewerEngine';
import type { OpenedFile } from '../../protocol';

it.each([{ kind: 'plain' }, { kind: 'compressed', useObjectStreams: true }, { kind: 'protected', password: 'open' }])(
  'keeps the bytes of a signed file until its pages change ($kind)',
  async ({ useObjectStreams = false, password }) => {
    const call = await startEngine();
    const file = await PDFDocument.create();
    for (const name of ['name', 'town'])
      file
        .getForm()
        .createTextField(name)
        .addToPage(file.addPage([400, 400]));
    file.getForm().getTextField('town').setText('Oslo');
    for (let count = 0; count < 40; count++) file.context.register(file.context.obj({ Unused: count }));
    const bytes = (await file.save({ useObjectStreams })).slice().buffer;
    const signed = signFile(new Uint8Array(password ? await protectFile(bytes, password) : bytes));
    const open = () => call<OpenedFile>('openFile', new Uint8Array(signed).buffer, password ?? '');
    expect((await open()).isSigned).toBe(true);
    await call('setFieldValues', [{ fieldName: 'name', value: 'Ann' }]);
    const saved = Buffer.from(await call<ArrayBuffer>('saveFile', [], []));
    expect(saved.subarray(0, signed.length).equals(signed)).toBe(true);
    const sizes = Array.from(saved.toString('latin1').matchAll(/\/Size (\d+)/g), ([, size]) => Number(size));
    expect(sizes.at(-1)).toBeGreaterThanOrEqual(sizes[0]);
    const form = (await PDFDocument.load(saved, { password })).getForm();
    expect(['name', 'town'].map((name) => form.getTextField(name).getText())).toEqual(['Ann', 'Oslo']);

    await call('changePages', { kind: 'delete', indexes: [0] });
    const shortened = Buffer.from(await call<ArrayBuffer>('saveFile', [], []));
    expect(shortened.includes('/ByteRange')).toBe(false);
  },
);
