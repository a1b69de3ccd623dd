import { PDFDocument, PDFHexString, PDFName } from '@cantoo/pdf-lib';
import { makeFile, startEngine } from '../../../../jest/viewerEngine';
import type { OpenedFile, OutlineItem } from '../protocol';

it('takes redacted words out of the outline and the title too, and leaves what only contains their letters', async () => {
  const call = await startEngine();
  const bytes = await makeFile((file, page) => {
    page.drawText('Talks with Hall', { x: 20, y: 300, size: 20 });
    page.drawText('Hall and the Halle office agree', { x: 20, y: 200, size: 20 });
    file.setTitle('Hall, Halle');
    const { context } = file;
    const outline = context.nextRef();
    const titles = ['Talks with Hall', 'The Halle office'];
    const entries = titles.map(() => context.nextRef());
    for (const [index, title] of titles.entries()) {
      const fields = { Title: PDFHexString.fromText(title), Parent: outline, Dest: [page.ref, 'Fit'] };
      context.assign(entries[index], context.obj({ ...fields, ...(index === 0 && { Next: entries[1] }) }));
    }
    context.assign(outline, context.obj({ Type: 'Outlines', First: entries[0], Last: entries[1], Count: 2 }));
    file.catalog.set(PDFName.of('Outlines'), outline);
  });
  const { pages } = await call<OpenedFile>('openFile', bytes, '');
  // The name in the first line alone.
  const areas = [{ pageKey: pages[0].key, boxes: [[118, 290, 170, 320]] }];
  const saved = await PDFDocument.load(await call<ArrayBuffer>('redact', areas, [], []), { updateMetadata: false });
  expect(saved.getTitle()).toBe('████, Halle');
  const outline = await call<OutlineItem[]>('readOutline');
  expect(outline.map(({ title }) => title)).toEqual(['Talks with ████', 'The Halle office']);
});
