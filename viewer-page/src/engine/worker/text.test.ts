import { PDFName, PDFString } from '@cantoo/pdf-lib';
import { makeFile, startEngine } from '../../../../jest/viewerEngine';
import type { PageLink } from '../protocol';

it('a link to another file leads to no page of this one, also where both have a place of that name', async () => {
  const call = await startEngine();
  const bytes = await makeFile(({ context, catalog }, page) => {
    catalog.set(PDFName.of('Dests'), context.obj({ prices: [page.ref, 'Fit'] }));
    for (const F of [{}, { S: 'GoToR', F: PDFString.of('prices.pdf') }]) {
      const A = { S: 'GoTo', D: 'prices', ...F };
      page.node.addAnnot(context.register(context.obj({ Type: 'Annot', Subtype: 'Link', Rect: [0, 0, 9, 9], A })));
    }
  });
  await call('openFile', bytes, '');
  expect(await call<PageLink[]>('readLinks', 0)).toEqual([{ box: [0, 0, 9, 9], pageIndex: 0 }]);
});
