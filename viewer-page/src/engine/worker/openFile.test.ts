/*
 * Checks that passwords open a file even if typed with look-alike characters, and that redacting a
 * file with many compressed objects keeps it small.
 */
import { PDFDocument, PDFName, PDFString } from '@cantoo/pdf-lib';
import { makeFile, startEngine } from '../../../../jest/viewerEngine';
import type { OpenedFile, RedactedFile } from '../protocol';

// The file's password, then what is typed: a no-break space, an invisible soft hyphen, and a sign
// that compatibility normalization turns into "a".
it.each([
  ['a b', 'a\u00a0b'],
  ['ab', 'a\u00adb'],
  ['a', 'ª'],
])('opens a file with the password "%s" if the user types "%s"', async (userPassword, typed) => {
  const call = await startEngine();
  const bytes = await makeFile((file) => file.encrypt({ userPassword, ownerPassword: 'owner' }));
  expect((await call<OpenedFile>('openFile', bytes, typed)).isEncrypted).toBe(true);
  // One more character must still fail.
  await expect(call('openFile', bytes, `${typed}!`)).rejects.toThrow('Password is incorrect');
});

it('saves a file with many compressed objects without making it much larger', async () => {
  const file = await PDFDocument.create();
  const { context, catalog } = file;
  file.addPage().drawText('Ann Hall', { x: 20, y: 300 });
  // 1500 objects with 1000 letters each make 1.5 million bytes, which shrink to little when
  // compressed together. Written out uncompressed, they would far exceed the limit below.
  const T = PDFString.of('a'.repeat(1000));
  const K = Array.from({ length: 1500 }, (_, index) => context.register(context.obj({ S: 'P', K: index, T })));
  catalog.set(PDFName.of('StructTreeRoot'), context.register(context.obj({ Type: 'StructTreeRoot', K })));
  const bytes = await file.save();
  const call = await startEngine();
  const { pages } = await call<OpenedFile>('openFile', bytes.slice().buffer, '');
  const areas = [{ pageKey: pages[0].key, boxes: [[10, 290, 100, 330]] }];
  const redacted = await call<RedactedFile>('redact', areas, [], []);
  expect(redacted.bytes.byteLength).toBeLessThan(bytes.length * 1.5);
  expect((await call<OpenedFile>('openFile', redacted.bytes, '')).pages).toHaveLength(1);
});
