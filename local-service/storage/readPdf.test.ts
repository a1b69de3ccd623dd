import { PDFHexString, PDFName, PDFString } from '@cantoo/pdf-lib';
import { makeFile, startEngine } from '../../jest/viewerEngine';
import type { FileAnnotation } from '../../viewer-page/src/engine/protocol';
import { readPdf } from './readPdf';

test('reads the same names and authors of annotations from a file as the viewer', async () => {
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
    const [first, ...others] = annotations;
    page.node.set(PDFName.of('Annots'), context.obj([first, ...others.map((each) => context.register(each))] as never));
  });
  const { annotations } = await readPdf({ bytes: new Uint8Array(bytes), mimeType: 'application/pdf' });
  const call = await startEngine();
  await call('openFile', bytes, '');
  const shown = await call<FileAnnotation[]>('readAnnotations');
  expect([...(annotations ?? [])].map(([name, { author }]) => [name, author])).toEqual(
    shown.map(({ name, annotation }) => [name, annotation.author ?? '']),
  );
  expect(shown.map(({ annotation }) => annotation.author)).toEqual(['Jörg', 'Тамара', 'Zoë', undefined]);
});
