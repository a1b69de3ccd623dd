/*
 * Damages small generated files in their raw text and checks that the engine still opens them,
 * asks for a password or rejects them. The tests go through the worker's calls, so they cover
 * reading, repairing, encrypting and saving together. Files are edited as Latin-1 strings, in
 * which each character is exactly one byte, so that binary streams survive the way there and back.
 */
import { readFileSync } from 'node:fs';
import { PDFDocument, StandardFonts } from '@cantoo/pdf-lib';
import { makeFile, startEngine } from '../../../../jest/viewerEngine';
import type { FileInspection, OpenedFile, PageText } from '../protocol';

async function threePages(): Promise<string> {
  const bytes = await makeFile(async (file, first) => {
    const font = await file.embedFont(StandardFonts.Helvetica);
    for (const page of [first, file.addPage([400, 400]), file.addPage([400, 400])]) page.drawText('Words', { font });
  });
  return Buffer.from(bytes).toString('latin1');
}

/**
 * Skips the first entry of the page list and captures the object number of the second.
 */
const secondPage = (text: string) => /\/Kids \[ \d+ 0 R (\d+) 0 R/.exec(text)?.[1];

/**
 * Captures object and generation number, such as "2 0", so that adding " R" makes a reference
 * again.
 */
const listOfPages = (text: string) => /\/Pages (\d+ \d+) R/.exec(text)?.[1];

it.each<[string, (text: string) => string]>([
  ['without its first line', (text) => text.replace(/^%PDF-.*\n/, '')],
  ['that ends within its trailer', (text) => text.slice(0, text.indexOf('trailer') + 20)],
  ['with a missing page', (text) => text.replace(`${secondPage(text)} 0 R`, '99 0 R')],
  [
    'with a broken page',
    (text) => text.replace(`\n${secondPage(text)} 0 obj\n<<`, (start) => `${start.slice(0, -2)}((`),
  ],
  [
    'whose page list contains itself',
    (text) => text.replace('/Kids [', `/Kids [ ${listOfPages(text)} R`).replace('/Count 3', '/Count 4'),
  ],
])('opens a file %s', async (_name, damage) => {
  const call = await startEngine();
  const whole = await threePages();
  const damaged = damage(whole);
  // A replacement that finds nothing returns the same text, and the test would then pass with an
  // intact file.
  expect(damaged).not.toBe(whole);
  const { pages } = await call<OpenedFile>('openFile', new Uint8Array(Buffer.from(damaged, 'latin1')).buffer, '');
  expect(pages).toHaveLength(3);
});

// Opening alone wouldn't show a loss of the document information, so the file is saved and read
// again with another library.
it('keeps the title of a file whose cross-reference table is damaged', async () => {
  const call = await startEngine();
  const whole = Buffer.from(await makeFile((file) => file.setTitle('Lease'))).toString('latin1');
  // Byte 9 lies just behind the header, where no cross-reference table begins.
  const damaged = whole.replace(/startxref\s+\d+/, 'startxref\n9');
  await call('openFile', new Uint8Array(Buffer.from(damaged, 'latin1')).buffer, '');
  expect((await PDFDocument.load(await call<ArrayBuffer>('saveFile', [], []))).getTitle()).toBe('Lease');
});

it('asks for the password of a file without a trailer, unless no password could open it', async () => {
  const call = await startEngine();
  // Cuts off everything from the last cross-reference table on, including the trailer, which
  // refers to the encryption dictionary.
  const withoutTrailer = (bytes: ArrayBuffer | Buffer) => {
    const text = Buffer.from(bytes as ArrayBuffer).toString('latin1');
    return new Uint8Array(Buffer.from(text.slice(0, text.lastIndexOf('\nxref')), 'latin1')).buffer;
  };
  const file = await makeFile((made) => made.encrypt({ userPassword: 'key', ownerPassword: 'key' }));
  await expect(call('openFile', withoutTrailer(file), '')).rejects.toThrow('Password required');
  expect((await call<OpenedFile>('openFile', withoutTrailer(file), 'key')).pages).toHaveLength(1);
  // The repaired file must be readable for other programs, too, and still encrypted.
  const repaired = await call<ArrayBuffer>('repairFile', withoutTrailer(file));
  expect(await call<FileInspection>('inspectFile', repaired, '', 100)).toEqual({ state: 'password' });
  const older = readFileSync('e2e/documents/protected-lease.pdf');
  // Asking for a password would be pointless here, so the file has to be reported as unreadable
  // instead.
  await expect(call('openFile', withoutTrailer(older), '')).rejects.toThrow('cannot be read');
});

it('encrypts a file completely that encrypted only its streams, with the same permissions', async () => {
  const call = await startEngine();
  const made = await makeFile(async (file, page) => {
    page.drawText('Words', { font: await file.embedFont(StandardFonts.Helvetica) });
    file.encrypt({ userPassword: 'a b', ownerPassword: 'own', permissions: { annotating: true } });
  });
  // Without this entry, strings count as not encrypted, while streams still are.
  const text = Buffer.from(made)
    .toString('latin1')
    .replace(/\/StrF \/\w+/, '');
  const file = () => new Uint8Array(Buffer.from(text, 'latin1')).buffer;
  expect(await call('inspectFile', file(), '', 100)).toEqual({ state: 'password' });
  expect(await call('inspectFile', file(), 'wrong', 100)).toEqual({ state: 'password' });
  // The password was set with a plain space, and a no-break space in its place has to open the
  // file as well.
  expect(await call('inspectFile', file(), 'a\u00a0b', 100)).toMatchObject({ state: 'open' });
  expect(await call<OpenedFile>('openFile', file(), 'a\u00a0b')).toMatchObject({
    isEncrypted: true,
    wasRepaired: false,
  });
  // The five letters of "Words" show that the page's stream was decrypted.
  expect((await call<PageText>('readPageText', 0)).characters).toHaveLength(5);
  // Permissions are bits of a signed number, which is negative here.
  const permissionsIn = (content: string) => /\/P (-\d+)/.exec(content)?.[1];
  const saved = Buffer.from(await call<ArrayBuffer>('saveFile', [], [])).toString('latin1');
  expect(permissionsIn(saved)).toBe(permissionsIn(text));
});

it('rejects a file of which only the beginning is left', async () => {
  const call = await startEngine();
  // 400 characters are 400 bytes, too few to contain the pages.
  const beginning = new Uint8Array(Buffer.from((await threePages()).slice(0, 400), 'latin1')).buffer;
  await expect(call('openFile', beginning, '')).rejects.toThrow('cannot be read');
});

it('rejects random content after a PDF header without delay', async () => {
  const call = await startEngine();
  // Eight million bytes that look like the start of objects but never become one, so a reader that
  // searches anew from each of them would take very long.
  const rubbish = new TextEncoder().encode(`%PDF-1.7\n1 0 obj<</Type/Catalog>>\n${'1 0 '.repeat(2_000_000)}`).buffer;
  // Measured in microseconds, so the limit below is five seconds.
  const start = process.cpuUsage();
  await expect(call('openFile', rubbish, '')).rejects.toThrow('cannot be read');
  // CPU time, because elapsed time depends on what else the machine does.
  expect(process.cpuUsage(start).user).toBeLessThan(5_000_000);
});
