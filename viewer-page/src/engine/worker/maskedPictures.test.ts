/*
 * Draws a masked picture before and after a redaction in its middle and expects the same look at
 * sixteen points. The cases cover a stencil, a soft mask and a picture turned by a quarter.
 */
import { PDFName } from '@cantoo/pdf-lib';
import { makeFile, startEngine } from '../../../../jest/viewerEngine';
import type { Drawing, OpenedFile } from '../protocol';

/**
 * Decode turns the samples around: 0 becomes opaque, as 0 in a stencil lets paint through. So the
 * same rows serve both kinds of mask.
 */
const grey = { ColorSpace: 'DeviceGray', Decode: [1, 0] };

it.each([
  { mask: 'a stencil', name: 'Mask', more: { ImageMask: true }, place: '400 0 0 400 0 0' },
  { mask: 'a finer mask', name: 'SMask', more: grey, place: '400 0 0 400 0 0' },
  { mask: 'a stencil, lying on its side', name: 'Mask', more: { ImageMask: true }, place: '0 400 -400 0 400 0' },
])('a picture with $mask keeps its look beside what is redacted', async ({ name, more, place }) => {
  const call = await startEngine();
  const bytes = await makeFile((file, page) => {
    const { context } = file;
    const image = { Type: 'XObject', Subtype: 'Image' };
    // Lets the picture through in its upper left quarter and a strip at the right.
    const rows = Uint8Array.from({ length: 32 }, (_, at) => (at % 2 ? 0xfc : at < 16 ? 0 : 0xff));
    const mask = context.stream(rows, { ...image, ...more, Width: 16, Height: 16, BitsPerComponent: 1 });
    const size = { Width: 1, Height: 1, BitsPerComponent: 8, ColorSpace: 'DeviceGray' };
    // One black pixel under a mask of 16 by 16, so the two are not laid out alike.
    const ink = context.stream(new Uint8Array(1), { ...image, ...size, [name]: context.register(mask) });
    page.node.setXObject(PDFName.of('Ink'), context.register(ink));
    page.node.set(PDFName.of('Contents'), context.register(context.stream(`${place} cm /Ink Do`)));
  });
  const { pages } = await call<OpenedFile>('openFile', bytes, '');
  const request = { pageKey: pages[0].key, scale: 0.1, x: 0, y: 0, width: 40, height: 40 };
  const look = async () => {
    const { pixels } = await call<Drawing>('draw', request);
    // The redacted box covers about pixels 19 to 21 of 40, which these points avoid.
    const at = [5, 15, 25, 39];
    return at.flatMap((y) => at.map((x) => (new Uint8Array(pixels)[(y * 40 + x) * 4] < 128 ? '#' : '.'))).join('');
  };
  const before = await look();
  // Both dark and light must occur, or a blank drawing would pass the comparison below.
  expect(new Set(before).size).toBe(2);
  await call('redact', [{ pageKey: pages[0].key, boxes: [[190, 190, 210, 210]] }], [], []);
  expect(await look()).toBe(before);
});
