/*
 * Checks `readPdf` in two ways. The first test builds a PDF with annotations and compares what
 * `readPdf` and the viewer's engine read from it. The second passes handwritten files to `readPdf`
 * and checks the page count, which has to be infinite if the pages can't be counted.
 */
import { deflateSync } from 'node:zlib';
import { PDFHexString, PDFName, PDFString } from '@cantoo/pdf-lib';
import { makeFile, startEngine } from '../../jest/viewerEngine';
import type { FileAnnotation } from '../../viewer-page/src/engine/protocol';
import { readPdf } from './readPdf';

test('reads the same names and authors of annotations from a file as the viewer', async () => {
  // Covers a repeated name, missing names, a missing author and three text encodings: octal
  // escapes, a hex string with UTF-16, and UTF-8 after a byte order mark. The double backslashes
  // leave single ones for the PDF parser.
  const authors = [
    { NM: PDFString.of('a'), T: PDFString.of('J\\366rg') },
    { NM: PDFString.of('a'), T: PDFHexString.fromText('Тамара') },
    { T: PDFString.of('\\357\\273\\277Zo\\303\\253') },
    {},
  ];
  const bytes = await makeFile(({ context }, page) => {
    const annotations = authors.map((facts) =>
      context.obj({ Type: 'Annot', Subtype: 'Square', Rect: [10, 10, 90, 90], ...facts } as never),
    );
    // The first annotation stands directly in the page's array and the others are references, so
    // both forms are read.
    const [first, ...others] = annotations;
    page.node.set(PDFName.of('Annots'), context.obj([first, ...others.map((each) => context.register(each))] as never));
  });
  const { annotations } = await readPdf({ bytes: new Uint8Array(bytes), mimeType: 'application/pdf' });
  const call = await startEngine();
  await call('openFile', bytes, '');
  const shown = await call<FileAnnotation[]>('readAnnotations');
  // Order counts here, and both annotations named "a" must be kept. `readPdf` reports a missing
  // author as an empty text, the viewer as undefined.
  expect([...(annotations ?? [])].map(([name, { author }]) => [name, author])).toEqual(
    shown.map(({ name, annotation }) => [name, annotation.author ?? '']),
  );
  // Without this check, the test would also pass if both readers made the same mistake or found
  // nothing.
  expect(shown.map(({ annotation }) => annotation.author)).toEqual(['Jörg', 'Тамара', 'Zoë', undefined]);
});

const page =
  '1 0 obj<</Type/Catalog/Pages 2 0 R>>endobj 2 0 obj<</Type/Pages/Kids[3 0 R]/Count 1>>endobj 3 0 obj<</Type/Page/Parent 2 0 R>>endobj';
/**
 * The trailer in `fileWith` always refers to object 4. Files without this object still count as
 * unencrypted, because a PDF reference to an undefined object means null.
 */
const encryption = '4 0 obj<</Filter/Standard/V 5/R 6>>endobj';

/** Creates a file with some objects in plain text, and compressed ones. */
const fileWith = (objects: string, compressed: Uint8Array) =>
  Buffer.concat([
    Buffer.from(`%PDF-1.7\n${objects}\n5 0 obj<</Type/ObjStm/N 0/First 0/Filter/FlateDecode`),
    Buffer.from(`/Length ${compressed.length}>>stream\n`),
    compressed,
    Buffer.from('\nendstream endobj\ntrailer<</Size 9/Root 1 0 R/Encrypt 4 0 R>>\n%%EOF'),
  ]);

// The 100 MB of zeros shrink to about 100 KB, so the file's own size doesn't reveal the problem.
// Its page is in plain text, yet the count must still be infinite.
test.each([
  ['normal', fileWith(page, deflateSync('')), 1],
  ['protected, and all its pages are encrypted', fileWith(encryption, Buffer.from('?')), Number.POSITIVE_INFINITY],
  ['small, but unpacks to 100 MB', fileWith(page, deflateSync(Buffer.alloc(100_000_000))), Number.POSITIVE_INFINITY],
])('counts the pages if it can, and otherwise accepts any page number: the file is %s', async (_what, bytes, count) => {
  expect((await readPdf({ bytes, mimeType: 'application/pdf' })).pageCount).toBe(count);
});
