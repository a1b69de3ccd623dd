/*
 * Builds small files, redacts one box on the page and checks that the word under it is also gone
 * from places that merely repeat it. Each test puts that word into such places beside text that
 * has to survive, opens the file in the engine, redacts, and inspects the result with pdf-lib. The
 * engine keeps the opened file between calls, so `openFile` comes first, and the page key it gives
 * tells `redact` where to work.
 */
import { PDFArray, PDFDict, PDFDocument, PDFHexString, PDFName } from '@cantoo/pdf-lib';
import { makeFile, startEngine } from '../../../../jest/viewerEngine';
import type { OpenedFile, OutlineItem } from '../protocol';

it('takes redacted words out of the outline and the title too, and leaves what only contains their letters', async () => {
  const call = await startEngine();
  const bytes = await makeFile((file, page) => {
    page.drawText('Talks with Hall', { x: 20, y: 300, size: 20 });
    page.drawText('Hall and the Halle office agree', { x: 20, y: 200, size: 20 });
    file.setTitle('Hall, Halle');
    const { context } = file;
    // References are reserved before their objects exist, because the first entry points to the
    // second and both point to their parent.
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
  // This asks the engine instead of the saved bytes: the file that is still open must have changed
  // as well.
  const outline = await call<OutlineItem[]>('readOutline');
  expect(outline.map(({ title }) => title)).toEqual(['Talks with ████', 'The Halle office']);
});

it('takes redacted words out of what only programs read, also when the file is saved again', async () => {
  const call = await startEngine();
  const bytes = await makeFile((file, page) => {
    page.drawText('Talks with Hall', { x: 20, y: 300, size: 20 });
    const { context, catalog } = file;
    const describe = (text: string) =>
      context.register(context.stream(`<x>${text}</x>`, { Type: 'Metadata', Subtype: 'XML' }));
    // The file's own metadata is expected to go as a whole, the page's, which lacks the word, to
    // stay.
    catalog.set(PDFName.of('Metadata'), describe('Hall'));
    page.node.set(PDFName.of('Metadata'), describe('a plan'));
    const figures = ['Hall (left)', 'Halle'].map((text) => ({ S: 'Figure', Alt: PDFHexString.fromText(text) }));
    catalog.set(PDFName.of('StructTreeRoot'), context.register(context.obj({ Type: 'StructTreeRoot', K: figures })));
  });
  const { pages } = await call<OpenedFile>('openFile', bytes, '');
  await call('redact', [{ pageKey: pages[0].key, boxes: [[118, 290, 170, 320]] }], [], []);
  const saved = await PDFDocument.load(await call<ArrayBuffer>('saveFile', [], []), { updateMetadata: false });
  expect(saved.catalog.has(PDFName.of('Metadata'))).toBe(false);
  expect(saved.getPage(0).node.has(PDFName.of('Metadata'))).toBe(true);
  const tree = saved.catalog.lookup(PDFName.of('StructTreeRoot'), PDFDict);
  // `K` holds the figures themselves, not references, so its items can be used as dictionaries
  // without a lookup.
  const figures = tree.lookup(PDFName.of('K'), PDFArray).asArray() as PDFDict[];
  const spoken = figures.map((figure) => figure.lookup(PDFName.of('Alt'), PDFHexString).decodeText());
  expect(spoken).toEqual(['████ (left)', 'Halle']);
});
