/*
 * Checks that only a large JPEG 2000 image limits the size of tiles. 1654 by 2339 is 3,868,706
 * pixels, above the minimum of 500,000, while 60 by 60 is only 3,600; the large JPEG shows that
 * the filter matters, too.
 */
import { PDFName } from '@cantoo/pdf-lib';
import { makeFile, startEngine } from '../../../../../jest/viewerEngine';
import type { OpenedFile, RenderedImage } from '../../protocol';

it.each([
  ['JPXDecode', { Width: 1654, Height: 2339 }, { width: 1654, height: 2339 }],
  ['JPXDecode', { Width: 60, Height: 60 }, undefined],
  ['DCTDecode', { Width: 1654, Height: 2339 }, undefined],
])('renders a page with a %s image of %j in tiles of at most %j', async (Filter, size, largestPiece) => {
  const call = await startEngine();
  const bytes = await makeFile(({ context }, page) => {
    // The data is empty, so the expected size can only come from the dictionary.
    const picture = context.stream('', { Type: 'XObject', Subtype: 'Image', Filter, ...size });
    page.node.setXObject(PDFName.of('Scan'), context.register(picture));
    page.node.set(PDFName.of('Contents'), context.register(context.stream('400 0 0 400 0 0 cm /Scan Do')));
  });
  const { pages } = await call<OpenedFile>('openFile', bytes, '');
  const request = { pageKey: pages[0].key, scale: 0.1, x: 0, y: 0, width: 40, height: 40 };
  expect((await call<RenderedImage>('render', request)).maxTileSize).toEqual(largestPiece);
});
